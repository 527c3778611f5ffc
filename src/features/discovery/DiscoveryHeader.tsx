import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { openPredictionSmartSearchModal } from '@/features/search/searchRoutes';
import { openWatchlist } from '@/features/watchlist/openWatchlist';
import { useTranslation } from '@/ui/language';
import { usePredictionDiscoveryModeStore } from './explore/discoveryModeStore';
import { ModePageDots } from './explore/ModePageDots';
import { PredictionModePill } from './explore/PredictionModePill';
import { TabHeader } from './TabHeader';

/** Names the feed on screen and leads to the others, to the search and to what was saved. */
export function DiscoveryHeader({ loadsMenu }: { loadsMenu: boolean }) {
  const { t } = useTranslation();
  const modes = usePredictionDiscoveryModeStore((state) => state.modes);
  const pagerPosition = usePredictionDiscoveryModeStore((state) => state.pagerPosition);
  const savedCount = useBookmarksStore(({ bookmarks }) => Object.keys(bookmarks).length);
  return (
    <TabHeader
      title={t('tabs.markets', 'Markets')}
      tab="markets"
      pill={
        modes.length > 0 && (
          <PredictionModePill onSavedPress={openWatchlist} savedCount={savedCount} loadsMenu={loadsMenu} />
        )
      }
      dots={pagerPosition && <ModePageDots count={modes.length} position={pagerPosition} />}
      savedCount={savedCount}
      onSearchPress={() => openPredictionSmartSearchModal({ initialScope: 'markets' })}
      onWatchlistPress={openWatchlist}
    />
  );
}
