import { router } from 'expo-router';
import { segment } from '@/core/backendPaths';
import type { BookmarkEntry, BookmarkMeta } from '@/core/markets/bookmarks/bookmarksStore';
import { getCurrentMarket, getUpcomingMarkets } from '@/core/rounds/groupedCatalog';
import type { UpOrDownAssetGroup } from '@/core/rounds/round';
import { serverNow } from '@/core/serverClock';
import { getHip4BookmarkRoute } from '@/features/hip4/prices/hip4Bookmarks';
import { getEffectiveCurrentMarket } from '@/features/rounds/orders/roundOrder';
import { openScreen } from '@/frame/navigationGuard';
import { openCategory } from '@/frame/routes/openCategory';
import {
  getPredictionCategoryRoute,
  getPredictionDetailRoute,
  getPredictionUpOrDownRoute,
} from '@/frame/routes/predictionRoutes';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';

type Rounds = readonly UpOrDownAssetGroup[] | undefined;

const UP_OR_DOWN = '/(tabs)/prediction?section=up-or-down';

/** Where a saved item has its screen; nothing when its record names none. */
export function getWatchlistBookmarkRoute(
  bookmark: BookmarkEntry,
  rounds?: Rounds,
  now = serverNow(),
): string | undefined {
  const { type, slug, meta = {} } = bookmark;
  if (meta.hip4EventId) return getHip4Path(bookmark);
  if (isRoundSeries(meta)) {
    const round = findRunningRound(meta, rounds, now);
    return round ? getPredictionUpOrDownRoute(round.slug) : UP_OR_DOWN;
  }
  if (type === 'category' || meta.categorySlug) {
    return getPredictionCategoryRoute(String(meta.categorySlug || slug));
  }
  return type === 'trader' ? `/prediction/trader/${segment(slug)}` : getPredictionDetailRoute(slug);
}

function getHip4Path(bookmark: BookmarkEntry): string | undefined {
  const { eventId, outcomeId } = getHip4BookmarkRoute(bookmark)?.params ?? {};
  return eventId && `/hip4/${eventId}${outcomeId ? `?outcomeId=${outcomeId}` : ''}`;
}

/** Quick rounds of a coin are saved as a series, of which one runs at a time. */
export const isRoundSeries = ({ upOrDownAsset, upOrDownCandleInterval }: BookmarkMeta = {}): boolean =>
  Boolean(upOrDownAsset && upOrDownCandleInterval);

/** The round of a series that runs now. A catalogue that is a little old still lists one that is over as the current one. */
export function findRunningRound(
  { upOrDownAsset, upOrDownCandleInterval }: BookmarkMeta,
  rounds: Rounds = [],
  now: number,
) {
  const series = [String(upOrDownAsset).toUpperCase(), String(upOrDownCandleInterval)] as const;
  return getEffectiveCurrentMarket(
    getCurrentMarket(rounds, ...series),
    getUpcomingMarkets(rounds, ...series),
    {},
    Math.floor(now / 1000),
  );
}

/** How a saved item is opened; missing for one without a screen. */
export function getWatchlistOpener(
  bookmark: BookmarkEntry,
  rounds?: Rounds,
  now = serverNow(),
): (() => void) | undefined {
  const route = getWatchlistBookmarkRoute(bookmark, rounds, now);
  if (!route) return undefined;
  const { type, slug, meta } = bookmark;
  if (type === 'category' || meta?.categorySlug)
    return () => openCategory(String(meta?.categorySlug || slug));
  // Back to the tabs that are open already, not to a second set of them.
  if (route === UP_OR_DOWN) return () => router.dismissTo(GLOBAL_DESTINATION_ROUTES['up-down']);
  return () => openScreen(route);
}
