import { queryOptions } from '@tanstack/react-query';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { PredictionPreferences } from '@/core/predictions/trading/feed';
import { retryOnce } from '@/core/query/queryClient';
import { noteOwner } from '@/core/session/owner';
import type { PredictionPersonalizationProfile } from './personalizationModel';

const MINUTE_MS = 60_000;

/** An account's interests as the backend keeps them. */
export const preferencesQuery = (scope: string) =>
  queryOptions({
    queryKey: ['prediction', 'forYou', 'preferences', scope],
    queryFn: () => noteOwner().settle(getPredictionsClient().getPredictionPreferences()),
    staleTime: 5 * MINUTE_MS,
    gcTime: 30 * MINUTE_MS,
    retry: retryOnce,
  });

export const toProfile = ({
  onboardingStatus,
  categorySlugs,
  subtopicSlugs,
  excludedTopicSlugs,
}: PredictionPreferences): PredictionPersonalizationProfile => ({
  onboardingStatus,
  categorySlugs,
  subtopicSlugs,
  excludedTopicSlugs,
});
