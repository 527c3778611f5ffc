import { timestampToSeconds } from '@/core/markets/account/timestamps';
import { formatShortDate } from '@/core/positions/positionTexts';
import { formatDateAs } from '@/platform/formats';
import type { OddsPoint, PriceRange } from './buildOddsPath';

export const ODDS_INTERVALS = [
  { key: '1d', label: '1D' },
  { key: '1w', label: '1W' },
  { key: '1m', label: '1M' },
  { key: 'max', label: 'All' },
] as const;
export type OddsInterval = (typeof ODDS_INTERVALS)[number]['key'];

/** The history is read once a minute. Its end is where the price stands now, if that is given. */
export function readOddsPoints(history: readonly OddsPoint[] | undefined, price?: number): OddsPoint[] {
  const points = (history ?? []).filter(({ t, p }) => Number.isFinite(t) && Number.isFinite(p));
  const last = points.pop();
  return last ? [...points, { ...last, p: price ?? last.p }] : [];
}

/** A calm market should look calm: less than this fills no more than a part of the height. */
const LEAST_SPAN = 0.08;

/** All prices, and the one that was paid, with some air around them. */
export function getOddsRange(points: readonly OddsPoint[], entryPrice?: number): PriceRange {
  const prices = points.map(({ p }) => p);
  if (entryPrice !== undefined) prices.push(entryPrice);
  const [lowest, highest] = [Math.min(...prices), Math.max(...prices)];
  const air = Math.max((highest - lowest) * 0.12, (LEAST_SPAN - (highest - lowest)) / 2);
  return { min: lowest - air, max: highest + air };
}

/** When the line begins, its middle, and its end. Within one day they are times of day. */
export function getOddsDates(points: readonly OddsPoint[], interval: OddsInterval): (string | undefined)[] {
  const [first, last] = [points[0], points.at(-1)];
  if (!first || !last) return [];
  return [first.t, (first.t + last.t) / 2, last.t].map((time) => {
    const timeMs = (timestampToSeconds(time) ?? Number.NaN) * 1000;
    return interval === '1d'
      ? formatDateAs(timeMs, { hour: 'numeric', minute: '2-digit' }) || undefined
      : formatShortDate(timeMs);
  });
}
