import { segment } from '@/core/backendPaths';
import { toUnifiedEventId } from '@/core/markets/priceHistory';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { queryClient } from '@/core/query/queryClient';
import { DOUBLE_TAP_MS } from '@/frame/navigationGuard';
import { waitAtMost } from '@/platform/timeLimit';
import { getPredictionDetailRoute, getPredictionSportsGameRoute } from './predictionRoutes';

/** The fields of a held position that say which screen it opens. */
export interface RoutedPosition {
  platform?: string | null;
  hip4OutcomeId?: number | null;
  hip4OutcomeSide?: string | null;
  eventSlug?: string | null;
  slug?: string | null;
  conditionId?: string | null;
  eventId?: string | null;
  marketId?: string | null;
  sportsGameId?: string | null;
  isSportsMarket?: boolean | null;
}

const EVENT_STALE_MS = 300_000;
/** A press waits no longer. What somebody opens meanwhile locks the way as long, so that nothing covers it. */
const LONGEST_LOOK_MS = DOUBLE_TAP_MS;

export function getPredictionPositionIdentifier(position: RoutedPosition): string | undefined {
  const { eventSlug, slug, conditionId, eventId, marketId } = position;
  return eventSlug || slug || conditionId || eventId || marketId || undefined;
}

export function getHip4PositionRoute(position: RoutedPosition): string | undefined {
  const { platform, hip4OutcomeId: outcomeId, hip4OutcomeSide: side } = position;
  if (platform !== 'hyperliquid') return undefined;
  const hasOutcome = outcomeId !== undefined;
  if (hasOutcome && (outcomeId === null || !Number.isSafeInteger(outcomeId) || outcomeId < 0))
    return undefined;

  const named = [position.eventSlug, position.slug, position.eventId, position.marketId]
    .map((id) => id?.trim())
    .find(Boolean);
  const pathId = named ?? (hasOutcome ? `outcome-${outcomeId}` : undefined);
  if (!pathId) return undefined;
  const query = [hasOutcome && `outcomeId=${outcomeId}`, (side === 'YES' || side === 'NO') && `side=${side}`]
    .filter(Boolean)
    .join('&');
  return `/hip4/${segment(pathId)}${query && `?${query}`}`;
}

export function getSportsGameIdFromEvent(event: UnifiedEvent): string | undefined {
  const isSportsVariant = event.variant === 'sports';
  const labels = [event.category, ...(event.tags ?? [])];
  if (!isSportsVariant && !labels.some((label) => label?.trim().toLowerCase() === 'sports')) return undefined;
  const own = event.variantData?.gameId;
  return (
    (typeof own === 'string' || typeof own === 'number' ? String(own).trim() : '') ||
    event.platformIds?.refs?.gameId?.trim() ||
    // A question about a whole season is tagged "sports" too, but its slug names no game.
    (isSportsVariant && event.slug?.trim()) ||
    undefined
  );
}

export function loadPredictionPositionEvent(eventKey: string): Promise<UnifiedEvent> {
  return queryClient.fetchQuery({
    queryKey: ['prediction-position-navigation-event', eventKey, { includeCombos: true }],
    queryFn: () => discoveryClient.getEvent(eventKey, { includeCombos: true }),
    staleTime: EVENT_STALE_MS,
    // A press waits for this read, and can do without it.
    retry: false,
  });
}

/** The screen that a position opens; none when nothing names its market. Never rejects. */
export async function resolvePredictionPositionRoute(
  position: RoutedPosition,
  loadEvent: (eventKey: string) => Promise<UnifiedEvent> = loadPredictionPositionEvent,
): Promise<string | undefined> {
  const { platform, sportsGameId, isSportsMarket, eventId } = position;
  if (platform === 'hyperliquid') return getHip4PositionRoute(position);
  if (sportsGameId) return getPredictionSportsGameRoute(sportsGameId);
  if (isSportsMarket && eventId) return getPredictionSportsGameRoute(eventId);
  const identifier = getPredictionPositionIdentifier(position);
  if (!identifier) return undefined;
  if (!platform || platform === 'polymarket') {
    try {
      const event = await waitAtMost(LONGEST_LOOK_MS, loadEvent(toUnifiedEventId(identifier)));
      const gameId = event && getSportsGameIdFromEvent(event);
      if (gameId) return getPredictionSportsGameRoute(gameId);
    } catch {
      // The market page shows a game too, and offers its own retry.
    }
  }
  return getPredictionDetailRoute(identifier);
}
