import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useUpcomingGames } from '@/core/sports/data/sportsQueries';
import type { HubGame } from '@/core/sports/hubGame';
import { excludeRetiredSportsGames } from '@/core/sports/retiredLeagues';
import { FeedErrorRow } from '@/features/cards/feed/FeedStateRows';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { openPositions } from '@/frame/openPositions';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { dedupeSportsFixtures, type SportsHubListItem, sortGamesByVolume } from '../hub/hubList';
import { isStillToCome } from '../hub/pages/hubData';
import { SavedCopyHeader } from '../hub/pages/SavedCopyHeader';
import { useRefresh } from '../hub/pages/useSportsHub';
import { SportsHubRow } from '../hub/rows/SportsHubRow';
import { SportsEmptyState } from '../hub/sectionHeaders';
import { GamesList } from '../league/GamesList';
import { SportsBackButton } from '../SportsBackButton';

/** All games that are to come, the most traded first. */
export function SportsUpcomingGamesScreen() {
  const { t } = useTranslation();
  const { colors, spacing } = useUnistyles().theme;
  const { data, isError, refetch } = useUpcomingGames(useIsScreenShown());
  const { refresh, isRefreshing } = useRefresh(refetch);
  const bottomInset = useBottomSafeArea() + spacing.xxl;
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} testID="sports.upcoming">
      <SmoothScreenHeader
        mode="detail"
        surface="transparent"
        title={t('sports.sections.upcoming', 'Upcoming')}
        leftSlot={<SportsBackButton testID="sports.upcoming.back" />}
        actions={[
          {
            id: 'history',
            icon: 'time-outline',
            sf: 'clock',
            iconColor: colors.secondaryText,
            accessibilityLabel: t('sports.common.openOrderHistory', 'Open order history'),
            onPress: openPositions,
            testID: 'sports.upcoming.history',
          },
        ]}
      />
      <SavedCopyHeader data={data} onRetry={data && isError ? refresh : undefined} />
      {data ? (
        <GamesList
          rows={toRows(data.games)}
          renderItem={({ item }) => <SportsHubRow row={item} />}
          onRefresh={refresh}
          isRefreshing={isRefreshing}
          bottomInset={bottomInset}
          ListEmptyComponent={
            <View style={styles.empty}>
              <SportsEmptyState variant="upcoming" />
            </View>
          }
          testID="sports.upcoming.list"
        />
      ) : isError ? (
        <FeedErrorRow onRetry={refresh} />
      ) : (
        <View style={styles.loading} testID="sports.upcoming.loading">
          <ActivityIndicator
            size="large"
            color={colors.primary}
            accessibilityLabel={t('sports.common.loadingGames', 'Loading games')}
          />
        </View>
      )}
    </ScreenWrapper>
  );
}

/** Live scores may have begun or ended a game since the list was made. */
const toRows = (games: readonly HubGame[]): SportsHubListItem[] =>
  sortGamesByVolume(dedupeSportsFixtures(excludeRetiredSportsGames(games)).filter(isStillToCome)).map(
    (game) => ({ type: 'upcoming_game', game }),
  );

const styles = StyleSheet.create((theme) => ({
  empty: { paddingVertical: theme.spacing.xxxl, paddingHorizontal: theme.layout.pageGutter },
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center' },
}));
