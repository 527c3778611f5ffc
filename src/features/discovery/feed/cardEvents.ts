import { filterEventsByPredictionTheme, type PredictionTheme } from '@/core/markets/categories/themes';
import { extractCategory } from '@/core/markets/eventFacts';
import { isOpenForTrading } from '@/core/markets/outcomes/eventOutcomes';
import { getEventPlatform, isSupportedUnifiedPlatform } from '@/core/markets/platformRules';
import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';

/** Which events a list of market cards may show. */

const normalize = (text: string): string => text.trim().toLowerCase();

/** The platform and the category only count on the markets tab, where people choose them. */
export function filterMarketCardEvents<Event extends UnifiedEvent>(
  events: readonly Event[],
  isMarketsTab: boolean,
  platform: string,
  category: string,
  theme?: PredictionTheme,
): Event[] {
  const themed = theme ? filterEventsByPredictionTheme(events, theme) : [...events];
  return themed.filter((event) => {
    if (!isSupportedUnifiedPlatform(event.platform)) return false;
    if (!isMarketsTab) return true;
    const isOnVenue = platform === 'all' || getEventPlatform(event) === platform;
    return isOnVenue && (category === 'all' || isInCategory(event, category));
  });
}

function isInCategory(event: UnifiedEvent, category: string): boolean {
  const wanted = normalize(category);
  if (getEventPlatform(event) === 'hyperliquid') return wanted === 'hyperliquid';
  const own = typeof event.category === 'string' ? event.category : extractCategory(event);
  return [own, ...(event.tags ?? [])].some((name) => normalize(name) === wanted);
}

export function isUsablePolymarketDiscoveryMarket(market: UnifiedMarket): boolean {
  return (
    isOpenForTrading(market) &&
    Boolean(market.chain.conditionId) &&
    market.outcomes.some(({ tokenId }) => tokenId)
  );
}

/**
 * The event with only the markets that can be traded; null when none can. An event that loses nothing stays the
 * same object, so that its row is not drawn again.
 */
export function projectUsablePredictionDiscoveryEvent<Event extends UnifiedEvent>(
  event: Event,
): Event | null {
  if (getEventPlatform(event) !== 'polymarket') return event;
  if (event.status !== 'active') return null;
  const all = event.markets ?? [];
  const markets = all.filter(isUsablePolymarketDiscoveryMarket);
  if (markets.length === 0) return null;
  return markets.length === all.length ? event : { ...event, markets };
}
