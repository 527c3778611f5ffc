import { useQuery } from '@tanstack/react-query';
import { selectPrimaryMarket } from '@/core/markets/outcomes/eventOutcomes';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import type { SocialPost } from '@/core/social/records/postRecords';
import { useGame } from '@/core/sports/data/useGame';
import type { HubGame } from '@/core/sports/hubGame';
import { getSportsGameIdFromEvent } from '@/frame/routes/positionRoutes';

const EVENT_FRESH_MS = 300_000;
const EVENT_KEPT_MS = 600_000;
const GAME_FRESH_MS = 60_000;

/** The game that a post's market is about; null when it is about none. */
export function useSocialFeedSportsGame(post: SocialPost, enabled = true): HubGame | null {
  const eventId = getGameEventId(post);
  const { data: foundId } = useQuery({
    queryKey: ['social-feed-sports-context', 'v2', eventId],
    queryFn: () => fetchGameId(eventId ?? ''),
    enabled: enabled && eventId !== undefined,
    staleTime: EVENT_FRESH_MS,
    gcTime: EVENT_KEPT_MS,
    retry: false,
  });
  const gameId = getOwnGameId(post) ?? foundId ?? '';
  const { data: game } = useGame(gameId, { enabled, staleTime: GAME_FRESH_MS });
  return (gameId && game) || null;
}

type Asked = Pick<SocialPost, 'marketRef' | 'product'>;

const getOwnGameId = ({ marketRef, product }: Asked): string | undefined =>
  marketRef.gameId?.trim() || (product === 'sports' && marketRef.slug?.trim()) || undefined;

/** The event to ask for its game, where a post does not name one but reads as if there were. */
export function getGameEventId(post: Asked): string | undefined {
  const { platform, slug, category, title } = post.marketRef;
  const key = slug?.trim();
  if (!key || getOwnGameId(post)) return undefined;
  const question = title.trim();
  const isAboutGame =
    category?.trim().toLowerCase() === 'sports' ||
    /\svs\.?\s/i.test(question) ||
    /^will .+ win on \d{4}-\d{2}-\d{2}\?$/i.test(question);
  return isAboutGame ? `${platform}:${key}` : undefined;
}

async function fetchGameId(eventId: string): Promise<string | null> {
  const event = await discoveryClient.getEvent(eventId, { includeCombos: false });
  const told = [selectPrimaryMarket(event), event].map((record) => record?.platformIds?.refs?.gameId?.trim());
  return told.find(Boolean) ?? getSportsGameIdFromEvent(event) ?? null;
}
