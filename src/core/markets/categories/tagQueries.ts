import { useQuery } from '@tanstack/react-query';
import { discoveryClient } from '@/core/predictions/predictionsClient';

const MINUTE_MS = 60_000;

/** Invalidating this reaches the tag lists and the tag discovery together. */
export const PREDICTION_TAGS_QUERY_KEY = ['prediction-markets', 'tags'] as const;
export const PREDICTION_TAGS_DISCOVER_KEY = [...PREDICTION_TAGS_QUERY_KEY, 'discover'] as const;

/** One tag of the tag list; the backend may add fields. */
interface PredictionTag {
  id?: string | number;
  slug: string;
  label: string;
}

export function usePolymarketTags({ carouselOnly = false, limit = 100, enabled = true } = {}) {
  return useQuery({
    queryKey: [...PREDICTION_TAGS_QUERY_KEY, { carouselOnly, limit }],
    queryFn: () =>
      discoveryClient.listTags<PredictionTag[]>({ limit, ...(carouselOnly && { isCarousel: true }) }),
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
