import { useQuery } from '@tanstack/react-query';
import { fetchUpOrDownPriceHistory, type UpOrDownPriceHistory } from '@/core/rounds/useUpOrDownPriceHistory';
import type { ShareCardModel, ShareCardRound } from '../../cards/shareCard';

const MAX_POINTS = 160;

/** The round that a card is about: its own, or read by its slug. */
export function useShareCardUpOrDownRound(
  card: Pick<ShareCardModel, 'upOrDown'> | undefined,
  enabled = true,
): { round: ShareCardRound | undefined; isLoading: boolean } {
  const { slug, round } = card?.upOrDown ?? {};
  const { data, isLoading } = useQuery({
    queryKey: ['up-or-down', 'share-round', { slug }, MAX_POINTS],
    queryFn: async () => toShareCardUpOrDownRound(await fetchUpOrDownPriceHistory(slug ?? '', MAX_POINTS)),
    enabled: enabled && Boolean(slug) && !round,
    staleTime: 15_000,
    // Somebody waits for the card, which can be drawn without it.
    retry: false,
  });
  return { round: round ?? (enabled && slug ? data : undefined), isLoading };
}

const OUTCOMES: ReadonlyMap<string | undefined, 'Up' | 'Down'> = new Map([
  ['UP', 'Up'],
  ['DOWN', 'Down'],
]);

export function toShareCardUpOrDownRound(history: UpOrDownPriceHistory): ShareCardRound {
  const { startTimeMs, endTimeMs, resolution, points } = history;
  const outcome = OUTCOMES.get(resolution?.outcome);
  return {
    startTimeMs,
    endTimeMs,
    targetPrice: resolution?.targetPrice ?? history.targetPrice,
    points: points.map(({ timestampMs, price }) => ({ t: timestampMs, p: price })),
    outcome,
    finalPrice: outcome && resolution?.finalPrice,
    sourceLabel: getSourceLabel(resolution?.resolverFeed ?? history.resolverFeed),
  };
}

function getSourceLabel(feed = ''): string {
  if (feed.startsWith('CHAINLINK')) return 'Chainlink';
  return feed.startsWith('BINANCE') ? 'Binance' : 'the resolver';
}
