import type { HubGame } from '@/core/sports/hubGame';
import { usePagePrices } from '@/core/sports/live/usePagePrices';
import { useSportsScoresWS } from '@/core/sports/live/useSportsScoresWS';

/** Keeps a game's score and these tokens' prices live while the page is looked at. Says whether scores arrive. */
export function useLiveGame({ gameId, slug = '' }: HubGame, tokenIds: readonly string[], isInFront: boolean) {
  const { isConnected } = useSportsScoresWS({ gameIds: [gameId, slug], enabled: isInFront });
  usePagePrices(tokenIds, isInFront);
  return isConnected;
}
