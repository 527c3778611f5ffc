import { type Href, router } from 'expo-router';
import { isUpOrDownEvent } from '@/core/markets/eventFacts';
import { selectPrimaryMarket } from '@/core/markets/outcomes/eventOutcomes';
import { getEventPlatform, getUnifiedNavigationPath } from '@/core/markets/platformRules';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { queryClient } from '@/core/query/queryClient';
import { noteOwner } from '@/core/session/owner';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import {
  getPredictionPositionIdentifier,
  type RoutedPosition,
  resolvePredictionPositionRoute,
} from './positionRoutes';
import {
  getPredictionDetailRoute,
  getPredictionSportsGameRoute,
  getPredictionUpOrDownRoute,
} from './predictionRoutes';

/** Games and HIP-4 events have screens with records of their own. */
const readsEvent = (route: string) => !/^\/(sports|hip4)\//.test(route);

/** The game that an event's questions are about. */
export const getEventGameId = (event: UnifiedEvent): string | undefined =>
  event.platformIds.refs?.gameId || selectPrimaryMarket(event)?.platformIds?.refs?.gameId || undefined;

/** The screen that a press on an event's card leads to. */
export function getEventPressRoute(event: UnifiedEvent): string | undefined {
  if (!event.slug) return undefined;
  if (getEventPlatform(event) !== 'polymarket') return getUnifiedNavigationPath(event);
  const gameId = getEventGameId(event);
  if (gameId) return getPredictionSportsGameRoute(gameId);
  return isUpOrDownEvent(event)
    ? getPredictionUpOrDownRoute(event.slug)
    : getPredictionDetailRoute(event.slug);
}

/** Opens an event from its card. Its record loads while the screen slides in. */
export function openEvent(event: UnifiedEvent): void {
  const route = getEventPressRoute(event);
  if (!route) return;
  const slug = getEventPlatform(event) === 'polymarket' ? event.slug : event.id;
  const { queryKey } = unifiedEventQueryOptions(slug);
  // A card that has all of its event lends it to the page, marked as stale, so that the page opens drawn.
  const isWhole = event.markets?.length === event.marketCount;
  if (isWhole && readsEvent(route) && !queryClient.getQueryData(queryKey)) {
    queryClient.setQueryData(queryKey, event, { updatedAt: 0 });
  }
  open(route, slug);
}

/** Opens the market of a held position; false when nothing names it. */
export async function openPositionMarket(position: RoutedPosition): Promise<boolean> {
  const owner = noteOwner();
  const route = await resolvePredictionPositionRoute(position);
  const identifier = getPredictionPositionIdentifier(position);
  if (!route || !identifier || !owner.isCurrent()) return false;
  open(route, identifier);
  return true;
}

function open(route: string, slug: string): void {
  runGuarded(DOUBLE_TAP_MS, () => {
    if (readsEvent(route)) void queryClient.prefetchQuery(unifiedEventQueryOptions(slug));
    router.push(route as Href);
  });
}
