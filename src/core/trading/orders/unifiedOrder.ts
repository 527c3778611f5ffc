import * as v from 'valibot';
import type { OrderSide } from '@/core/chains/venue/polymarket';
import { parseNumeric } from '@/core/records';
import { maybe, orNull } from '@/core/schemas';

/** The venue takes no smaller buy at the market. */
export const MARKET_BUY_MINIMUM_VALUE_USD = 1;

export interface UnifiedOrderRequest {
  /** On Polymarket the condition id, or else the outcome's token id. */
  marketId: string;
  conditionId?: string;
  outcomeTokenId: string;
  /** 0 buys, 1 sells. */
  side: OrderSide | 0 | 1;
  /** The token's place in its market: 0 for Yes or Up, 1 for No or Down. */
  outcomeIndex?: number;
  /** Asked where that place is not known, once the order counts as one under way. Never fails. */
  findOutcomeIndex?(): Promise<number | undefined>;
  /** Shares, rounded to 0.01. */
  size: number;
  /** Per share, on the market's tick grid. */
  price: number;
  /** Of a limit order: the price is the one that its screen has filled in. */
  isPriceSuggested?: boolean;
  /** The dollars of a market buy. */
  usdcAmount?: number;
  strategy: 'MARKET' | 'LIMIT';
  /** "FAK" for market orders, "GTD" for limit orders. */
  orderType?: string;
  slippageBps?: number;
  socialAttribution?: { sourcePostId: string; sourceProfileId: string; action: string };
  includePreview?: boolean;
  /** The preview that the person reviewed. */
  previewQuoteId?: string;
  idempotencyKey?: string;
  /** Whether the person still waits for the order. Once they don't, what has not left is not sent. */
  isWanted?(): boolean;
  /** Awaited before the order leaves, so that a pending record can be stored first. */
  onSubmissionStarted?(submission: OrderSubmission): unknown;
}

/** What an order can be found by, whether or not its answer arrives. */
export interface OrderSubmission {
  orderId: string;
  idempotencyKey: string;
}

const MaybeText = maybe(v.string());
const Amount = orNull(
  v.pipe(v.union([v.number(), v.pipe(v.string(), v.decimal())]), v.transform(Number), v.finite()),
);

const FillReceipt = v.object({
  /** "FILLED", "PARTIALLY_FILLED" or "UNFILLED". */
  state: v.string(),
  filledShares: Amount,
  filledNotionalUsd: Amount,
  averagePrice: Amount,
  source: MaybeText,
});
export type FillReceipt = v.InferOutput<typeof FillReceipt>;

export interface UnifiedOrderResult {
  orderId: string;
  orderHash: string;
  /** In the platform's own words: `getOrderOutcome` says what they mean. */
  status?: string;
  fillReceipt?: FillReceipt;
}

const SubmitAnswer = v.looseObject({
  orderId: MaybeText,
  orderHash: MaybeText,
  status: MaybeText,
  fillReceipt: maybe(FillReceipt),
});

/** Throws for an answer that is no record. `hash` is that of the signed order. */
export function readSubmitAnswer(answer: unknown, hash: string): UnifiedOrderResult {
  const { orderId, orderHash, fillReceipt, ...rest } = v.parse(SubmitAnswer, answer);
  return {
    ...rest,
    orderId: orderId || hash,
    orderHash: orderHash || hash,
    ...(fillReceipt && { fillReceipt }),
  };
}

/**
 * - `filled`, `partially_filled`: shares changed hands. The rest of a limit order still rests.
 * - `resting`: a limit order waits in the book, untouched.
 * - `unfilled`, `rejected`: nothing was traded, and nothing will be.
 * - `pending`: the platform has the order and has not said more. Neither a success nor a failure.
 */
export type OrderOutcome = 'filled' | 'partially_filled' | 'resting' | 'unfilled' | 'rejected' | 'pending';

const MATCHED_STATUSES = ['FILLED', 'MATCHED', 'MINED', 'CONFIRMED', 'TRADE_STATUS_CONFIRMED'];
const ENDED_STATUSES = ['CANCELLED', 'EXPIRED'];
/** The venue holds some orders back for a moment before it matches them. */
const WAITING_STATUSES = ['DELAYED', 'PENDING'];

/** Whatever the venue calls an order that it has taken out of the book, such as "ORDER_STATUS_CANCELED_MARKET_RESOLVED". */
const CANCELLED = /^(CANCELL?ED|INVALID)/;

/** An order's status, in the one word that the app compares it with. */
export function readStandingWord(word: string | null | undefined): string {
  const status =
    word
      ?.trim()
      .toUpperCase()
      .replace(/^ORDER_STATUS_/, '') ?? '';
  return CANCELLED.test(status) ? 'CANCELLED' : status;
}

/** Whether shares were matched, by the receipt or by the record of the order. */
export function hasMatched(answer: Pick<UnifiedOrderResult, 'fillReceipt'>): boolean {
  const matched = 'matchedShares' in answer ? parseNumeric(answer.matchedShares) : undefined;
  const state = answer.fillReceipt?.state.trim().toUpperCase() ?? '';
  return ['FILLED', 'PARTIALLY_FILLED'].includes(state) || (matched ?? 0) > 0;
}

/** What came of an order that `placeOrder` answered: an answer alone is not a trade. */
export function getOrderOutcome(
  result: Pick<UnifiedOrderResult, 'status' | 'fillReceipt'>,
  strategy: UnifiedOrderRequest['strategy'],
): OrderOutcome {
  const status = readStandingWord(result.status);
  const state = result.fillReceipt?.state.trim().toUpperCase();
  // A trade that failed may be confirmed after all.
  if (status === 'FAILED' && hasMatched(result)) return 'pending';
  if (status === 'REJECTED' || status === 'FAILED') return 'rejected';
  if (state === 'FILLED') return 'filled';
  if (state === 'PARTIALLY_FILLED' || status === 'PARTIALLY_FILLED') return 'partially_filled';
  if (state !== 'UNFILLED' && MATCHED_STATUSES.includes(status)) return 'filled';
  if (ENDED_STATUSES.includes(status)) return 'unfilled';
  if (WAITING_STATUSES.includes(status)) return 'pending';
  const isUntouched = state === 'UNFILLED' || status === 'UNMATCHED';
  if (strategy === 'MARKET') return isUntouched ? 'unfilled' : 'pending';
  return isUntouched || status === 'LIVE' || status === 'OPEN' ? 'resting' : 'pending';
}
