import {
  addDecimalStrings,
  divideDecimalStrings,
  formatRawAmount,
  legacyNumberToDecimalString,
  normalizeDecimalString,
} from '@/core/chains/decimalAmounts';
import { numberOrZero } from '@/core/markets/numbers';
import { readRelayState } from '@/features/transfers/relay/relayOutcome';
import type { RelayQuote } from '@/features/transfers/relay/relayRecords';

/** A quote in figures: exact ones as text, and the same as numbers for the eye. */
interface RelayQuoteDetails {
  /** In base units. */
  amountOut: string;
  amountOutFormattedExact: string;
  amountOutFormatted: number;
  amountOutDecimals: number;
  estimatedTimeSeconds: number;
  totalFeeUsdExact: string;
  totalFeeUsd: number;
  /** For one whole token. */
  exchangeRateExact: string;
  exchangeRate: number;
}

const USUAL_SECONDS = 30;

/** Undefined for a quote whose amounts cannot be read. */
export function parseRelayQuoteDetails(
  { details, fees }: Pick<RelayQuote, 'details' | 'fees'>,
  inputAmount: string,
  fallbackDecimals: number,
): RelayQuoteDetails | undefined {
  const { amount: amountOut = '0', currency } = details.currencyOut;
  const amountOutDecimals = currency?.decimals ?? fallbackDecimals;
  try {
    const amountOutFormattedExact = formatRawAmount(amountOut, amountOutDecimals);
    const feesUsd = [fees.gas, fees.relayer, fees.app].map((fee) => readUsd(fee?.amountUsd));
    const totalFeeUsdExact = addDecimalStrings(feesUsd) ?? '0';
    const exchangeRateExact = divideDecimalStrings(amountOutFormattedExact, inputAmount, 20) ?? '0';
    return {
      amountOut,
      amountOutFormattedExact,
      amountOutFormatted: numberOrZero(amountOutFormattedExact),
      amountOutDecimals,
      estimatedTimeSeconds: details.timeEstimate ?? USUAL_SECONDS,
      totalFeeUsdExact,
      totalFeeUsd: numberOrZero(totalFeeUsdExact),
      exchangeRateExact,
      exchangeRate: numberOrZero(exchangeRateExact),
    };
  } catch {
    return undefined;
  }
}

/** A fee that cannot be read adds nothing. */
const readUsd = (amount: string | number | undefined): string =>
  (typeof amount === 'string' && normalizeDecimalString(amount)) ||
  legacyNumberToDecimalString(Number(amount ?? 0)) ||
  '0';

/** Whether Relay has said that a conversion has arrived, and by which transaction. */
export function resolveRelaySettlement(
  status: string | undefined,
  transactionHash: string | undefined,
): { settled: false } | { settled: true; transactionHash?: string } {
  if (readRelayState(status) !== 'delivered') return { settled: false };
  const hash = transactionHash?.trim();
  return hash ? { settled: true, transactionHash: hash } : { settled: true };
}
