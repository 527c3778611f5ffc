import { createEmptyPredictionSmartSearchResponse } from './searchClient';
import type { PredictionSmartSearchResponse, PredictionSmartSearchResult } from './searchRecords';

export const aResult = (fields: Partial<PredictionSmartSearchResult> = {}): PredictionSmartSearchResult => ({
  id: 'r1',
  type: 'market',
  title: 'Will it rain?',
  score: 1,
  action: { type: 'open_prediction', slug: 'rain' },
  ...fields,
});

export const anAnswer = (
  fields: Partial<PredictionSmartSearchResponse> = {},
): PredictionSmartSearchResponse => ({
  ...createEmptyPredictionSmartSearchResponse({ query: 'rain' }),
  data: [aResult()],
  ...fields,
});
