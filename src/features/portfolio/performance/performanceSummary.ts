import type { Translate } from '@/core/translate';
import { type CalibrationBucket, getCalibrationBuckets, getCalibrationInsight } from './calibration';
import { byClosing, type ClosedCall, getReturnPct, isDecided, isWin } from './closedCalls';

export interface PerformanceSummary {
  /** In dollars. */
  realizedPnl: number;
  calls: number;
  wins: number;
  losses: number;
  /** From 0 to 1. Absent while no call was won or lost. */
  winRate?: number;
  /** The latest calls that ended alike. */
  streak?: { result: 'win' | 'loss'; count: number };
  avgReturnPct?: number;
  /** Empty while there are too few calls to tell. */
  buckets: CalibrationBucket[];
  insight?: string;
}

/** `t` writes the insight. Without it that is English. */
export function computePerformance(calls: readonly ClosedCall[], t?: Translate): PerformanceSummary {
  const decided = calls.filter(isDecided);
  const wins = decided.filter(isWin).length;
  const returns = calls.flatMap((call) => getReturnPct(call) ?? []);
  const buckets = getCalibrationBuckets(decided);
  return {
    realizedPnl: sum(calls.map(({ pnl }) => pnl)),
    calls: calls.length,
    wins,
    losses: decided.length - wins,
    winRate: decided.length > 0 ? wins / decided.length : undefined,
    streak: getStreak(decided),
    avgReturnPct: returns.length > 0 ? sum(returns) / returns.length : undefined,
    buckets,
    insight: getCalibrationInsight(buckets, t),
  };
}

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);

function getStreak(decided: readonly ClosedCall[]): PerformanceSummary['streak'] {
  const [latest, ...earlier] = [...decided].sort((one, other) => byClosing(other, one)).map(isWin);
  if (latest === undefined) return undefined;
  const end = earlier.findIndex((result) => result !== latest);
  return { result: latest ? 'win' : 'loss', count: 1 + (end < 0 ? earlier.length : end) };
}
