import { formatChance, MINUS, MISSING } from '@/core/markets/texts/priceTexts';
import { isFiniteNumber } from '@/core/records';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';

/** How the assistant's cards write figures. One that is missing never reads as zero. */

type Figure = number | null | undefined;

const unknown = () => t('assistant.card.unknown', 'Unknown');

export function formatArtifactUsd(value: Figure): string {
  if (!isFiniteNumber(value)) return unknown();
  const size = Math.abs(value);
  if (size >= 1_000_000) return `$${(value / 1_000_000).toFixed(1)}m`;
  if (size >= 1000) return `$${(value / 1000).toFixed(1)}k`;
  return `$${value.toFixed(2)}`;
}

export function formatArtifactPnl(value: Figure): string {
  if (!isFiniteNumber(value)) return t('assistant.card.pnlUnknown', 'P&L unknown');
  return `${value >= 0 ? '+' : MINUS}$${Math.abs(value).toFixed(2)}`;
}

/** The price of a share. */
export const formatArtifactCents = (price: Figure): string =>
  isFiniteNumber(price) ? `${Math.round(price * 100)}¢` : MISSING;

export const formatArtifactShares = (value: Figure): string =>
  isFiniteNumber(value) ? value.toFixed(2) : unknown();

/** An outcome's chance, as on the market's own page. */
export const formatArtifactPercent: (price: Figure) => string = formatChance;

export const formatArtifactSpread = (spread: Figure): string =>
  isFiniteNumber(spread) ? `${(spread * 100).toFixed(1)}¢` : unknown();

/** What a coin costs. */
export const formatArtifactAssetPrice = (price: Figure): string =>
  isFiniteNumber(price) ? `$${formatNumber(price)}` : unknown();
