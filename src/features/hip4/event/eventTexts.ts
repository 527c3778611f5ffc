import type { Hip4Event } from '@/core/hyperliquid/catalog/hip4Event';
import { groupDigits } from '@/core/markets/texts/priceTexts';
import { isFiniteNumber } from '@/core/records';
import { formatNumber } from '@/platform/formats';

/** Figures as the screens of HIP-4 events write them. What is not known is "--"; a saved record may say null for it. */

const MISSING = '--';

type Figure = number | null | undefined;

/** "62.5¢". */
export const formatCents = (price: Figure): string =>
  isFiniteNumber(price) ? `${(price * 100).toFixed(1)}¢` : MISSING;

/** "$2.5M", "$950". */
export function formatCompactDollars(value: Figure): string {
  if (!isFiniteNumber(value)) return MISSING;
  const size = Math.abs(value);
  if (size >= 1_000_000) return `$${(value / 1_000_000).toFixed(1)}M`;
  if (size >= 1000) return `$${(value / 1000).toFixed(1)}K`;
  return `$${formatNumber(value, { maximumFractionDigits: 0 })}`;
}

/** "$12.50". */
export const formatDollars = (value: number): string =>
  `$${formatNumber(value, { minimumFractionDigits: 2, maximumFractionDigits: 2 })}`;

/** "44%". */
export const formatProbability = (probability: Figure): string =>
  isFiniteNumber(probability) ? `${Math.round(probability * 100)}%` : MISSING;

/** "+5.0%", for a change of 0.05. */
export function formatChange(change: Figure): string {
  if (!isFiniteNumber(change)) return MISSING;
  return `${change > 0 ? '+' : ''}${(change * 100).toFixed(1)}%`;
}

const NUMBER = /\b\d+(?:,\d{3})*(?:\.\d+)?%?/g;

/** What an outcome is called. Ranges of a price are listed as "90 to 95", and read "$90–$95". */
export function getOutcomeLabel({ priceBucket }: Pick<Hip4Event, 'priceBucket'>, name: string): string {
  if (!priceBucket) return name;
  return name
    .replace(/\s+to\s+/i, '–')
    .replace(NUMBER, (number) => (number.endsWith('%') ? number : `$${groupDigits(number)}`));
}
