import * as v from 'valibot';
import { predictionsPaths } from '@/core/backendPaths';
import { readRecord } from '@/core/records';
import {
  AnyText,
  anyItems,
  FigureOrZero,
  FilledText,
  Flag,
  IdText,
  KnownFigure,
  orNull,
  validItems,
} from '@/core/schemas';
import { orNoneYet, readAnswer } from '@/core/sdk/readAnswer';
import type { PredictionsTransport } from '../transport/PredictionsTransport';
import { FreshEventRecord } from '../unifiedRecords';

/** Null where nothing was chosen. A list that can't be read is not an empty one: a save would make it so. */
const Slugs = v.nullish(validItems(FilledText), []);

const PredictionPreferences = v.object({
  /** 0 when unknown: a save finds out. */
  revision: FigureOrZero,
  onboardingStatus: AnyText,
  categorySlugs: Slugs,
  subtopicSlugs: Slugs,
  excludedTopicSlugs: Slugs,
});
export type PredictionPreferences = v.InferOutput<typeof PredictionPreferences>;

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

const PredictionForYouResponse = v.object({
  items: validItems(
    v.object({
      event: FreshEventRecord,
      trackingToken: AnyText,
      /** From 1 on; what is ranked nowhere is not reported. */
      rank: FigureOrZero,
      reasonCodes: anyItems(v.string()),
    }),
  ),
  nextCursor: orNull(IdText),
  hasMore: Flag,
  stale: Flag,
  /** "personalized" when the ranking is the person's own. */
  state: AnyText,
  feedSessionId: AnyText,
  rankingVersion: AnyText,
  profileRevision: orNull(KnownFigure),
});
export type PredictionForYouResponse = v.InferOutput<typeof PredictionForYouResponse>;

/** The person's interests, and the feed that is ranked for them. */
export const feedOperations = (api: PredictionsTransport) => ({
  async getPredictionPreferences(): Promise<PredictionPreferences> {
    const answer = await orNoneYet(api.request('GET', predictionsPaths.preferences));
    return readAnswer(PredictionPreferences, answer ?? { onboardingStatus: 'pending' });
  },

  /** A stale revision is refused with a code that ends in "REVISION_CONFLICT". */
  async updatePredictionPreferences(record: PredictionPreferenceUpdate): Promise<PredictionPreferences> {
    const answer = await api.request('PUT', predictionsPaths.preferences, { body: record });
    // What the answer leaves out is as it was sent.
    return readAnswer(PredictionPreferences, { ...record, ...readRecord(answer) });
  },

  async getPredictionForYou(record: PredictionForYouRequest): Promise<PredictionForYouResponse> {
    const answer = await api.request('POST', predictionsPaths.forYou, { body: record });
    return readAnswer(PredictionForYouResponse, answer);
  },

  /** Takes a batch of what people did with the events of the feed; fulfils when it was accepted. */
  reportPredictionEngagement(batch: {
    events: readonly object[];
    [member: string]: unknown;
  }): Promise<unknown> {
    return api.request('POST', predictionsPaths.engagement, { body: batch });
  },
});
