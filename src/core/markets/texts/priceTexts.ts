import { isFiniteNumber } from '@/core/records';
import { clamp } from '../numbers';

/** Prices, chances, money and shares as the market page writes them: in English, on every device alike. */

export const MISSING = '—';
export const MINUS = '−';

type Figure = number | null | undefined;

const unit = (value: number) => clamp(value, 0, 1);

/** Rounded twice, to tenths of a cent and then to cents. Only a whole dollar is "$1.00"; nothing is "100¢". */
export function formatMarketPrice(price: Figure): string {
  if (!isFiniteNumber(price)) return MISSING;
  const tenths = Math.round(unit(price) * 1000);
  if (tenths >= 1000) return '$1.00';
  return `${tenths < 10 ? tenths / 10 : Math.min(Math.round(tenths / 10), 99)}¢`;
}

export function formatChance(probability: Figure): string {
  if (!isFiniteNumber(probability)) return MISSING;
  const percent = unit(probability) * 100;
  if (percent > 0 && percent < 1) return '<1%';
  return percent > 99 && percent < 100 ? '>99%' : `${Math.round(percent)}%`;
}

/** The two texts add up to 100%, however each would round alone. */
export function formatBinaryChances(yesProbability: Figure): { yes: string; no: string } {
  if (!isFiniteNumber(yesProbability)) return { yes: MISSING, no: MISSING };
  const yes = formatChance(yesProbability);
  if (yes === '<1%') return { yes, no: '>99%' };
  if (yes === '>99%') return { yes, no: '<1%' };
  return { yes, no: `${100 - Math.round(unit(yesProbability) * 100)}%` };
}

/** What a buyer pays for each side, by the top of the Yes book; an empty side falls back to the mid price. */
export function getBuyPrices(
  { bestBid, bestAsk }: { bestBid?: Figure; bestAsk?: Figure },
  mid: Figure,
): { yes: number | undefined; no: number | undefined } {
  const fallback = isFiniteNumber(mid) ? unit(mid) : undefined;
  const offered = (price: Figure) => (isFiniteNumber(price) && price > 0 ? unit(price) : fallback);
  const bid = offered(bestBid);
  return { yes: offered(bestAsk), no: bid === undefined ? undefined : 1 - bid };
}

/** Whole percentage points from the first to the last point of a chart. */
export function getMovePoints(points: readonly { p?: Figure }[] | null | undefined): number | undefined {
  if (!points || points.length < 2) return undefined;
  const [first, last] = [points[0]?.p, points.at(-1)?.p];
  if (!isFiniteNumber(first) || !isFiniteNumber(last)) return undefined;
  return Math.round((unit(last) - unit(first)) * 100) || 0;
}

export interface MarketMove {
  text: string;
  tone: 'up' | 'down' | 'flat';
}

/** "▲ 3 pts today". */
export function formatMove(points: Figure, suffix: string | null = 'today'): MarketMove | undefined {
  if (!isFiniteNumber(points)) return undefined;
  const tail = suffix ? ` ${suffix}` : '';
  if (points === 0) return { text: `— flat${tail}`, tone: 'flat' };
  const size = Math.abs(points);
  const text = `${points > 0 ? '▲' : '▼'} ${size} ${size === 1 ? 'pt' : 'pts'}${tail}`;
  return { text, tone: points > 0 ? 'up' : 'down' };
}

/** "1234.5" as "1,234.5". */
export function groupDigits(fixed: string): string {
  return fixed.replace(/^\d+/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ','));
}

function formatDollars(amount: Figure, decimals: number, plus: string): string {
  if (!isFiniteNumber(amount)) return MISSING;
  const fixed = Math.abs(amount).toFixed(decimals);
  const sign = Number(fixed) === 0 ? '' : amount < 0 ? MINUS : plus;
  return `${sign}$${groupDigits(fixed)}`;
}

/** "$1,234.50", "−$3.00". What rounds to zero has no sign. */
export const formatUsd = (amount: Figure, decimals = 2): string => formatDollars(amount, decimals, '');

/** "+$12", "−$13", "$0". */
export const formatSignedUsd = (amount: Figure, decimals = 0): string => formatDollars(amount, decimals, '+');

export function getSignTone(amount: Figure): 'up' | 'down' | 'neutral' {
  if (!isFiniteNumber(amount) || Math.abs(amount) < 0.005) return 'neutral';
  return amount > 0 ? 'up' : 'down';
}

/** A unit starts before the smaller one would round to 1000. */
const COMPACT_UNITS = [
  { letter: 'B', divisor: 1e9, from: 999_500_000, decimalsFrom100: 1 },
  { letter: 'M', divisor: 1e6, from: 999_500, decimalsFrom100: 1 },
  { letter: 'K', divisor: 1e3, from: 1000, decimalsFrom100: 0 },
] as const;

/** "$999", "$12.3K", "$1.23M". */
export function formatCompactUsd(amount: Figure): string {
  if (!isFiniteNumber(amount)) return MISSING;
  const sign = amount < 0 ? MINUS : '';
  const size = Math.abs(amount);
  const compact = COMPACT_UNITS.find(({ from }) => size >= from);
  if (!compact) return `${sign}$${groupDigits(String(Math.round(size)))}`;
  const units = size / compact.divisor;
  const digits = units >= 100 ? units.toFixed(compact.decimalsFrom100) : Math.max(units, 1).toPrecision(3);
  return `${sign}$${digits}${compact.letter}`;
}

/** "$10 pays $40.00". */
export function formatPayout(price: Figure, stake = 10): string | undefined {
  if (!isFiniteNumber(price) || price <= 0 || price > 1) return undefined;
  return `$${stake} pays ${formatUsd(stake / price)}`;
}

/** Whole shares from ten on, at most two decimals below. */
export function formatShares(count: Figure): string {
  if (!isFiniteNumber(count)) return MISSING;
  const size = Math.abs(count);
  return groupDigits(String(Number(size.toFixed(size >= 10 ? 0 : 2))));
}
