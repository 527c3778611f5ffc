import {
  formatChance,
  formatCompactCurrency,
  formatPriceCentsWhole,
  formatTenthCents,
  formatUsd,
  MINUS,
  withPlus,
} from '@/core/figures';
import { isFiniteNumber } from '@/core/records';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';

/** How the assistant's cards write figures. One that is missing never reads as zero. */

type MaybeNumber = number | null | undefined;

const unknown = () => t('assistant.card.unknown', 'Unknown');

/** "$12.50", "$2.5k", "$-2.5k". */
export function formatArtifactUsd(value: MaybeNumber): string {
  if (!isFiniteNumber(value)) return unknown();
  const text = Math.abs(value) >= 1000 ? formatCompactCurrency(value).toLowerCase() : formatUsd(value);
  return text.replace(`${MINUS}$`, '$-');
}

export function formatArtifactPnl(value: MaybeNumber): string {
  if (!isFiniteNumber(value)) return t('assistant.card.pnlUnknown', 'P&L unknown');
  return withPlus(formatUsd(value));
}

/** The price of a share. */
export const formatArtifactCents: (price: MaybeNumber) => string = formatPriceCentsWhole;

export const formatArtifactShares = (value: MaybeNumber): string =>
  isFiniteNumber(value) ? value.toFixed(2) : unknown();

/** An outcome's chance, as on the market's own page. */
export const formatArtifactPercent: (price: MaybeNumber) => string = formatChance;

export const formatArtifactSpread = (spread: MaybeNumber): string =>
  isFiniteNumber(spread) ? formatTenthCents(spread) : unknown();

/** What a coin costs. */
export const formatArtifactAssetPrice = (price: MaybeNumber): string =>
  isFiniteNumber(price) ? `$${formatNumber(price)}` : unknown();
