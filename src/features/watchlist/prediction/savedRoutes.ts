import { type Href, router } from 'expo-router';
import { segment } from '@/core/backendPaths';
import type { BookmarkEntry, BookmarkMeta } from '@/core/markets/bookmarks/bookmarksStore';
import { openCategory } from '@/features/market/category/openCategory';
import {
  getPredictionCategoryRoute,
  getPredictionDetailRoute,
  getPredictionUpOrDownRoute,
} from '@/features/market/routes/predictionRoutes';
import type { RoundGroup, SearchRound } from '@/features/search/rounds/roundCatalogue';
import { runGuarded } from '@/frame/navigationGuard';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';

type Rounds = readonly RoundGroup[] | undefined;

const UP_OR_DOWN = '/(tabs)/prediction?section=up-or-down';

/** Where a saved item has its screen; nothing when its record names none. */
export function getWatchlistBookmarkRoute(
  { type, slug, meta = {} }: BookmarkEntry,
  rounds?: Rounds,
): string | undefined {
  if (meta.hip4EventId) return getHip4BookmarkRoute(meta);
  if (isRoundSeries(meta)) {
    const round = findCurrentRound(meta, rounds);
    return round ? getPredictionUpOrDownRoute(round.slug) : UP_OR_DOWN;
  }
  if (type === 'category' || meta.categorySlug) {
    return getPredictionCategoryRoute(String(meta.categorySlug || slug));
  }
  return type === 'trader' ? `/prediction/trader/${segment(slug)}` : getPredictionDetailRoute(slug);
}

export function getHip4BookmarkRoute({ hip4EventId, hip4OutcomeId }: BookmarkMeta): string | undefined {
  if (!hip4EventId || !/^(outcome|question)-\d+$/.test(hip4EventId)) return undefined;
  const hasOutcome = Number.isSafeInteger(hip4OutcomeId) && Number(hip4OutcomeId) >= 0;
  return `/hip4/${hip4EventId}${hasOutcome ? `?outcomeId=${hip4OutcomeId}` : ''}`;
}

/** Quick rounds of a coin are saved as a series, of which one runs at a time. */
export const isRoundSeries = ({ upOrDownAsset, upOrDownCandleInterval }: BookmarkMeta = {}): boolean =>
  Boolean(upOrDownAsset && upOrDownCandleInterval);

function findCurrentRound(
  { upOrDownAsset, upOrDownCandleInterval }: BookmarkMeta,
  rounds: Rounds,
): SearchRound | undefined {
  const asset = String(upOrDownAsset).toLowerCase();
  const group = rounds?.find((candidate) => candidate.asset.toLowerCase() === asset);
  const round = group?.timeframes[String(upOrDownCandleInterval)]?.current;
  // A catalogue that is a little old still lists rounds that are over.
  const isOver = !round || round.isResolved || round.candleEndTime * 1000 <= Date.now();
  return isOver || !round.slug ? undefined : round;
}

const DOUBLE_TAP_MS = 500;

/** How a saved item is opened now; nothing while its screen does not exist. */
export function getWatchlistOpener(bookmark: BookmarkEntry, rounds?: Rounds): (() => void) | undefined {
  const route = getWatchlistBookmarkRoute(bookmark, rounds);
  if (!route || route.startsWith('/prediction/trader/')) return undefined;
  const { type, slug, meta } = bookmark;
  if (type === 'category' || meta?.categorySlug)
    return () => openCategory(String(meta?.categorySlug || slug));
  // Back to the tabs that are open already, not to a second set of them.
  if (route === UP_OR_DOWN) return () => router.dismissTo(GLOBAL_DESTINATION_ROUTES['up-down']);
  return () => runGuarded(DOUBLE_TAP_MS, () => router.push(toReachable(route, bookmark) as Href));
}

/** HIP-4 events and rounds have no screens of their own yet; the market page shows them. */
function toReachable(route: string, { meta }: BookmarkEntry): string {
  if (route.startsWith('/hip4/')) return getPredictionDetailRoute(`hyperliquid:${meta?.hip4EventId}`);
  return route.replace(/^\/up-or-down\//, '/prediction/');
}
