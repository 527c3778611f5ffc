import { type Href, router } from 'expo-router';
import { isUpOrDownEvent } from '@/core/markets/eventFacts';
import { selectPrimaryMarket } from '@/core/markets/outcomes/eventOutcomes';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { queryClient } from '@/core/query/queryClient';
import { noteOwner } from '@/core/session/owner';
import { getEventPlatform, getUnifiedNavigationPath } from '@/features/discovery/list/platformRules';
import { runGuarded } from '@/frame/navigationGuard';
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

const DOUBLE_TAP_MS = 500;

/** Games, rounds and HIP-4 events have no screens of their own yet; the market page shows them. */
const hasScreen = (route: string) => route.startsWith('/prediction/');

/** The screen that a press on an event's card leads to. */
export function getEventPressRoute(event: UnifiedEvent): string | undefined {
  if (!event.slug) return undefined;
  if (getEventPlatform(event) !== 'polymarket') return getUnifiedNavigationPath(event);
  const gameId = selectPrimaryMarket(event)?.platformIds?.refs?.gameId || event.platformIds.refs?.gameId;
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
  if (event.markets?.length === event.marketCount && !queryClient.getQueryData(queryKey)) {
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
  const needsVenue = position.platform === 'hyperliquid' && !identifier.startsWith('hyperliquid:');
  open(route, needsVenue ? `hyperliquid:${identifier}` : identifier);
  return true;
}

function open(route: string, slug: string): void {
  runGuarded(DOUBLE_TAP_MS, () => {
    void queryClient.prefetchQuery(unifiedEventQueryOptions(slug));
    router.push((hasScreen(route) ? route : getPredictionDetailRoute(slug)) as Href);
  });
}
