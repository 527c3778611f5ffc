import { useQuery } from '@tanstack/react-query';
import { toUnifiedEventId } from '@/core/markets/priceHistory';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { useGame } from '@/core/sports/data/useGame';
import { getSportsGameIdFromEvent } from '@/frame/routes/positionRoutes';
import type { ShareCardKind, ShareCardModel, ShareCardSports } from '../../cards/shareCard';
import { getShareCardSports } from './shareCardSports';

const EVENT_FRESH_MS = 300_000;
const GAME_FRESH_MS = 60_000;

type AskedCard = Pick<
  ShareCardModel,
  'kind' | 'route' | 'upOrDown' | 'sportsGameId' | 'predictionEventId' | 'sports'
>;

/** The game that a card is about: its own, or found by its id or by its market's event. */
export function useShareCardSports(card: AskedCard | undefined): {
  sports: ShareCardSports | undefined;
  isLoading: boolean;
} {
  const own = card?.sports;
  const { gameId: namedId = '', eventId = '' } = card && !own ? findGameOf(card) : {};
  const event = useQuery({
    queryKey: ['share-card-sports-event', eventId],
    queryFn: () => fetchGameId(eventId),
    enabled: eventId !== '',
    staleTime: EVENT_FRESH_MS,
    // Somebody waits for the card, which can be drawn without a game.
    retry: false,
  });
  const gameId = namedId || (eventId && event.data) || '';
  const game = useGame(gameId, { staleTime: GAME_FRESH_MS, retry: false });
  return {
    sports: own ?? (gameId ? getShareCardSports(game.data) : undefined),
    isLoading: !own && (event.isLoading || game.isLoading),
  };
}

const fetchGameId = async (eventId: string): Promise<string | null> =>
  getSportsGameIdFromEvent(await discoveryClient.getEvent(eventId, { includeCombos: false })) ?? null;

/** Their markets may be about a game without saying so. */
const ASKED_BY_EVENT: ReadonlySet<ShareCardKind> = new Set([
  'prediction-position',
  'prediction-trade',
  'social-trade',
]);

/** What names the game of a card: the game's own id, or the event to ask for it. */
export function findGameOf({ kind, route, upOrDown, sportsGameId, predictionEventId }: AskedCard): {
  gameId?: string;
  eventId?: string;
} {
  if (route?.type === 'hip4' || predictionEventId?.startsWith('hyperliquid:')) return {};
  const gameId = sportsGameId?.trim() || (route?.type === 'sportsGame' && route.gameId.trim());
  if (gameId) return { gameId };
  const eventId = predictionEventId || (route?.type === 'prediction' && route.slug);
  const canAsk = eventId && !upOrDown && ASKED_BY_EVENT.has(kind);
  return canAsk ? { eventId: toUnifiedEventId(eventId) } : {};
}
