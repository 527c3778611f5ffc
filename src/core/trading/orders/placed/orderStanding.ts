import {
  getOrderOutcome,
  hasMatched,
  type OrderOutcome,
  readStandingWord,
  type UnifiedOrderRequest,
  type UnifiedOrderResult,
} from '../unifiedOrder';
import type { OrderReading, PlacedOrder } from './readPlacedOrder';

/**
 * How an order has ended: with what the platform said of it, or
 * - `missing`: it never got there. Nothing was traded, and nothing will be.
 * - `unknown`: nobody can tell. The person has to look at their orders.
 */
export type PlacedOrderEnd = Exclude<OrderOutcome, 'pending'> | 'missing' | 'unknown';

/** What is known of an order whose answer was lost or said too little. */
export interface OrderStanding {
  /** Missing as long as its fate is open. */
  end?: PlacedOrderEnd;
  /** The platform's last word of it. */
  answer?: UnifiedOrderResult;
  /** Milliseconds, by the server's clock: since when there have been answers to the question. */
  answeredSince: number;
  /** How often in a row it was not found. */
  misses: number;
}

/** By then a request has arrived, if it ever does: all are given up well before. */
const ARRIVES_WITHIN_MS = 60_000;
const FEWEST_MISSES = 2;
/** An order that ended longer ago may no longer be found because it is over. */
const REMEMBERED_MS = 86_400_000;
/** For somebody who answers, but not this question. */
export const UNCLEAR_MS = 120_000;
/** How much was traded is told a little later than that something was. */
const FIGURES_MS = 20_000;

/** What another reading makes of an order's standing; nothing as long as there was no answer at all. */
export function judgeOrder(
  order: Pick<PlacedOrder, 'strategy' | 'sentAt'>,
  reading: OrderReading,
  now: number,
  known?: OrderStanding,
): OrderStanding | undefined {
  if (reading.kind === 'no_answer') return known;
  // Once it is found, what its answer still lacks gets the whole time.
  const isNews = reading.kind === 'found' && !known?.answer;
  const before = isNews || !known ? { answeredSince: now, misses: 0 } : known;
  const waited = now - before.answeredSince;
  const givenUp = waited >= UNCLEAR_MS && ({ end: 'unknown' } as const);

  if (reading.kind === 'found') {
    const { answer } = reading;
    const standing = { ...before, answer, misses: 0 };
    const end = readSettlement(answer, order.strategy);
    if (!end) return { ...standing, ...givenUp };
    return hasFigures(answer, end) || waited >= FIGURES_MS ? { ...standing, end } : standing;
  }

  // A backend may refuse this question for any order. One at the market can't be waiting in the book, and the chain
  // shows whether it has traded.
  const isMissed =
    reading.kind === 'not_found' || (reading.kind === 'refused' && order.strategy === 'MARKET');
  const misses = isMissed ? before.misses + 1 : 0;
  // What was found before is not missing now.
  if (misses === 0 || before.answer) return { ...before, misses, ...givenUp };
  // It was sent before it was asked for, whatever a clock that has been set since may say.
  const age = now - Math.min(order.sentAt || now, before.answeredSince);
  if (age < ARRIVES_WITHIN_MS || misses < FEWEST_MISSES) return { ...before, misses };
  return { ...before, misses, end: age < REMEMBERED_MS ? 'missing' : 'unknown' };
}

/** What an answer proves about an order of unknown fate; null while it proves nothing. */
export function readSettlement(
  answer: UnifiedOrderResult,
  strategy?: UnifiedOrderRequest['strategy'],
): Exclude<OrderOutcome, 'pending'> | null {
  const isOpen = ['LIVE', 'OPEN'].includes(readStandingWord(answer.status));
  // A market order is never open for long: the venue has yet to match it.
  if (isOpen && strategy === 'MARKET') return null;
  // Without its own words about the order, only an open one is known to be a limit order.
  const outcome = getOrderOutcome(answer, strategy ?? (isOpen ? 'LIMIT' : 'MARKET'));
  // The rest of a market order is cancelled. Without a receipt, only this tells that there was a beginning.
  if (outcome === 'unfilled' && !answer.fillReceipt && hasMatched(answer)) return 'partially_filled';
  return outcome === 'pending' ? null : outcome;
}

/** Whether an answer that tells of a trade also tells its size. */
export const hasFigures = ({ fillReceipt }: UnifiedOrderResult, end: PlacedOrderEnd): boolean =>
  end === 'filled' || end === 'partially_filled' ? Boolean(fillReceipt?.filledShares) : true;
