import { type NewBookmark, useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import type { UpOrDownMarket } from '@/core/rounds/round';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';

/** People save a series, not one of its short rounds: the watchlist opens the round that runs. */

export const getUpOrDownBookmarkId = (asset: string, timeframe: string): string =>
  `up-or-down:series:${asset.trim().toLowerCase()}:${timeframe}`;

/** A round, saved by itself, from before series could be. */
const getRoundBookmarkId = ({ slug }: UpOrDownMarket) => `up-or-down:${slug}`;

const getIds = (round: UpOrDownMarket) => [
  getUpOrDownBookmarkId(round.asset ?? '', round.candleInterval ?? ''),
  getRoundBookmarkId(round),
];

export function getTimeframeLabel(timeframe: string): string {
  const labels: Partial<Record<string, string>> = {
    daily: t('upOrDown.timeframe.daily', 'Daily'),
    weekly: t('upOrDown.timeframe.weekly', 'Weekly'),
    monthly: t('upOrDown.timeframe.monthly', 'Monthly'),
  };
  return labels[timeframe] ?? timeframe;
}

function describeTarget({ openPrice }: UpOrDownMarket): string {
  if (!openPrice || openPrice <= 0) return t('tabs.upDown', 'Up/Down');
  const decimals = openPrice < 10 ? 3 : 2;
  const format = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  const price = `$${formatNumber(openPrice, format)}`;
  return t('upOrDown.saved.target', 'Target {{price}}', { price });
}

export function buildSeriesBookmark(round: UpOrDownMarket): NewBookmark {
  const { asset = '', candleInterval = '', icon, image } = round;
  const slug = round.seriesSlug || `${asset.toLowerCase()}-up-or-down-${candleInterval}`;
  return {
    id: getUpOrDownBookmarkId(asset, candleInterval),
    type: 'market',
    source: 'prediction',
    slug,
    title: t('upOrDown.saved.title', '{{asset}} {{timeframe}} Up/Down', {
      asset,
      timeframe: getTimeframeLabel(candleInterval),
    }),
    subtitle: describeTarget(round),
    imageUrl: icon || image,
    meta: {
      upOrDownMarketSlug: round.slug,
      upOrDownSeriesSlug: slug,
      upOrDownAsset: asset,
      upOrDownCandleInterval: candleInterval,
      upOrDownConditionId: round.conditionId,
    },
  };
}

export function useUpOrDownBookmarks() {
  const { bookmarks, addBookmark, removeBookmark } = useBookmarksStore();
  const isUpOrDownBookmarked = (round: UpOrDownMarket): boolean =>
    getIds(round).some((id) => Object.hasOwn(bookmarks, id));
  return {
    isUpOrDownBookmarked,
    toggleUpOrDownBookmark(round: UpOrDownMarket): void {
      if (isUpOrDownBookmarked(round)) for (const id of getIds(round)) removeBookmark(id);
      else addBookmark(buildSeriesBookmark(round));
    },
  };
}
