/*
 * Turns events into screen addresses and wraps single markets as events. The path is chosen by
 * platform first; only a Polymarket event is then asked for its game, which takes precedence over
 * its slug. Ids and slugs pass through segment on their way into a path, so special characters in
 * them do not change the route.
 */
import { segment } from '@/core/backendPaths';
import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { readText } from '@/core/records';

/** Old records name no venue; they are Polymarket's. */
export const isSupportedUnifiedPlatform = (platform: string | null | undefined): boolean =>
  !platform || platform === 'polymarket' || platform === 'hyperliquid';

/**
 * An empty text counts as absent here, in line with isSupportedUnifiedPlatform.
 */
export const getEventPlatform = ({ platform }: Pick<UnifiedEvent, 'platform'>): string =>
  platform || 'polymarket';

const HYPERLIQUID_PREFIX = 'hyperliquid:';

/** The address of an event's own screen. */
export function getUnifiedNavigationPath(event: UnifiedEvent): string {
  const { id, slug } = event;
  const platform = getEventPlatform(event);
  if (platform === 'hyperliquid') {
    // A prefixed id wins over the slug: 'hyperliquid:7' gives '7'. Without the prefix the slug is
    // used, and the id when the slug is empty.
    const name = id.startsWith(HYPERLIQUID_PREFIX) ? id.slice(HYPERLIQUID_PREFIX.length) : slug || id;
    return `/hip4/${segment(name)}`;
  }
  if (platform !== 'polymarket') {
    // Takes what stands between the first and second colon: 'kalshi:FED:1' gives 'FED'. An id
    // without a colon is used whole.
    const [, venueId = id] = id.split(':');
    return `/prediction/${segment(platform)}:${segment(venueId)}`;
  }
  const gameId = readGameId(event);
  return gameId ? `/sports/game/${segment(gameId)}` : `/prediction/${segment(slug)}`;
}

/** The game that an event is about. */
export function readGameId({ platformIds, variant, variantData }: UnifiedEvent): string | undefined {
  // Other variants may carry a gameId too, but only a sports event is opened as a game.
  const own = variant === 'sports' ? variantData?.gameId : undefined;
  // The null check has to come before String, which would turn null into the readable text 'null'.
  return readText(platformIds?.refs?.gameId) ?? (own == null ? undefined : readText(String(own)));
}

/** A market that was found on its own, as an event of one. */
export function unifiedMarketToEvent(market: UnifiedMarket): UnifiedEvent {
  // Only 'open' becomes 'active'; each other status, 'resolved' among them, becomes 'closed'.
  const { platform, platformIds, description, imageUrl, liquidity, volume, volume24h, endDate } = market;
  return {
    id: market.eventId || market.id,
    slug: market.slug || platformIds.platformId,
    platform,
    platformIds,
    parentEventId: null,
    title: market.question,
    description,
    imageUrl,
    category: null,
    tags: [],
    variant: 'default',
    variantData: null,
    status: market.status === 'open' ? 'active' : 'closed',
    startDate: market.createdAt,
    endDate,
    liquidity,
    volume,
    volume24h,
    markets: [market],
    marketCount: 1,
  };
}
