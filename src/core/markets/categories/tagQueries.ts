import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { FilledText, maybe, validItems } from '@/core/schemas';
import { readAnswer } from '@/core/sdk/readAnswer';

const MINUTE_MS = 60_000;

/** Invalidating this reaches the tag lists and the tag discovery together. */
export const PREDICTION_TAGS_QUERY_KEY = ['prediction-markets', 'tags'] as const;
export const PREDICTION_TAGS_DISCOVER_KEY = [...PREDICTION_TAGS_QUERY_KEY, 'discover'] as const;

const PredictionTag = v.object({
  id: maybe(v.union([v.string(), v.number()])),
  slug: FilledText,
  label: FilledText,
});

export function usePolymarketTags({ carouselOnly = false, limit = 100, enabled = true } = {}) {
  return useQuery({
    queryKey: [...PREDICTION_TAGS_QUERY_KEY, { carouselOnly, limit }],
    async queryFn() {
      const asked = { limit, ...(carouselOnly && { isCarousel: true }) };
      return readAnswer(validItems(PredictionTag), await discoveryClient.listTags(asked));
    },
    staleTime: 5 * MINUTE_MS,
    gcTime: 30 * MINUTE_MS,
    enabled,
  });
}

export function useTagDiscovery(enabled = true) {
  return useQuery({
    queryKey: PREDICTION_TAGS_DISCOVER_KEY,
    queryFn: () => discoveryClient.discoverTags(),
    staleTime: 60 * MINUTE_MS,
    gcTime: 120 * MINUTE_MS,
    enabled,
  });
}
