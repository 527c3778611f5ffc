import {
  formatSignedPercent,
  formatStrictlySignedPercent,
  formatUsd,
  MISSING,
  withHyphen,
} from '@/core/figures';
import { isFiniteNumber } from '@/core/records';
import { formatNumber } from '@/platform/formats';

/**
 * Figures as shared cards and their messages print them. They differ from the rest of the app on purpose: a text that
 * leaves it has a plain hyphen for a minus, and prices in whole cents.
 */

/** -3 → "-$3.00". */
export const formatPrintedUsd = (value: number): string => withHyphen(formatUsd(value));

/** 0 → "+$0.00", -0.004 → "-$0.00": the sign is that of the value. */
export const formatPrintedSignedUsd = (value: number): string =>
  isFiniteNumber(value) ? (value < 0 ? '-' : '+') + formatUsd(Math.abs(value)) : MISSING;

/** 12.5 → "+12.50%"; 150 → "+150.0%". */
export const formatPrintedPercent = (value: number): string =>
  formatStrictlySignedPercent(value, Math.abs(value) >= 100 ? 1 : 2) ?? MISSING;

/** -2.6 → "-3%". */
export const formatSignedWholePercent = (value: number): string =>
  withHyphen(formatSignedPercent(Math.round(value), 0) ?? MISSING);

export const clampProbability = (value: number): number => Math.min(1, Math.max(0, value));

/** Prices come as probabilities or in cents: only what is above 1 can be cents. */
export const toProbability = (price: number): number => clampProbability(price > 1 ? price / 100 : price);

/** 0.456 → "46¢". */
export function formatPrintedCents(price: number): string {
  if (!isFiniteNumber(price)) return MISSING;
  // 0.285 × 100 is 28.499999999999996 to a computer, and half a cent to a person.
  const cents = Number((toProbability(price) * 100).toFixed(8));
  return `${Math.round(cents)}¢`;
}

/** The price of an asset: the smaller it is, the more decimals. */
export function formatPrintedAssetPrice(value: number): string {
  if (!isFiniteNumber(value)) return MISSING;
  const size = Math.abs(value);
  const most = size < 100 ? 4 : 2;
  const text = formatNumber(value, {
    minimumFractionDigits: size >= 1000 ? 0 : 2,
    maximumFractionDigits: size < 1 ? 6 : most,
  });
  return `$${text}`;
}

/** A number of shares. */
export function formatTradeSize(size: number): string {
  if (!isFiniteNumber(size)) return MISSING;
  if (Math.abs(size) >= 1000) return `${(size / 1000).toFixed(2)}K`;
  return size.toFixed(Math.abs(size) >= 1 ? 4 : 6);
}

/** What a title must not break off after. */
const TRAILING_CONNECTOR = /\s+(?:vs?\.?|at|@|&|and|or|of|the|an?|in|on|to|by|for|with|[-–—])$/i;

/** A market's question as one short line: "Will Arsenal win the cup?" → "Arsenal win the cup". */
export function formatRecordTitle(question: string, limit = 42): string {
  const asked = question.trim();
  const statement = asked
    .replace(/^will\s+/i, '')
    .replace(/\s*\?+$/, '')
    .trim();
  if (!statement) return asked;
  const title = statement.charAt(0).toUpperCase() + statement.slice(1);
  return title.length <= limit ? title : shorten(title, limit - 1);
}

function shorten(title: string, limit: number): string {
  let [short = '', ...rest] = title.split(/\s+/);
  for (const word of rest) {
    if (short.length + 1 + word.length > limit) break;
    short += ` ${word}`;
  }
  // Half of a character that takes two units would be drawn as a blot.
  if (short.length > limit) short = title.slice(0, limit).replace(/[\uD800-\uDBFF]$/, '');
  while (TRAILING_CONNECTOR.test(short)) short = short.replace(TRAILING_CONNECTOR, '');
  return `${short.replace(/[\s,.:;]+$/, '')}…`;
}
