import { serverNow } from '@/core/serverClock';
import type { PredictionRecordShareInput, RecordRange } from '@/features/share/cards/recordShare';
import { byClosing, type ClosedCall, getReturnPct, isWin } from './closedCalls';
import { computePerformance } from './performanceSummary';

const DAY_MS = 86_400_000;
const RECORD_RANGE_DAYS = { '7d': 7, '30d': 30 };
const MOST_TOP_CALLS = 3;

/** A call without a time belongs to no period but the whole. */
export function filterCallsByRange(
  calls: readonly ClosedCall[],
  range: RecordRange,
  now = serverNow(),
): ClosedCall[] {
  if (range === 'all') return [...calls];
  const start = now - RECORD_RANGE_DAYS[range] * DAY_MS;
  return calls.filter(({ closedAt }) => closedAt !== undefined && closedAt >= start);
}

/** The wins that brought most for what they cost. */
export const getRecordTopCalls = (calls: readonly ClosedCall[], limit = MOST_TOP_CALLS) =>
  calls
    .filter(isWin)
    .flatMap((call) => {
      const returnPct = getReturnPct(call);
      return returnPct === undefined ? [] : { call, returnPct };
    })
    .sort((one, other) => other.returnPct - one.returnPct)
    .slice(0, limit);

export const getRecordTape = (calls: readonly ClosedCall[]): boolean[] =>
  [...calls].sort(byClosing).map(isWin);

/** The record of a period; of all time when nothing has closed in it. */
export function getRecordShareInput(
  calls: readonly ClosedCall[],
  range: RecordRange = '30d',
  now = serverNow(),
): PredictionRecordShareInput {
  const recent = filterCallsByRange(calls, range, now);
  const told = recent.length > 0 ? recent : calls;
  const { realizedPnl, wins, streak } = computePerformance(told);
  return {
    range: recent.length > 0 ? range : 'all',
    realizedPnl,
    calls: told.length,
    wins,
    currentStreak: streak?.result === 'win' ? streak.count : 0,
    tape: getRecordTape(told),
    topCalls: getRecordTopCalls(told).map(({ call, returnPct }) => ({
      title: call.title,
      imageUrl: call.icon,
      outcome: call.outcome,
      entryPrice: call.entryPrice,
      returnPct,
    })),
    capturedAt: new Date(now).toISOString(),
  };
}
