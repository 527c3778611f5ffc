import { predictionsPaths } from '@/core/backendPaths';
import type { PredictionsTransport } from '../transport/PredictionsTransport';
import type { UnifiedEvent } from '../unifiedRecords';

export interface PredictionPreferences {
  revision: number;
  onboardingStatus: string;
  categorySlugs: string[];
  subtopicSlugs: string[];
  excludedTopicSlugs: string[];
}

export interface PredictionPreferenceUpdate extends Omit<PredictionPreferences, 'revision'> {
  /** The revision last read; 0 when there was none. */
  expectedRevision: number;
  taxonomyVersion: string | number;
}

export interface PredictionForYouRequest {
  limit: number;
  includeCombos?: boolean;
  /** Both from the page before. */
  cursor?: string;
  feedSessionId?: string;
  explicitPreferences?: Pick<PredictionPreferences, 'categorySlugs' | 'subtopicSlugs' | 'excludedTopicSlugs'>;
}

export interface PredictionForYouResponse {
  items: { event: UnifiedEvent; trackingToken: string; rank: number; reasonCodes: string[] }[];
  nextCursor: string | null;
  hasMore: boolean;
  stale: boolean;
  /** "personalized" when the ranking is the person's own. */
  state: string;
  feedSessionId: string;
  rankingVersion: string;
  profileRevision: number;
}

/** The person's interests, and the feed that is ranked for them. */
export const feedOperations = (api: PredictionsTransport) => ({
  getPredictionPreferences(): Promise<PredictionPreferences> {
    return api.request('GET', predictionsPaths.preferences);
  },

  /** A stale revision is refused with a code that ends in "REVISION_CONFLICT". */
  updatePredictionPreferences(record: PredictionPreferenceUpdate): Promise<PredictionPreferences> {
    return api.request('PUT', predictionsPaths.preferences, { body: record });
  },

  getPredictionForYou(record: PredictionForYouRequest): Promise<PredictionForYouResponse> {
    return api.request('POST', predictionsPaths.forYou, { body: record });
  },

  /** Takes a batch of what people did with the events of the feed; fulfils when it was accepted. */
  reportPredictionEngagement(batch: { events: readonly object[]; [member: string]: unknown }): Promise<void> {
    return api.request('POST', predictionsPaths.engagement, { body: batch });
  },
});
