import type { CashOutSource } from '@/core/predictions/cashOuts/cashOutRecords';
import { parseNumeric } from '@/core/records';
import { usualTransferCost } from '@/core/wallet/signing/costRoom';
import type { RampQuote } from '@/features/ramp/quotes/rampQuote';

/** What can be cashed out, and what comes of it. Amounts are whole dollars or whole USDC, for display and limits only. */

/** The one asset that the payout provider takes: USDC on Base. */
export const CASH_OUT_BASE_USDC_ADDRESS = '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913';
export const CASH_OUT_USDC_DECIMALS = 6;

/** Where the dollars come from. */
export const CASH_OUT_SOURCE = { CASH: 'cash', USDC: 'wallet_usdc' } as const satisfies Record<
  string,
  CashOutSource
>;

export const CASH_OUT_MIN_USD = 20;
export const CASH_OUT_DAILY_MAX_USD = 5000;

/** The least whole dollars of cash of which so many still reach MoonPay, where the way there costs what is usual. */
export function withCosts(usd: number): number {
  let cents = BigInt(Math.ceil(usd)) * 100n;
  while (Number(cents - usualTransferCost(cents, 100n)) < usd * 100) cents += 100n;
  return Number(cents / 100n);
}

export type CashOutAmountStatus = 'empty' | 'insufficient' | 'below-minimum' | 'above-maximum' | 'ok';

/** Somebody who has too little hears that first, whatever the limits are. */
export function validateCashOutAmount(
  amountUsd: number,
  availableUsd: number,
  minimumUsd = CASH_OUT_MIN_USD,
  maximumUsd = CASH_OUT_DAILY_MAX_USD,
): CashOutAmountStatus {
  if (!Number.isFinite(amountUsd) || amountUsd <= 0) return 'empty';
  if (amountUsd > availableUsd) return 'insufficient';
  if (amountUsd < minimumUsd) return 'below-minimum';
  return amountUsd > maximumUsd ? 'above-maximum' : 'ok';
}

/** What a payout quote promises, in the currency that was asked for. */
export interface CashOutPayoutQuote {
  payoutAmount: number;
  payoutCurrency: string;
  /** All that the provider takes; null when it does not say so in this currency. */
  payoutFeeAmount: number | null;
}

/** Null when the quote does not price a payout in this currency. */
export function readCashOutPayoutQuote(
  quote: RampQuote | null | undefined,
  payoutCurrency: string,
): CashOutPayoutQuote | null {
  if (!quote || quote.fiatCurrency.toUpperCase() !== payoutCurrency) return null;
  const { receive, totalFees } = quote.breakdown ?? {};
  if (receive && receive.currency.toUpperCase() !== payoutCurrency) return null;
  const payoutAmount = positive(parseNumeric(receive?.amount) ?? parseNumeric(quote.fiatAmount));
  if (payoutAmount === null) return null;
  const fee =
    totalFees?.currency.toUpperCase() === payoutCurrency ? parseNumeric(totalFees.amount) : undefined;
  return { payoutAmount, payoutCurrency, payoutFeeAmount: notNegative(fee) };
}

/** The money of one cash-out. What is not known yet is null. */
export interface CashOutBreakdown {
  source: CashOutSource;
  amountUsd: number;
  /** What reaches the payout provider. */
  usdcAmount: number | null;
  /** What it costs to turn cash into USDC. */
  relayFeeUsd: number | null;
  payoutAmount: number | null;
  payoutCurrency: string;
  payoutFeeAmount: number | null;
  /** The same fee and payout, if they are dollars. */
  moonPayFeeUsd: number | null;
  payoutUsd: number | null;
}

interface CashOutFigures {
  source?: CashOutSource;
  amountUsd: number;
  usdcAmount?: number | null;
  payoutUsd?: number | null;
  payoutAmount?: number | null;
  payoutCurrency?: string;
  payoutFeeAmount?: number | null;
}

export function buildCashOutBreakdown({
  source = CASH_OUT_SOURCE.CASH,
  payoutCurrency = 'USD',
  ...given
}: CashOutFigures): CashOutBreakdown {
  const isUsdc = source === CASH_OUT_SOURCE.USDC;
  const isUsd = payoutCurrency === 'USD';
  const amountUsd = Number.isFinite(given.amountUsd) ? given.amountUsd : 0;
  const payoutAmount = positive(given.payoutAmount ?? given.payoutUsd);
  const usdcAmount = positive(isUsdc ? amountUsd : given.usdcAmount);
  const isFeeImplied = isUsd && usdcAmount !== null && payoutAmount !== null;
  const payoutFeeAmount =
    notNegative(given.payoutFeeAmount) ?? (isFeeImplied ? Math.max(0, usdcAmount - payoutAmount) : null);
  return {
    source,
    amountUsd,
    usdcAmount,
    relayFeeUsd: isUsdc || usdcAmount === null ? null : Math.max(0, amountUsd - usdcAmount),
    payoutAmount,
    payoutCurrency,
    payoutFeeAmount,
    moonPayFeeUsd: isUsd ? payoutFeeAmount : null,
    payoutUsd: isUsd ? payoutAmount : null,
  };
}

type Maybe = number | null | undefined;

const positive = (value: Maybe): number | null =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : null;
const notNegative = (value: Maybe): number | null =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : null;
