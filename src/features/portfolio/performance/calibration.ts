import { inEnglish, type Translate } from '@/core/translate';
import { type ClosedCall, isWin } from './closedCalls';

/** Calls whose shares cost about the same: how many were right, and how many the price said would be. */
export interface CalibrationBucket {
  key: string;
  label: string;
  calls: number;
  wins: number;
  /** From 0 to 1, as `implied`. */
  winRate: number;
  implied: number;
}

/** With fewer priced calls, the buckets would tell of luck. */
export const MIN_CALIBRATION_CALLS = 10;
const INSIGHT_MIN_BUCKET_CALLS = 3;
const INSIGHT_MIN_EDGE = 0.05;

/** Each takes the prices below its end that the ones before it left. A share costs a dollar at most. */
const CALIBRATION_BUCKETS = [
  { key: 'lt20', label: '<20¢', end: 0.2 },
  { key: '20-40', label: '20–40¢', end: 0.4 },
  { key: '40-60', label: '40–60¢', end: 0.6 },
  { key: '60-80', label: '60–80¢', end: 0.8 },
  { key: '80+', label: '80¢+', end: Number.POSITIVE_INFINITY },
];

/** `decided` are calls that were won or lost. Those without a price don't count. */
export function getCalibrationBuckets(decided: readonly ClosedCall[]): CalibrationBucket[] {
  const priced = decided.flatMap((call) =>
    call.entryPrice === undefined ? [] : { price: call.entryPrice, isRight: isWin(call) },
  );
  if (priced.length < MIN_CALIBRATION_CALLS) return [];
  return CALIBRATION_BUCKETS.flatMap(({ key, label, end }, index) => {
    const start = CALIBRATION_BUCKETS[index - 1]?.end ?? 0;
    const members = priced.filter(({ price }) => price >= start && price < end);
    if (members.length === 0) return [];
    const wins = members.filter(({ isRight }) => isRight).length;
    const implied = members.reduce((sum, { price }) => sum + price, 0) / members.length;
    return { key, label, calls: members.length, wins, winRate: wins / members.length, implied };
  });
}

const wholePercent = (share: number) => `${Math.round(share * 100)}%`;

/** Where the person beats the odds most, or else where the odds beat them. */
export function getCalibrationInsight(
  buckets: readonly CalibrationBucket[],
  t: Translate = inEnglish,
): string | undefined {
  const told = buckets
    .filter(({ calls }) => calls >= INSIGHT_MIN_BUCKET_CALLS)
    .map((bucket) => ({ ...bucket, edge: bucket.winRate - bucket.implied }))
    .sort((one, other) => other.edge - one.edge);
  const [best] = told;
  if (!best) return undefined;
  const describe = ({ label: prices, winRate, implied }: CalibrationBucket) => ({
    prices,
    won: wholePercent(winRate),
    implied: wholePercent(implied),
  });
  if (best.edge >= INSIGHT_MIN_EDGE) {
    return t(
      'portfolio.calibration.ahead',
      'Calls bought at {{prices}} made money {{won}} of the time — the odds implied {{implied}}.',
      describe(best),
    );
  }
  const worst = told.find(({ edge }) => edge === told.at(-1)?.edge) ?? best;
  if (worst.edge <= -INSIGHT_MIN_EDGE) {
    return t(
      'portfolio.calibration.behind',
      'Calls bought at {{prices}} made money {{won}} of the time — below the {{implied}} the odds implied.',
      describe(worst),
    );
  }
  return t('portfolio.calibration.even', 'Your results track the odds you paid.');
}
