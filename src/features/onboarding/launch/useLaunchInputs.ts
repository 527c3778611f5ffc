import { useQuery } from '@tanstack/react-query';
import { getMarketsExploreTopics } from '@/core/markets/categories/exploreCategories';
import {
  useFirstPredictionEntry,
  useFirstPredictionOffer,
} from '@/core/sdk/predictions/firstPredictionEntry';
import { marketsExploreQuery } from '@/features/discovery/explore/exploreQuery';
import { shouldPresentPredictionInterests } from '@/features/discovery/interests/personalizationModel';
import { usePredictionPersonalizationSync } from '@/features/discovery/interests/usePredictionPersonalizationSync';
import { useAutomaticCheckIn } from '@/features/rewards/dailyCheckIn/automaticCheckIn';
import { useGamificationPreferencesStore } from '@/features/rewards/dailyCheckIn/silentCheckInStore';
import { getGlobalDestinationForPath } from '@/frame/tabs/destinations';
import { useLastSeenWhatsNew } from './lastSeenWhatsNew';
import type { LaunchStepAvailability } from './launchSession';
import type { ProfileSetupMode } from './profileSetupMode';
import { useWhatsNew } from './whatsNew';

// Each input says "loading" only while a request runs: whatever failed or was never asked must hold back nobody.

const dueIf = (isDue: boolean): LaunchStepAvailability => (isDue ? 'eligible' : 'not-due');

export function describePlace(path: string) {
  const tab = getGlobalDestinationForPath(path);
  return { atAppRoot: tab !== null, atMarkets: tab === 'markets', atPortfolio: tab === 'portfolio' };
}

export const getProfileInput = (mode: ProfileSetupMode | null): LaunchStepAvailability =>
  mode === null ? 'loading' : dueIf(mode !== 'none');

/** The picker of interests, until somebody has answered or skipped it. Without topics there is nothing to pick. */
export function useInterestsInput(): LaunchStepAvailability {
  const { savedProfile, isLoading } = usePredictionPersonalizationSync({ enabled: true });
  const isUnanswered = savedProfile?.onboardingStatus === 'pending';
  const topics = useQuery({ ...marketsExploreQuery, enabled: isUnanswered });
  if (isLoading || (isUnanswered && topics.isLoading)) return 'loading';
  const isDue = shouldPresentPredictionInterests({
    enabled: true,
    taxonomyReady: getMarketsExploreTopics(topics.data?.categories ?? []).length > 0,
    profile: savedProfile,
    // The launch session knows the right place and time.
    isActive: true,
    shownThisSession: false,
  });
  return dueIf(isDue);
}

/** The invitation to a first prediction. */
export function useFirstPredictionInput(userId: string): LaunchStepAvailability {
  const { invite } = useFirstPredictionEntry(userId);
  return useFirstPredictionOffer(userId).isFetching ? 'loading' : dueIf(invite);
}

/** What the day's automatic check-in has brought. */
export function useDailyInput(): LaunchStepAvailability {
  const { isRunning, reward } = useAutomaticCheckIn();
  const { hasHydrated, dailyCheckInSilent } = useGamificationPreferencesStore();
  if (isRunning) return 'loading';
  return dueIf(reward !== null && hasHydrated && !dailyCheckInSilent);
}

/** The announcement that this device has not shown yet. */
export function useWhatsNewInput(enabled: boolean) {
  const { data: announcement, isLoading } = useWhatsNew(enabled);
  const lastSeen = useLastSeenWhatsNew();
  const isNews = Boolean(announcement) && lastSeen.isLoaded && announcement?.id !== lastSeen.id;
  const availability: LaunchStepAvailability = isLoading ? 'loading' : dueIf(isNews);
  return { announcement, availability };
}
