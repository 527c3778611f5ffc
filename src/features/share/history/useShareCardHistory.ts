import { useQuery } from '@tanstack/react-query';
import { type PricePoint, predictionPriceHistoryQueryKey } from '@/core/markets/priceHistory';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type { ShareCardModel } from '../cards/shareCard';

interface ShareCardHistory {
  history: readonly PricePoint[] | undefined;
  isLoading: boolean;
}

type Card = Pick<ShareCardModel, 'route' | 'event' | 'marketSignal'> | null | undefined;

/** The prices for the chart of a position or a trade. */
export const useShareCardEventHistory = (card: Card, enabled: boolean): ShareCardHistory =>
  useShareCardHistory(card, card?.event?.tokenId, card?.event?.history, enabled);

/** The prices of a market's leading outcome. */
export const useShareCardMarketHistory = (card: Card, enabled: boolean): ShareCardHistory =>
  useShareCardHistory(card, card?.marketSignal?.leadTokenId, card?.marketSignal?.history, enabled);

/** What the card brings along, or else all prices there are. The market's page reads and keeps the same. */
function useShareCardHistory(
  card: Card,
  namedToken: string | undefined,
  own: readonly PricePoint[] | undefined,
  enabled: boolean,
): ShareCardHistory {
  // Hyperliquid's tokens are not known here.
  const token = card?.route?.type === 'hip4' ? undefined : namedToken;
  const isWanted = enabled && Boolean(token) && !own;
  const { data, isLoading } = useQuery({
    queryKey: predictionPriceHistoryQueryKey(token, 'max'),
    queryFn: () => getPredictionsClient().getPriceHistory(token ?? '', 'max'),
    enabled: isWanted,
    staleTime: 60_000,
    // Somebody waits for the card, which can be drawn without a chart.
    retry: false,
  });
  return { history: own ?? (isWanted ? data?.history : undefined), isLoading };
}
