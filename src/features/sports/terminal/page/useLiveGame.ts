import { useSubscription } from '@/core/realtime/useSubscription';
import type { HubGame } from '../../hubGame';
import { retainSportsPrices } from '../../live/sportsPrices';
import { useSportsMarketPricesWS } from '../../live/useSportsMarketPricesWS';
import { useSportsScoresWS } from '../../live/useSportsScoresWS';

const retain = (list: string) => retainSportsPrices(list.split(','));

/** Keeps a game's score and these tokens' prices live while the page is looked at. Says whether scores arrive. */
export function useLiveGame({ gameId, slug = '' }: HubGame, tokenIds: readonly string[], isInFront: boolean) {
  const { isConnected } = useSportsScoresWS({ gameIds: [gameId, slug], enabled: isInFront });
  useSportsMarketPricesWS({ tokenIds, enabled: isInFront });
  // While the bet slip covers the page the last prices stay: those of the game's record are older.
  useSubscription(tokenIds.join(','), retain);
  return isConnected;
}
