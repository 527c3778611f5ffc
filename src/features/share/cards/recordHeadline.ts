/*
 * Chooses the strongest statement a prediction record can make and words it. The candidates are
 * tried in a fixed order, profit, best call, streak and finally the plain count, and the first to
 * reach its threshold wins. The best call is simply the first in the record's list, so that list
 * must already be sorted by return. The wording helpers for calls are exported as well, so other
 * parts of a card can use the same phrases.
 */
import {
  formatPrintedCents,
  formatPrintedSignedUsd,
  formatRecordTitle,
  formatSignedWholePercent,
} from '../shareFormat';
import type { RecordRange } from './recordShare';
import type { ShareCardRecord, ShareCardTopCall } from './shareCard';

export const PREDICTION_RECORD_PERIOD_LABELS: Readonly<Record<RecordRange, string>> = {
  '7d': 'Last 7 days',
  '30d': 'Last 30 days',
  all: 'All time',
};

/**
 * Completes the kicker "BEST CALL …", so the words must read on from there.
 */
const BEST_CALL_PERIODS: Readonly<Record<RecordRange, string>> = {
  '7d': 'THIS WEEK',
  '30d': 'THIS MONTH',
  all: 'ALL TIME',
};

/** From here on, each of these is worth the first line. */
export const RECORD_PROFIT_MIN_USD = 1;
/**
 * Compared with the exact return: 49.9 does not qualify, although it would round to 50.
 */
export const RECORD_BEST_CALL_MIN_RETURN_PCT = 50;
export const RECORD_STREAK_MIN = 3;

interface RecordHeadline {
  /**
   * Tells callers which statement won, so they need not examine the text.
   */
  kind: 'profit' | 'best-call' | 'streak' | 'calls';
  kicker: string;
  hero: string;
  subline: string;
  /** The hero is an amount or a percentage. */
  numeric: boolean;
}

export const formatRecordCalls = (calls: number): string => `${calls} ${calls === 1 ? 'call' : 'calls'}`;

/** "Yes · bought at 37¢"; empty when neither is known. */
export function formatRecordCallDetail({
  outcome,
  entryPrice,
}: Pick<ShareCardTopCall, 'outcome' | 'entryPrice'>): string {
  // Tests for undefined and not for truth, because 0 is a price and prints as 0¢.
  const price = entryPrice === undefined ? undefined : `bought at ${formatPrintedCents(entryPrice)}`;
  // A blank outcome is trimmed to nothing and filtered out, so no separator is left over.
  return [outcome?.trim(), price].filter(Boolean).join(' · ');
}

/** The best that a record has to say. With hidden amounts it never speaks of money. */
export function selectRecordHeadline(
  record: ShareCardRecord,
  { hideAmounts = false }: { hideAmounts?: boolean } = {},
): RecordHeadline {
  const { range, calls, won, currentStreak, realizedPnl, topCalls } = record;
  // Undefined when there are no top calls, which is why `best` is checked before each use.
  const [best] = topCalls;
  // Lower case, because the period stands in the middle or at the end of a sentence.
  const period = record.periodLabel.toLowerCase();
  if (!hideAmounts && realizedPnl >= RECORD_PROFIT_MIN_USD) {
    // A return such as 0.4 rounds to 0, and a best call that paid nothing would spoil the line, so
    // the phrase is dropped.
    const paid =
      best && Math.round(best.returnPct) > 0
        ? `, best one paid ${formatSignedWholePercent(best.returnPct)}`
        : '';
    return {
      kind: 'profit',
      kicker: 'CALLED IT FOR PROFIT',
      hero: formatPrintedSignedUsd(realizedPnl),
      subline: `Realized on closed calls. ${won} called right${paid}.`,
      numeric: true,
    };
  }
  // Also reached with a profit of $1 or more if amounts are hidden.
  if (best && best.returnPct >= RECORD_BEST_CALL_MIN_RETURN_PCT) {
    return {
      kind: 'best-call',
      kicker: `BEST CALL ${BEST_CALL_PERIODS[range]}`,
      hero: formatSignedWholePercent(best.returnPct),
      subline: describeBestCall(best),
      numeric: true,
    };
  }
  if (currentStreak >= RECORD_STREAK_MIN) {
    return {
      kind: 'streak',
      kicker: 'ON A RUN',
      hero: `${currentStreak} in a row`,
      subline: `${currentStreak} straight calls right. ${won} of ${calls} ${period}.`,
      numeric: false,
    };
  }
  // Needs no threshold, so every record gets a headline, even one with 0 calls.
  return {
    kind: 'calls',
    kicker: 'MY CALLS',
    hero: `${won} right`,
    subline: `${won} of ${formatRecordCalls(calls)} right · ${period}.`,
    numeric: false,
  };
}

/** "Arsenal win the cup. Took Yes at 37¢." */
function describeBestCall({ title, outcome, entryPrice }: ShareCardTopCall): string {
  // Makes a statement of the question, as in "Will Spain win?" to "Spain win".
  const statement = formatRecordTitle(title);
  // Adds a full stop only where the title doesn't already end in a closing mark, which avoids
  // "cup!.".
  const sentence = /[.!?…]$/.test(statement) ? statement : `${statement}.`;
  if (!outcome) return sentence;
  // The price is optional: "Took Yes at 37¢." or just "Took Yes."
  return `${sentence} Took ${outcome}${entryPrice === undefined ? '' : ` at ${formatPrintedCents(entryPrice)}`}.`;
}
