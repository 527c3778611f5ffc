import {
  useFirstPredictionEntry,
  useFirstPredictionOffer,
} from '@/core/sdk/predictions/firstPredictionEntry';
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

/** The picker of interests, until somebody has answered or skipped it. */
export function useInterestsInput(): LaunchStepAvailability {
  const { savedProfile, isLoading } = usePredictionPersonalizationSync({ enabled: true });
  if (savedProfile) return dueIf(savedProfile.onboardingStatus === 'pending');
  return isLoading ? 'loading' : 'not-due';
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
