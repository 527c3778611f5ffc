import * as v from 'valibot';
import { isRecord } from '@/core/records';
import { validValues } from '@/core/schemas';
import { createDeviceStore } from '@/core/stores/createStore';
import {
  DEFAULT_PREDICTION_PROFILE,
  MAX_PREDICTION_PREFERENCE_SLUGS,
  type PredictionPersonalizationProfile,
} from './personalizationModel';

type Profiles = Readonly<Record<string, PredictionPersonalizationProfile>>;

interface PersonalizationState {
  /** By scope: one for every account, and one for guests. */
  profiles: Profiles;
  getProfile(scope: string): PredictionPersonalizationProfile | undefined;
  updateProfile(scope: string, changes: Partial<PredictionPersonalizationProfile>): void;
  clearProfile(scope: string): void;
}

const cleanSlugs = (slugs: readonly string[]): string[] =>
  [...new Set(slugs.map((slug) => slug.trim()).filter(Boolean))].slice(0, MAX_PREDICTION_PREFERENCE_SLUGS);

const without = (profiles: Profiles, scope: string): Profiles =>
  Object.fromEntries(Object.entries(profiles).filter(([stored]) => stored !== scope));

/** People's interests as this device knows them. An account's own copy is the backend's. */
export const usePredictionPersonalizationStore = createDeviceStore<PersonalizationState>(
  (set, get) => ({
    profiles: {},
    getProfile: (scope) => get().profiles[scope],
    updateProfile(scope, changes) {
      const { profiles } = get();
      const profile = { ...DEFAULT_PREDICTION_PROFILE, ...profiles[scope], ...changes };
      const cleaned = {
        ...profile,
        categorySlugs: cleanSlugs(profile.categorySlugs),
        subtopicSlugs: cleanSlugs(profile.subtopicSlugs),
        excludedTopicSlugs: cleanSlugs(profile.excludedTopicSlugs),
      };
      set({ profiles: { ...profiles, [scope]: cleaned } });
    },
    clearProfile: (scope) => set(({ profiles }) => ({ profiles: without(profiles, scope) })),
  }),
  {
    name: 'prediction-personalization',
    version: 1,
    pick: ({ profiles }) => ({ profiles }),
    schema: v.object({ profiles: validValues(v.custom<PredictionPersonalizationProfile>(isProfile)) }),
  },
);

function isProfile(value: unknown): boolean {
  return (
    isRecord(value) &&
    typeof value.onboardingStatus === 'string' &&
    [value.categorySlugs, value.subtopicSlugs, value.excludedTopicSlugs].every((slugs) =>
      v.is(v.array(v.string()), slugs),
    )
  );
}
