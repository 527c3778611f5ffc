import { isRecord, parseNumeric, readText, type UnknownRecord } from '@/core/records';
import type { RampService } from '@/core/sdk/funding/RampService';
import type { RampQuote } from '@/core/sdk/funding/rampRecords';
import { serverNow } from '@/core/serverClock';
import { t } from '@/ui/language';
import type { RampQuoteRequest } from '../catalog/rampTypes';
import { type CoinbaseHeadlessQuoteRequest, mapCoinbaseHeadlessQuoteToRampQuote } from './coinbaseQuote';

export type {
  RampMoney,
  RampQuote,
  RampQuoteBreakdown,
  RampQuoteFee,
} from '@/core/sdk/funding/rampRecords';

/** The least lifetime that a fetched quote must have left to be shown. */
export const MIN_USABLE_RAMP_QUOTE_MS = 30_000;
/** The least lifetime that a reviewed quote must have left when the person confirms it. */
export const MIN_RAMP_QUOTE_CONFIRM_MS = 10_000;
/** The lifetime of a quote that states none. */
export const LOCAL_RAMP_QUOTE_TTL_MS = 60_000;

const MOST_FETCHES = 2;

export interface UsableRampQuote {
  quote: RampQuote;
  /** Milliseconds since the epoch. */
  expiresAtMs: number;
}

/** Not a number when the provider states an expiry that cannot be read. */
export const resolveRampQuoteExpiry = (expiresAt: string | null | undefined, now = serverNow()): number =>
  expiresAt?.trim() ? Date.parse(expiresAt) : now + LOCAL_RAMP_QUOTE_TTL_MS;

export const hasUsableRampQuoteLifetime = (expiresAtMs: number, now = serverNow()): boolean =>
  Number.isFinite(expiresAtMs) && expiresAtMs - now >= MIN_USABLE_RAMP_QUOTE_MS;

/** A quote that lives long enough to be read. One that is about to end is asked for once more. */
export async function requestUsableRampQuote(
  fetchQuote: () => Promise<RampQuote>,
  clock = serverNow,
): Promise<UsableRampQuote> {
  for (let fetches = 0; fetches < MOST_FETCHES; fetches += 1) {
    const quote = await fetchQuote();
    if (!quote.breakdown) {
      throw new Error(
        t('ramp.review.noBreakdown', 'This provider cannot show a complete fee review right now.'),
      );
    }
    const expiresAtMs = resolveRampQuoteExpiry(quote.breakdown.expiresAt, clock());
    if (hasUsableRampQuoteLifetime(expiresAtMs, clock())) return { quote, expiresAtMs };
  }
  throw new Error(
    t('ramp.review.shortLived', 'The provider returned a quote that expires too quickly. Please try again.'),
  );
}

export interface RampBuyReviewQuoteRequest {
  genericRequest: RampQuoteRequest;
  /** Given when Coinbase is to be paid inside the app: it quotes such purchases apart. */
  coinbaseHeadlessRequest?: CoinbaseHeadlessQuoteRequest;
  coinbaseQuoteId: string;
}

export async function requestRampBuyReviewQuote(
  ramp: Pick<RampService, 'getQuote' | 'getCoinbaseQuote'>,
  { genericRequest, coinbaseHeadlessRequest, coinbaseQuoteId }: RampBuyReviewQuoteRequest,
): Promise<RampQuote> {
  if (!coinbaseHeadlessRequest) return await ramp.getQuote(genericRequest);
  const quote = await ramp.getCoinbaseQuote(coinbaseHeadlessRequest);
  return mapCoinbaseHeadlessQuoteToRampQuote(quote, coinbaseHeadlessRequest, coinbaseQuoteId);
}

export const requestUsableRampBuyReviewQuote = (
  ramp: Pick<RampService, 'getQuote' | 'getCoinbaseQuote'>,
  request: RampBuyReviewQuoteRequest,
  clock?: () => number,
): Promise<UsableRampQuote> => requestUsableRampQuote(() => requestRampBuyReviewQuote(ramp, request), clock);

/** The provider takes no such small amount, and says which one it would take. */
export interface RampQuoteAmountAdjustment {
  requestedAmount?: number;
  quotedAmount?: number;
  minimumAmount: number;
  currency?: string;
}

/** Read from the error of a refused quote: the backend puts it in one of three places. */
export function getRampQuoteAmountAdjustment(error: unknown): RampQuoteAmountAdjustment | null {
  const { responseBody, details } = isRecord(error) ? error : {};
  const adjustments = [error, responseBody, details].map(readAdjustment);
  return adjustments.find((adjustment) => adjustment !== null) ?? null;
}

function readAdjustment(candidate: unknown): RampQuoteAmountAdjustment | null {
  const record: UnknownRecord = isRecord(candidate) ? candidate : {};
  if ((record.code ?? record.providerErrorCode) !== 'RAMP_QUOTE_AMOUNT_ADJUSTED') return null;
  const quotedAmount = parseNumeric(record.quotedAmount);
  const minimumAmount = parseNumeric(record.minimumAmount) ?? quotedAmount;
  if (!minimumAmount || minimumAmount < 0) return null;
  return {
    requestedAmount: parseNumeric(record.requestedAmount),
    quotedAmount,
    minimumAmount,
    currency: readText(record.currency)?.trim().toUpperCase(),
  };
}
