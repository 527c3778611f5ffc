import { formatCompactCurrency, formatSignedPercent, formatTenthCents, groupDigits } from '@/core/figures';
import type { Hip4Event } from '@/core/hyperliquid/catalog/hip4Event';
import { isFiniteNumber } from '@/core/records';

/** Figures as the screens of HIP-4 events write them. What is not known is "--"; a saved record may say null for it. */

const MISSING = '--';

type MaybeNumber = number | null | undefined;

/** "62.5¢". */
export const formatEventPrice = (price: MaybeNumber): string =>
  isFiniteNumber(price) ? formatTenthCents(price) : MISSING;

/** "$2.5M", "$950". */
export const formatCompactDollars = (value: MaybeNumber): string =>
  isFiniteNumber(value) ? formatCompactCurrency(value) : MISSING;

/** "44%". */
export const formatProbability = (probability: MaybeNumber): string =>
  isFiniteNumber(probability) ? `${Math.round(probability * 100)}%` : MISSING;

/** "+5.0%", for a change of 0.05. */
export const formatDayChange = (change: MaybeNumber): string =>
  (isFiniteNumber(change) && formatSignedPercent(change * 100)) || MISSING;

const NUMBER = /\b\d+(?:,\d{3})*(?:\.\d+)?%?/g;

/** What an outcome is called. Ranges of a price are listed as "90 to 95", and read "$90–$95". */
export function getOutcomeLabel({ priceBucket }: Pick<Hip4Event, 'priceBucket'>, name: string): string {
  if (!priceBucket) return name;
  return name
    .replace(/\s+to\s+/i, '–')
    .replace(NUMBER, (number) => (number.endsWith('%') ? number : `$${groupDigits(number)}`));
}
