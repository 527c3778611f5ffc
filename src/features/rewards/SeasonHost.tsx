import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { shouldRetryQuery } from '@/core/query/queryClient';
import { getReadState } from '@/core/query/readState';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { checkInByHand } from './dailyCheckIn/checkInByHand';
import { useAutomaticDailyCheckIn } from './dailyCheckIn/useAutomaticDailyCheckIn';
import { useUtcDay } from './dailyCheckIn/utcDay';
import { useGamificationSource } from './GamificationProvider';
import { gamificationKeys, invalidateGamificationQueries } from './gamificationQueries';
import { selectCheckedInToday, selectNeedCheckIn } from './gamificationSelectors';
import { useGamificationStore } from './gamificationStore';
import { fetchSeasonXpCampaigns, fetchSeasonXpEvents, filterCampaignsByPlatform } from './season/campaigns';
import { fetchSeasonXpBalance, fetchSeasonXpSeason, type SeasonXpBalance } from './season/seasonXp';
import type { SeasonXpSdk } from './season/seasonXpRequest';

const EARLY_DAY_MS = 600_000;
const DUE_DAY_MS = 60_000;

/**
 * Loads the season for everything below the nearest `GamificationProvider`, and checks the signed-in person in. It
 * draws nothing.
 */
export function SeasonHost() {
  const { sdk } = useNuvraSDK();
  const { authStatus } = useAuth();
  const hasSeason = useGamificationSource() !== null;
  useEffect(() => useGamificationStore.getState().setSdk(sdk), [sdk]);
  // Until it is known who is there, nothing is asked: it would be asked again for them.
  return hasSeason && sdk && authStatus !== 'checking' ? <Season sdk={sdk} /> : null;
}

function Season({ sdk }: { sdk: SeasonXpSdk }) {
  const source = useGamificationSource();
  const { user } = useAuth();
  const userId = user ? String(user.id) : '';
  const season = useQuery({
    queryKey: gamificationKeys.season(userId),
    queryFn: () => fetchSeasonXpSeason(sdk),
    retry: shouldRetry,
  });
  const campaigns = useQuery({
    queryKey: gamificationKeys.campaigns(userId),
    queryFn: () => fetchSeasonXpCampaigns(sdk),
    select: filterCampaignsByPlatform,
    retry: shouldRetry,
  });
  const events = useQuery({
    queryKey: gamificationKeys.events(userId),
    queryFn: () => fetchSeasonXpEvents(sdk),
    enabled: userId !== '',
    retry: shouldRetry,
  });
  useFreshReads([gamificationKeys.all], true);
  const day = useUtcDay();
  const balance = useBalance(sdk, userId, day);
  const isLoaded = balance.data !== undefined;

  const automatic = useAutomaticDailyCheckIn({
    userId,
    day,
    isLoading: balance.isLoading,
    isNeeded: selectNeedCheckIn(isLoaded, balance.data),
    loadedAt: balance.dataUpdatedAt,
  });
  const value = {
    season: season.data ?? null,
    seasonXpBalance: balance.data ?? null,
    campaigns: campaigns.data ?? [],
    seasonXpEvents: events.data?.items ?? [],
    // The first answers only: a guest never gets a balance, and a sheet that waits for one would wait for ever.
    isLoading: [season, campaigns, events, balance].some((query) => query.isLoading),
    isCampaignsLoading: campaigns.isLoading,
    isEventsLoading: events.isLoading,
    failed: {
      balance: getReadState([balance]) === 'failed',
      campaigns: getReadState([campaigns]) === 'failed',
      events: getReadState([events]) === 'failed',
    },
    isLoaded,
    refreshRewardsData: () => void invalidateGamificationQueries(),
    checkIn: () => checkInByHand(sdk, userId),
    ...automatic,
  };
  useEffect(() => source?.setState(value, true));
  return null;
}

/** Yesterday's claim would hide that today's is due, so a balance of another day is fetched anew. */
function useBalance(sdk: SeasonXpSdk, userId: string, day: string) {
  const balance = useQuery({
    queryKey: gamificationKeys.seasonXp(userId),
    queryFn: () => fetchSeasonXpBalance(sdk),
    enabled: userId !== '',
    retry: shouldRetry,
    refetchInterval: ({ state: { data, dataUpdateCount, errorUpdateCount } }) => {
      if (isEarly(data, day)) return EARLY_DAY_MS;
      // This balance or the automatic check-in has failed, or it would not last. A newer balance is another try, ever
      // less often: between seasons check-ins are refused all day.
      return !selectCheckedInToday(data) && DUE_DAY_MS * Math.min(dataUpdateCount + errorUpdateCount, 10);
    },
  });
  const { data, refetch } = balance;
  const isActive = useIsAppActive();
  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once for every return and every day
  useEffect(() => {
    if (isActive && data && data.dailyCheckIn?.lastClaimedDayKey !== day) void refetch();
  }, [isActive, day]);
  return balance;
}

/** This phone's clock runs ahead: the server still counts yesterday, and says nothing when its own day begins. */
const isEarly = (balance: SeasonXpBalance | undefined, day: string): boolean =>
  selectCheckedInToday(balance) && balance?.dailyCheckIn.lastClaimedDayKey !== day;

const shouldRetry = (failures: number, error: Error): boolean =>
  failures < 2 && shouldRetryQuery(failures, error) && !error.message.includes('Authentication failed');
