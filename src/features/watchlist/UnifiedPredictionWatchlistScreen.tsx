import { router, useLocalSearchParams } from 'expo-router';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { useSportsFavoritesStore } from '@/features/sports/favorites';
import { getSportsWatchlistCounts } from '@/features/sports/watchedGames';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { useTranslation } from '@/ui/language';
import { SectionTabs } from '@/ui/sheets/SectionTabs';
import { PredictionWatchlistPanel, type WatchlistPanelProps } from './prediction/PredictionWatchlistPanel';
import { SportsWatchlistPanel } from './sports/SportsWatchlistPanel';

const SPORTS = 'sports';

/** What was saved from predictions and from sports, one beside the other. The address says which is shown. */
export function UnifiedPredictionWatchlistScreen(panel: WatchlistPanelProps) {
  const { t } = useTranslation();
  const { tab } = useLocalSearchParams<{ tab?: RouteParam }>();
  const bookmarks = useBookmarksStore((state) => state.bookmarks);
  const favoriteLeagueIds = useSportsFavoritesStore((state) => state.favoriteLeagueIds);
  const { total } = getSportsWatchlistCounts({ bookmarks, favoriteLeagueIds });
  const isSports = firstParam(tab) === SPORTS;
  return (
    <>
      <SectionTabs
        scrollable={false}
        items={[
          { key: 'predictions', label: t('prediction.watchlist.predictions', 'Predictions') },
          { key: SPORTS, label: t('prediction.watchlist.sports', 'Sports'), badge: total || undefined },
        ]}
        activeKey={isSports ? SPORTS : 'predictions'}
        onChange={(key) => router.setParams({ tab: key })}
        testID="prediction.watchlist.tabs"
      />
      {isSports ? <SportsWatchlistPanel {...panel} /> : <PredictionWatchlistPanel {...panel} />}
    </>
  );
}
