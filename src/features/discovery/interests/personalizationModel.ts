import type { PredictionPreferences, PredictionPreferenceUpdate } from '@/core/predictions/trading/feed';

/** What somebody wants to see more and less of. */
export interface PredictionPersonalizationProfile {
  /** "pending" until the person has answered the question for their interests. */
  onboardingStatus: string;
  categorySlugs: string[];
  subtopicSlugs: string[];
  excludedTopicSlugs: string[];
}

export const DEFAULT_PREDICTION_PROFILE: PredictionPersonalizationProfile = {
  onboardingStatus: 'pending',
  categorySlugs: [],
  subtopicSlugs: [],
  excludedTopicSlugs: [],
};

/** The most interests of each kind. */
export const MAX_PREDICTION_PREFERENCE_SLUGS = 24;

/** Names whose profile is meant. */
export function getPredictionPersonalizationScope(userId: string | null | undefined): string {
  const id = userId?.trim();
  return id ? `user:${id}` : 'guest';
}

export function isPredictionForYouAvailable({
  isAuthenticated,
  userId,
}: {
  isAuthenticated: boolean;
  userId: string | null | undefined;
}): boolean {
  return isAuthenticated && Boolean(userId);
}

interface InterestsOffer {
  enabled: boolean;
  isActive: boolean;
  taxonomyReady: boolean;
  /** Nothing when reading it has failed: nobody is asked twice for what they may have answered. */
  profile: Pick<PredictionPersonalizationProfile, 'onboardingStatus'> | undefined;
  shownThisSession: boolean;
}

/** Whether now is the moment to ask for somebody's interests. */
export function shouldPresentPredictionInterests({
  enabled,
  isActive,
  taxonomyReady,
  profile,
  shownThisSession,
}: InterestsOffer): boolean {
  return enabled && isActive && taxonomyReady && !shownThisSession && profile?.onboardingStatus === 'pending';
}

export function buildPredictionPreferenceUpdate({
  revision,
  taxonomyVersion,
  profile,
}: {
  revision: PredictionPreferences['revision'];
  taxonomyVersion: PredictionPreferenceUpdate['taxonomyVersion'];
  profile: PredictionPersonalizationProfile;
}): PredictionPreferenceUpdate {
  const { onboardingStatus, categorySlugs, subtopicSlugs, excludedTopicSlugs } = profile;
  return {
    expectedRevision: revision,
    onboardingStatus,
    categorySlugs,
    subtopicSlugs,
    excludedTopicSlugs,
    taxonomyVersion,
  };
}

export class PredictionPersonalizationScopeChangedError extends Error {
  override name = 'PredictionPersonalizationScopeChangedError';
  readonly code = 'PREDICTION_PERSONALIZATION_SCOPE_CHANGED';
  constructor() {
    super('The active prediction personalization account changed.');
  }
}

/** Saves only for the account that the interests were chosen for. */
export function createScopeBoundPredictionProfileSaver<Result>({
  presentedScope,
  getCurrentScope,
  save,
}: {
  presentedScope: string;
  getCurrentScope: () => string;
  save: (profile: PredictionPersonalizationProfile) => Promise<Result>;
}) {
  return async (profile: PredictionPersonalizationProfile): Promise<Result> => {
    if (getCurrentScope() !== presentedScope) throw new PredictionPersonalizationScopeChangedError();
    return await save(profile);
  };
}
