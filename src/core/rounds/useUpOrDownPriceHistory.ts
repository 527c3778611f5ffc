import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { upOrDownClient } from '@/core/predictions/predictionsClient';
import { useFreshReads } from '@/core/query/useFreshReads';
import { KnownFigure, maybe, validItems } from '@/core/schemas';
import { UpOrDownResolution } from './round';

const PriceHistory = v.object({
  startTimeMs: KnownFigure,
  endTimeMs: KnownFigure,
  /** The price to beat; missing before the round begins. */
  targetPrice: maybe(KnownFigure),
  /** The coin's price in dollars, oldest first. */
  points: validItems(v.object({ timestampMs: KnownFigure, price: KnownFigure })),
  resolution: maybe(UpOrDownResolution),
  resolverFeed: maybe(v.string()),
});
export type UpOrDownPriceHistory = v.InferOutput<typeof PriceHistory>;

export const fetchUpOrDownPriceHistory = async (
  slug: string,
  maxPoints: number,
): Promise<UpOrDownPriceHistory> =>
  v.parse(PriceHistory, await upOrDownClient.getMarketPriceHistory(slug, { maxPoints }));

/** The price that a round is about, from the round's start. */
export function useUpOrDownPriceHistory({
  slug,
  enabled = true,
  maxPoints = 400,
}: {
  slug: string;
  enabled?: boolean;
  maxPoints?: number;
}) {
  const queryKey = ['up-or-down', 'underlying-history', slug, maxPoints] as const;
  // The live price goes on from now: what was missed would stay a gap in the line.
  useFreshReads([queryKey], enabled);
  return useQuery({
    queryKey,
    queryFn: () => fetchUpOrDownPriceHistory(slug, maxPoints),
    enabled: enabled && slug !== '',
    staleTime: 15_000,
    gcTime: 300_000,
  });
}
