import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { useAskFromHeader } from '@/features/assistant/entry/useAskFromHeader';
import { openPredictionSmartSearchModal } from '@/features/search/searchRoutes';
import { openWatchlist } from '@/features/watchlist/openWatchlist';
import { TabHeader } from '@/frame/headers/TabHeader';
import { useTranslation } from '@/ui/language';
import { ModePageDots } from '@/ui/pager/ModePageDots';
import { usePredictionDiscoveryModeStore } from './explore/discoveryModeStore';
import { PredictionModePill } from './explore/PredictionModePill';

/** Names the feed on screen and leads to the others, to the search and to what was saved. */
export function DiscoveryHeader({ loadsMenu }: { loadsMenu: boolean }) {
  const { t } = useTranslation();
  const modes = usePredictionDiscoveryModeStore((state) => state.modes);
  const pagerPosition = usePredictionDiscoveryModeStore((state) => state.pagerPosition);
  const savedCount = useBookmarksStore(({ bookmarks }) => Object.keys(bookmarks).length);
  const ask = useAskFromHeader('markets');
  return (
    <TabHeader
      title={t('tabs.markets', 'Markets')}
      pill={
        modes.length > 0 && (
          <PredictionModePill onSavedPress={openWatchlist} savedCount={savedCount} loadsMenu={loadsMenu} />
        )
      }
      dots={pagerPosition && <ModePageDots count={modes.length} position={pagerPosition} />}
      savedCount={savedCount}
      onSearchPress={() => openPredictionSmartSearchModal({ initialScope: 'markets' })}
      onAskPress={ask}
      onWatchlistPress={openWatchlist}
    />
  );
}
