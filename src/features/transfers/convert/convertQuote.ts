import { roundToCents } from '@/core/cents';
import { numberOrZero } from '@/core/markets/numbers';
import { DEST_CHAIN_ID, DEST_CURRENCY } from '@/features/deposit/entry/depositDestinations';
import { RELAY_QUOTE_TTL_MS } from '../relay/checkRelayQuote';
import { getFeeOnTop } from '../relay/feeOnTop';
import type { RelayQuote, RelayQuoteRequest } from '../relay/relayRecords';
import type { ConvertBlockedReason, ConvertibleAsset } from './convertibleAssets';

export const CONVERT_QUOTE_TTL_MS = RELAY_QUOTE_TTL_MS;

/**
 * An entered amount in base units, cut off at the token's decimals. Only for texts that are written out: a printed
 * number can be "1e-7", which would become 17.
 */
export function uiToRaw(amount: string, decimals: number): string {
  const [whole = '', fraction = ''] = amount.split('.');
  return String(BigInt(whole.replace(/\D/g, '') + fraction.padEnd(decimals, '0').slice(0, decimals) || '0'));
}

/** For the eye only: base units as a number of whole tokens. */
export const rawToUi = (raw: string, decimals: number): number => numberOrZero(Number(raw) / 10 ** decimals);

export function buildConvertQuoteRequest({
  asset,
  amountRaw,
  userAddress,
  recipient,
}: {
  asset: ConvertibleAsset;
  amountRaw: string;
  /** The wallet that pays, on the asset's chain. */
  userAddress: string;
  /** The person's account on Polymarket, which holds their cash. */
  recipient: string;
}): RelayQuoteRequest {
  return {
    user: userAddress,
    originChainId: asset.relayChainId,
    destinationChainId: DEST_CHAIN_ID,
    originCurrency: asset.address,
    destinationCurrency: DEST_CURRENCY,
    amount: amountRaw,
    tradeType: 'EXACT_INPUT',
    recipient,
    protocolVersion: 'preferV2',
  };
}

/** What a person is shown of a quote, in dollars to the cent. */
export interface ConvertQuoteSummary {
  outUsd: number;
  outFormatted: string;
  feeUsd: number;
  /** As much of the fee as leaves beside the amount. */
  feeOnTopUsd: number;
  feeCoveredByNuvra: boolean;
  etaSeconds?: number;
  /** For one whole token. */
  rateUsd?: number;
}

/** `amountRaw` is what the quote is for; the asset's whole balance unless given. */
export function summarizeConvertQuote(
  quote: RelayQuote,
  { decimals, uiAmount }: Pick<ConvertibleAsset, 'decimals' | 'uiAmount'>,
  amountRaw?: string,
): ConvertQuoteSummary {
  const outUsd = roundToCents(dollars(quote.details.currencyOut));
  const feeUsd = getRelayFeeUsd(quote);
  const amount = amountRaw === undefined ? uiAmount : rawToUi(amountRaw, decimals);
  return {
    outUsd,
    outFormatted: outUsd.toFixed(2),
    feeUsd,
    feeOnTopUsd: getFeeOnTop(quote),
    feeCoveredByNuvra: feeUsd === 0,
    etaSeconds: quote.details.timeEstimate,
    rateUsd: amount > 0 && outUsd > 0 ? roundToCents(outUsd / amount) : undefined,
  };
}

/** What the person pays of a quote's fees, in dollars to the cent. */
export function getRelayFeeUsd({ fees }: Pick<RelayQuote, 'fees'>): number {
  const fee = dollars(fees.gas) + dollars(fees.relayer) + dollars(fees.app) - dollars(fees.subsidized);
  return roundToCents(Math.max(0, fee));
}

const dollars = (side: { amountUsd?: string | number } | undefined): number => numberOrZero(side?.amountUsd);

export type ConvertQuoteErrorKind = ConvertBlockedReason | 'network';

/** What a refused quote means, by the bridge's own words. */
export function classifyConvertQuoteError(message: string): ConvertQuoteErrorKind {
  if (/too low|minimum|below/i.test(message)) return 'below-minimum';
  const hasNoRoute = /no .*route|unsupported|not supported|no swap|insufficient liquidity/is.test(message);
  return hasNoRoute ? 'unsupported-route' : 'network';
}
