import { floorToCents } from './cents';
import { clamp } from './markets/numbers';
import { isFiniteNumber, parseNumeric } from './records';

/**
 * Money, prices, chances and shares as the app writes them, on every device alike. What is no number is "—", and what
 * rounds to nothing has no sign.
 */
export const MISSING = '—';
export const MINUS = '−';

type MaybeNumber = number | null | undefined;

/** "1234.5" as "1,234.5". */
export function groupDigits(fixed: string): string {
  return fixed.replace(/^\d+/, (whole) => whole.replace(/\B(?=(\d{3})+$)/g, ','));
}

/** The sign of a value whose size was rounded to this text; a gain has the plus that is given, or none. */
export function getSign(value: number, size: string, plus = ''): string {
  if (Number.parseFloat(size) === 0) return '';
  return value < 0 ? MINUS : plus;
}

function writeUsd(amount: MaybeNumber, decimals: number, plus: string): string {
  if (!isFiniteNumber(amount)) return MISSING;
  const size = Math.abs(amount).toFixed(decimals);
  return `${getSign(amount, size, plus)}$${groupDigits(size)}`;
}

/** "$1,234.50", "−$3.00". */
export const formatUsd = (amount: MaybeNumber): string => writeUsd(amount, 2, '');

/** What somebody can spend, cut to the cent: "$248.74" for 248.7455. Nobody can spend what rounding would add. */
export const formatSpendableUsd = (amount: MaybeNumber): string =>
  formatUsd(isFiniteNumber(amount) ? floorToCents(amount) : amount);

/** "$1,235", "−$3". */
export const formatWholeUsd = (amount: MaybeNumber): string => writeUsd(amount, 0, '');

/** What was won or lost: "+$1,234.50", "−$3.00", "$0.00". What is no number has brought nothing: ask first where that differs. */
export const formatSignedUsd = (amount: MaybeNumber): string =>
  writeUsd(isFiniteNumber(amount) ? amount : 0, 2, '+');

/** "+$1,235", "−$3", "$0". */
export const formatSignedWholeUsd = (amount: MaybeNumber): string => writeUsd(amount, 0, '+');

/** As traders' cards, combos and texts that leave the app have it: "-$3.00". */
export const withHyphen = (text: string): string => text.replace(MINUS, '-');

/** Where a gain of nothing has its plus, too: "$0.00" as "+$0.00". */
export const withPlus = (text: string): string => (/^[-−+—]/.test(text) ? text : `+${text}`);

/** "+12.3%", "−4.0%", for 12.34 and −4. None for what is no number. */
export function formatSignedPercent(percent: MaybeNumber, decimals = 1): string | undefined {
  if (!isFiniteNumber(percent)) return undefined;
  const size = Math.abs(percent).toFixed(decimals);
  return `${getSign(percent, size, '+')}${size}%`;
}

/** Never without its sign, as texts that leave the app have it: "+0.00%" for 0, "-0.00%" for a loss of −0.001. */
export const formatStrictlySignedPercent = (percent: MaybeNumber, decimals = 1): string | undefined =>
  isFiniteNumber(percent) ? `${percent < 0 ? '-' : '+'}${Math.abs(percent).toFixed(decimals)}%` : undefined;

/** A unit starts before the smaller one would round to 1000. */
const COMPACT_UNITS = [
  { letter: 'B', divisor: 1e9, from: 999_500_000, decimalsFrom100: 1 },
  { letter: 'M', divisor: 1e6, from: 999_500, decimalsFrom100: 1 },
  { letter: 'K', divisor: 1e3, from: 1000, decimalsFrom100: 0 },
] as const;

/** To three digits: "$999", "$12.3K", "$1.23M". */
export function formatCompactUsd(amount: MaybeNumber): string {
  if (!isFiniteNumber(amount)) return MISSING;
  const size = Math.abs(amount);
  const compact = COMPACT_UNITS.find(({ from }) => size >= from);
  if (!compact) return formatWholeUsd(amount);
  const units = size / compact.divisor;
  const digits = units >= 100 ? units.toFixed(compact.decimalsFrom100) : Math.max(units, 1).toPrecision(3);
  return `${amount < 0 ? MINUS : ''}$${digits}${compact.letter}`;
}

/** A digit shorter, on cards and in rows: "$950", "$2.5K", "$1.2M". Takes what the backend sends. */
export function formatCompactCurrency(amount: MaybeNumber | string): string {
  const value = parseNumeric(amount);
  if (value === undefined) return MISSING;
  const size = Math.abs(value);
  if (size < 1000) return formatWholeUsd(value);
  const [divisor, letter] = size >= 1e6 ? [1e6, 'M'] : [1e3, 'K'];
  return `${value < 0 ? MINUS : ''}$${(size / divisor).toFixed(1)}${letter}`;
}

/** With one decimal at most: "950", "1.2K", "12K", "1.2M". */
export function formatShortCount(count: MaybeNumber): string {
  if (!isFiniteNumber(count)) return MISSING;
  const size = Math.abs(count);
  // What would be written as 1000 begins the next unit.
  const unit = COMPACT_UNITS.find(({ divisor }) => size >= 0.99995 * divisor);
  const digits = String(Number((size / (unit?.divisor ?? 1)).toFixed(1)));
  return `${getSign(count, digits)}${groupDigits(digits)}${unit?.letter ?? ''}`;
}

/** A share's price in whole cents, and in tenths below one: "46¢", "0.4¢". Only a whole dollar is "$1.00"; nothing is "100¢". */
export function formatMarketPrice(price: MaybeNumber): string {
  if (!isFiniteNumber(price)) return MISSING;
  // Rounded twice, to tenths of a cent and then to cents.
  const tenths = Math.round(clamp(price, 0, 1) * 1000);
  if (tenths >= 1000) return '$1.00';
  return `${tenths < 10 ? tenths / 10 : Math.min(Math.round(tenths / 10), 99)}¢`;
}

interface PriceCentsOptions {
  minCents?: number;
  maxCents?: number;
  includeCentSymbol?: boolean;
  /** One decimal below 1¢ and above 99¢, where it matters. */
  showDecimal?: boolean;
}

/** As cards and rows have it: "55¢", "0.4¢", "99.5¢". */
export function formatPriceCents(price: MaybeNumber, options: PriceCentsOptions = {}): string {
  const { minCents = 0, maxCents = 100, includeCentSymbol = true, showDecimal = true } = options;
  const symbol = includeCentSymbol ? '¢' : '';
  if (!isFiniteNumber(price)) return MISSING + symbol;
  const cents = clamp(price * 100, minCents, maxCents);
  const isNearEdge = showDecimal && (cents < 1 || cents > 99);
  return (isNearEdge ? cents.toFixed(1).replace(/\.0$/, '') : Math.round(cents)) + symbol;
}

/** Whole cents, whatever the price: "46¢". */
export const formatPriceCentsWhole = (price: MaybeNumber): string =>
  isFiniteNumber(price) ? `${Math.round(price * 100)}¢` : MISSING;

/** Always with their tenth: "62.5¢", "50.0¢". */
export const formatTenthCents = (price: MaybeNumber): string =>
  isFiniteNumber(price) ? `${(Math.round(price * 1000) / 10).toFixed(1)}¢` : MISSING;

/** To the last digit, as orders have it: "62¢", "0.4¢", "61.25¢". */
export const formatExactCents = (price: MaybeNumber): string =>
  isFiniteNumber(price) ? `${Number((price * 100).toFixed(2))}¢` : MISSING;

/** Beside the number of shares that it was paid for: "46¢", and below ten cents "2.6¢", or the sum would seem wrong. */
export const formatPaidCents = (price: MaybeNumber): string =>
  isFiniteNumber(price) && price < 0.1 ? formatExactCents(Number(price.toFixed(3))) : formatPriceCents(price);

/** "62%"; near the edges "<1%" and ">99%", because nothing is certain before it is decided. */
export function formatChance(probability: MaybeNumber): string {
  if (!isFiniteNumber(probability)) return MISSING;
  const percent = clamp(probability, 0, 1) * 100;
  if (percent > 0 && percent < 1) return '<1%';
  return percent > 99 && percent < 100 ? '>99%' : `${Math.round(percent)}%`;
}

/** Whole shares from ten on, at most two decimals below: "1,235", "9.5". */
export function formatShares(count: MaybeNumber): string {
  if (!isFiniteNumber(count)) return MISSING;
  const size = Math.abs(count);
  return groupDigits(String(Number(size.toFixed(size >= 10 ? 0 : 2))));
}

/** Shares to their last hundredth: "1,234.57", "10". */
export const formatShareCount = (shares: MaybeNumber): string =>
  isFiniteNumber(shares) ? groupDigits(String(Number(shares.toFixed(2)))) : MISSING;

/** For texts that count what is written in them: "1" is one, and anything else several, also what is hidden. */
export const countOf = (written: string): number => (written === '1' ? 1 : 2);

/** "12,500". */
export const formatCount = (count: MaybeNumber): string =>
  isFiniteNumber(count) ? groupDigits(String(Math.round(count))) : MISSING;
