import { type BookmarkEntry, useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { SkillLevelBadge } from '@/ui/display/SkillLevelBadge';
import { useTranslation } from '@/ui/language';
import { GradientAvatar } from '@/ui/people/GradientAvatar';
import { SavedCard } from '../rows/SavedCard';
import { SwipeableRow } from '../rows/SwipeableRow';
import type { TraderFigures } from './traderFigures';
import { toWatchlistTrader } from './traderRecord';

/** A saved trader. */
export function TraderRow({ item, figures }: { item: BookmarkEntry; figures?: TraderFigures }) {
  const { t } = useTranslation();
  const trader = toWatchlistTrader(item, figures?.summary, figures?.score);
  return (
    <SwipeableRow title={item.title} onRemove={() => useBookmarksStore.getState().removeBookmark(item.id)}>
      <SavedCard
        leading={<GradientAvatar token={trader.walletAddress} size={48} />}
        title={item.title}
        titleLines={1}
        badge={<SkillLevelBadge skillLevel={trader.skillLevel} />}
        subtitle={
          trader.tradeCount > 0
            ? t('prediction.watchlist.trades', {
                count: trader.tradeCount,
                defaultValue_one: '{{count}} trade',
                defaultValue_other: '{{count}} trades',
              })
            : item.subtitle
        }
        testID={`prediction.watchlist.item.${item.id}`}
      />
    </SwipeableRow>
  );
}
