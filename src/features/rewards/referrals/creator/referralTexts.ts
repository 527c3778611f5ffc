import { formatUsd, formatWholeUsd, MISSING } from '@/core/figures';
import { isFiniteNumber } from '@/core/records';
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
  return dollars !== undefined && dollars >= 1000 ? formatWholeUsd(dollars) : formatUsd(dollars);
}

/** 0.15 is "15%", 0.045 is "4.5%". */
export const formatRate = (share: number | undefined): string =>
  !isFiniteNumber(share) ? MISSING : `${Number((share * 100).toFixed(1))}%`;

/** An amount to the cent, where it is known. */
export const formatCommission = formatUsd;
