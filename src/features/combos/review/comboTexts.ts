import { formatStrictlySignedPercent, formatUsd } from '@/core/figures';
import { isFiniteNumber } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { formatDateAs } from '@/platform/formats';
import { t } from '@/ui/language';
import type { ComboGame, ComboMarket } from '../markets/comboMarkets';
import { type ComboLeg, normalizeComboPrice } from '../markets/comboQuote';

/** How combos are written. What cannot be written is "-". */

/** Whole cents, halves up. */
export function toWholeCents(price: unknown): number | null {
  const probability = normalizeComboPrice(price);
  // In two steps, because 0.145 * 100 is a little less than 14.5.
  return probability === null ? null : Math.round(Math.round(probability * 1e6) / 1e4);
}

/** "63c". */
export function formatCents(price: unknown): string {
  const cents = toWholeCents(price);
  return cents === null ? '-' : `${cents}c`;
}

/** "$12.50", "$1.3K", "$2.0M". */
export function formatCurrency(dollars: unknown): string {
  if (!isFiniteNumber(dollars)) return '-';
  // The last digit is rounded up from the middle, as people do: 1250 is "$1.3K".
  if (dollars >= 1e6) return `$${roundHalfUp(dollars / 1e6).toFixed(1)}M`;
  if (dollars >= 1e3) return `$${roundHalfUp(dollars / 1e3).toFixed(1)}K`;
  return formatUsd(dollars);
}
const roundHalfUp = (value: number) => Math.round(value * 10) / 10;

/** "$1,234.56" of an exact amount, rounded to the cent just as the positions write it. */
export const formatExactUsd = (amount: string): string => formatUsd(Number(amount));

export const formatSignedCurrency = (dollars: unknown): string =>
  isFiniteNumber(dollars) ? (dollars < 0 ? '-' : '+') + formatCurrency(Math.abs(dollars)) : '-';

export const formatComboReturn = (percent: unknown): string =>
  (isFiniteNumber(percent) && formatStrictlySignedPercent(percent)) || '-';

/** Dollars from a text of millionths. */
export function e6ToNumber(text: unknown): number | null {
  if (typeof text !== 'string' || !/^\d+$/.test(text)) return null;
  const value = Number(text) / 1e6;
  return Number.isFinite(value) ? value : null;
}

/** "Mar 5". */
export const formatGameDate = (date: string | number | null | undefined): string =>
  formatDateAs(date ?? '', { month: 'short', day: 'numeric' }) || 'Event';

/** The kinds of markets that a game has, in the order in which they are offered. */
export const LEG_KIND_ORDER = ['moneyline', 'spread', 'total', 'other'] as const;

export function formatKind(kind: string | null | undefined): string {
  switch (kind) {
    case 'moneyline':
      return t('combo.kind.moneyline', 'Moneyline');
    case 'spread':
      return t('combo.kind.spread', 'Spread');
    case 'total':
      return t('combo.kind.total', 'Total');
    default:
      return t('combo.kind.other', 'Other');
  }
}

export const selectedSideFor = (legs: readonly ComboLeg[], { conditionId }: ComboMarket) =>
  legs.find(({ market }) => market.conditionId === conditionId)?.side ?? null;

export const getComboKindCount = (game: ComboGame | null | undefined, kind: string): number =>
  game?.legs[kind]?.length ?? 0;

export const getFirstComboKind = (game: ComboGame | null | undefined): (typeof LEG_KIND_ORDER)[number] =>
  LEG_KIND_ORDER.find((kind) => getComboKindCount(game, kind) > 0) ?? 'moneyline';

/** How long a quote can still be signed. Null when that is not known. */
export function getQuoteMsLeft(expiry: string | null | undefined, now = serverNow()): number | null {
  const end = Date.parse(expiry ?? '');
  return Number.isNaN(end) ? null : Math.max(0, end - now);
}

interface ComboCta {
  label: string;
  /** An Ionicons name. */
  icon: string;
}

/** What the button of the review says: first what the app is doing, then where the execution stands. */
export function comboCtaCopy(phase: string | null | undefined, status?: string | null): ComboCta {
  switch (phase) {
    case 'requesting':
      return { label: t('combo.cta.requesting', 'Getting quote'), icon: 'hourglass-outline' };
    case 'signing':
      return { label: t('combo.cta.signing', 'Opening wallet'), icon: 'create-outline' };
    case 'submitting':
      return { label: t('combo.cta.submitting', 'Submitting'), icon: 'cloud-upload-outline' };
  }
  switch (status) {
    case 'created':
    case 'connecting':
    case 'authenticating':
    case 'requesting_quote':
      return { label: t('combo.cta.quoting', 'Quoting'), icon: 'hourglass-outline' };
    case 'quote_ready':
    case 'signature_requested':
      return { label: t('combo.cta.sign', 'Sign quote'), icon: 'create-outline' };
    case 'signature_received':
    case 'accepting_quote':
      return { label: t('combo.cta.submitted', 'Submitted'), icon: 'time-outline' };
    case 'acceptance_unknown':
      return { label: t('combo.cta.checking', 'Checking status'), icon: 'time-outline' };
    case 'matched':
      return { label: t('combo.cta.matched', 'Matched'), icon: 'checkmark-circle-outline' };
    case 'mined':
      return { label: t('combo.cta.mined', 'Mined'), icon: 'checkmark-done-circle-outline' };
    case 'confirmed':
      return { label: t('combo.cta.confirmed', 'Confirmed'), icon: 'checkmark-done-circle-outline' };
    case 'quote_expired':
    case 'signature_expired':
      return { label: t('combo.cta.requote', 'Re-quote'), icon: 'refresh-outline' };
    case 'failed':
    case 'rejected':
    case 'unavailable':
      return { label: t('combo.cta.retry', 'Retry Combo'), icon: 'refresh-outline' };
    case 'canceled':
      return { label: t('combo.cta.canceled', 'Canceled'), icon: 'close-circle-outline' };
    default:
      return { label: t('combo.cta.buy', 'Buy combo'), icon: 'create-outline' };
  }
}
