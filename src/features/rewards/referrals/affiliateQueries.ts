/*
 * Reads the referral programme through cached queries that run only with a signed-in person and an
 * available service. Two private helpers carry most of the hooks: one for single answers, one for
 * lists by page; both parse the raw answer with a schema before it is cached. Attribution has its
 * own query, since it is kept per account and checks the backend's `success` as well.
 * `useAffiliate` joins profile, summary and claim into one object for a screen.
 */
import { useInfiniteQuery, useQuery, useQueryClient } from '@tanstack/react-query';
import * as v from 'valibot';
import { useAuth } from '@/core/auth/AuthProvider';
import { retryOnce } from '@/core/query/queryClient';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import type { AffiliateService } from '@/core/sdk/rewards/AffiliateService';
import { MOST_PAYOUTS, useAffiliateClaim } from './affiliate/affiliateClaim';
import { ensureAffiliateService, AFFILIATE_QUERY_KEYS as keys } from './affiliate/affiliateKeys';
import {
  AffiliateAttribution,
  AffiliateCampaigns,
  AffiliateCommissions,
  AffiliateLeaderboard,
  AffiliatePayouts,
  AffiliateProfile,
  AffiliateProgram,
  AffiliateReferralStats,
  AffiliateReferrals,
  AffiliateSummary,
} from './affiliate/affiliateRecords';

/**
 * What a paged schema must yield, so that the next page can be worked out. The schemas here fall
 * back to page 1 without more when this part is unreadable, which ends the list.
 */
interface Paged {
  pagination: { page: number; hasMore: boolean };
}
type Question<Answer> = (affiliate: AffiliateService) => Promise<Answer>;

/** The programme knows nobody who is not signed in. */
function useAffiliateSource() {
  const { sdk } = useNuvraSDK();
  const { isAuthenticated } = useAuth();
  return {
    enabled: Boolean(sdk?.affiliate) && isAuthenticated,
    /** Looks the service up when the question is asked. */
    ask: async <Answer>(question: Question<Answer>) => question(ensureAffiliateService(sdk)),
  };
}

/** One answer of the programme, read by `schema`. */
function useAffiliateAnswer<const Schema extends v.GenericSchema>(
  queryKey: readonly ['affiliate', ...unknown[]],
  schema: Schema,
  question: Question<unknown>,
  staleTime: number,
  refetchOnWindowFocus = false,
) {
  // A caller's key must name whatever changes its question, since answers are cached by key alone.
  const { enabled, ask } = useAffiliateSource();
  return useQuery({
    queryKey,
    // An answer that does not fit the schema throws here and becomes the query's error, so `data`
    // holds only parsed values.
    queryFn: async () => v.parse(schema, await ask(question)),
    enabled,
    staleTime,
    refetchOnWindowFocus,
  });
}

/** A list of the programme, page by page. */
function useAffiliatePages<const Schema extends v.GenericSchema<unknown, Paged>>(
  queryKey: readonly ['affiliate', ...unknown[]],
  schema: Schema,
  question: (affiliate: AffiliateService, page: number) => Promise<unknown>,
  staleTime: number,
) {
  // An answer of page 3 with `hasMore` makes the next `pageParam` 4; without `hasMore` the result
  // is undefined and the list has ended.
  const { enabled, ask } = useAffiliateSource();
  return useInfiniteQuery({
    queryKey,
    queryFn: async ({ pageParam }) =>
      v.parse(schema, await ask((affiliate) => question(affiliate, pageParam))),
    initialPageParam: 1,
    // The server's count of pages, not ours.
    getNextPageParam: ({ pagination: { hasMore, page } }) => (hasMore ? page + 1 : undefined),
    enabled,
    staleTime,
  });
}

export const useAffiliateProfile = () =>
  useAffiliateAnswer(keys.profile(), AffiliateProfile, (affiliate) => affiliate.getProfile(), 60_000);

/**
 * The only one of these that also refetches when the window regains focus, provided the answer is
 * older than 30 seconds.
 */
export const useAffiliateSummary = () =>
  useAffiliateAnswer(keys.summary(), AffiliateSummary, (affiliate) => affiliate.getSummary(), 30_000, true);

export const useAffiliateProgram = () =>
  useAffiliateAnswer(keys.program(), AffiliateProgram, (affiliate) => affiliate.getProgram(), 60_000);

/**
 * The first page is asked for without a page number; the second sends `{ page: 2 }`.
 */
export const useAffiliateReferrals = () =>
  useAffiliatePages(
    keys.referrals(),
    AffiliateReferrals,
    (affiliate, page) => affiliate.getReferrals(page > 1 ? { page } : {}),
    60_000,
  );

export const useAffiliateReferralStats = () =>
  useAffiliateAnswer(
    keys.referralStats(),
    AffiliateReferralStats,
    (affiliate) => affiliate.getReferralStats(),
    60_000,
  );

/**
 * Each status has its own cache entry. All of them begin with 'affiliate', so the invalidation
 * after a claim reaches them.
 */
export const useAffiliatePayouts = (status?: string) =>
  useAffiliateAnswer(
    keys.payouts(status),
    AffiliatePayouts,
    (affiliate) => affiliate.getPayouts({ status, limit: MOST_PAYOUTS }),
    30_000,
  );

/**
 * The parameters stand in the key as well as in the request, so each period and range is cached
 * apart.
 */
export const useAffiliateLeaderboard = (params?: { period?: string; limit?: number; offset?: number }) =>
  useAffiliateAnswer(
    keys.leaderboard(params),
    AffiliateLeaderboard,
    (affiliate) => affiliate.getLeaderboard(params),
    60_000,
  );

export const useAffiliateCampaigns = () =>
  useAffiliateAnswer(keys.campaigns(), AffiliateCampaigns, (affiliate) => affiliate.getCampaigns(), 300_000);

interface CommissionFilters {
  level?: number | string;
  source?: string;
  status?: string;
  limit?: number;
}

/**
 * The key holds the filters as given, before the limit of 20 is filled in. No filters and `{
 * limit: 20 }` therefore send the same request but are cached apart.
 */
export function useAffiliateCommissions(filters?: CommissionFilters) {
  const { limit = 20, level, source, status } = filters ?? {};
  return useAffiliatePages(
    keys.commissions(filters && { ...filters }),
    AffiliateCommissions,
    (affiliate, page) => affiliate.getCommissions({ level, source, status, page, limit }),
    30_000,
  );
}

/** Whether the signed-in person was brought by somebody. */
export function useAffiliateAttribution({ enabled = true, staleTime = 300_000 } = {}) {
  // The account id in the key keeps one person's answer from being shown to the next.
  const { user } = useAuth();
  const source = useAffiliateSource();
  const accountId = user && String(user.id);
  // Without a user the key lacks its id, but the query is then disabled and asks nothing.
  return useQuery({
    queryKey: keys.attribution(accountId),
    queryFn: async () => {
      const status: unknown = await source.ask((affiliate) => affiliate.checkAttribution());
      const read = v.safeParse(AffiliateAttribution, status);
      // `success` is not named in the schema; it survives because the object is loose. An
      // unreadable answer and one without success both throw, so neither can pass for "not
      // referred".
      if (!read.success || !read.output.success) throw new Error('Referral status unavailable');
      return read.output;
    },
    enabled: enabled && source.enabled && Boolean(accountId),
    staleTime,
    retry: retryOnce,
  });
}

/** The person's code, tier and commission, and how to claim it. */
export function useAffiliate() {
  // Both queries share their cache entries with the single hooks, so a screen may use either.
  const queryClient = useQueryClient();
  const profileQuery = useAffiliateProfile();
  const summaryQuery = useAffiliateSummary();
  const claimMutation = useAffiliateClaim();
  const { data: profile } = profileQuery;
  const { data: summary } = summaryQuery;
  // The amounts read 0 until a summary arrives, while `minPayout` stays undefined. `canClaim`
  // needs both: 25 available against a minimum of 20 gives true, but 25 without a known minimum
  // gives false.
  const { available = 0, pending = 0, lifetime = 0, minPayout, nextBatchDate } = summary ?? {};
  // A vanity code goes before the assigned one, and an empty text counts as missing. A tier
  // without a name reads 'Bronze', also while the profile loads, so `tierName` alone does not
  // prove a tier.
  return {
    profile,
    profileQuery,
    summary,
    summaryQuery,
    referralCode: profile?.profile.vanityCode || profile?.profile.referralCode || '',
    tierName: profile?.tier?.name || 'Bronze',
    availableTotal: available,
    pendingTotal: pending,
    lifetimeTotal: lifetime,
    canClaim: minPayout !== undefined && available >= minPayout,
    nextBatchDate: nextBatchDate ? new Date(nextBatchDate) : null,
    isLoading: profileQuery.isLoading || summaryQuery.isLoading,
    isRefetching: profileQuery.isRefetching || summaryQuery.isRefetching,
    isError: profileQuery.isError || summaryQuery.isError,
    error: profileQuery.error ?? summaryQuery.error,
    claimMutation,
    // Rejects when the claim fails, so the caller has to handle that.
    claim: () => claimMutation.mutateAsync(),
    isClaiming: claimMutation.isPending,
    // Starts both requests and returns nothing to wait for, unlike `invalidateAll`, which returns
    // a promise and covers the whole programme.
    refetch() {
      void profileQuery.refetch();
      void summaryQuery.refetch();
    },
    invalidateAll: () => queryClient.invalidateQueries({ queryKey: keys.all }),
  };
}
