import { formatUsd } from '@/core/sdk/formatters';
import { formatNumber } from '@/platform/formats';
import type { Translate } from '@/ui/language';
import type { CreatorReferral } from '../affiliate/affiliateRecords';

/** A tier of the referral programme, which the backend writes in English. One that is new here keeps that name. */
export function getReferralTierLabel(t: Translate, name: string): string {
  switch (name.trim().toLowerCase()) {
    case 'bronze':
      return t('referrals.tier.bronze', 'Bronze');
    case 'silver':
      return t('referrals.tier.silver', 'Silver');
    case 'gold':
      return t('referrals.tier.gold', 'Gold');
    case 'diamond':
      return t('referrals.tier.diamond', 'Diamond');
    case 'apex':
      return t('referrals.tier.apex', 'Apex');
  }
  return name;
}

export const getReferralDisplayName = (
  { userName }: Pick<CreatorReferral, 'userName'>,
  fallback: string,
): string => userName?.trim() || fallback;

/** For the picture of somebody who goes by this name. */
export function getReferralInitials(name: string): string {
  const [first, second] = name.split(/\s+/).filter(Boolean);
  if (first === undefined) return 'NV';
  const letters = second === undefined ? [...first].slice(0, 2) : [[...first][0], [...second][0]];
  return letters.join('').toUpperCase();
}

/** "$12.50", and whole dollars from a thousand on. */
export function formatReferralMoney(dollars: number | undefined): string {
  if (dollars === undefined) return '—';
  const decimals = dollars >= 1000 ? 0 : 2;
  const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  return `$${formatNumber(dollars, digits)}`;
}

/** 0.15 is "15%", 0.045 is "4.5%". */
export const formatShare = (share: number | undefined): string =>
  share === undefined ? '—' : `${Number((share * 100).toFixed(1))}%`;

/** An amount to the cent, where it is known. */
export const formatCommission = (dollars: number | undefined): string =>
  dollars === undefined ? '—' : formatUsd(dollars);
