import type { AffiliateService } from '@/core/sdk/rewards/AffiliateService';

type Filter = Readonly<Record<string, unknown>>;

/** Whatever is kept of the referral programme. A key also stands for all that begin with it. */
export const AFFILIATE_QUERY_KEYS = {
  all: ['affiliate'],
  profile: () => ['affiliate', 'profile'],
  summary: () => ['affiliate', 'summary'],
  program: () => ['affiliate', 'program'],
  commissions: (filters?: Filter) => ['affiliate', 'commissions', filters],
  referrals: () => ['affiliate', 'referrals'],
  referralStats: () => ['affiliate', 'referral-stats'],
  payouts: (status?: string) => ['affiliate', 'payouts', status],
  leaderboard: (params?: Filter) => ['affiliate', 'leaderboard', params],
  campaigns: () => ['affiliate', 'campaigns'],
  /** Without an id: that of every account. */
  attribution: (accountId?: string | null) =>
    accountId ? ['affiliate', 'attribution', accountId] : ['affiliate', 'attribution'],
} as const satisfies Record<
  string,
  readonly ['affiliate'] | ((...args: never[]) => readonly ['affiliate', ...unknown[]])
>;

/** The backend's referral programme, for work that can't do without it. */
export function ensureAffiliateService(
  sdk: { affiliate?: AffiliateService } | null | undefined,
): AffiliateService {
  if (!sdk?.affiliate) throw new Error('Affiliate service is unavailable.');
  return sdk.affiliate;
}
