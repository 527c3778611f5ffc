import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { useGame } from '@/core/sports/data/useGame';
import { isReadAccessRevoked } from '@/core/stores/persistedReadCache';
import { Button } from '@/ui/controls/Button';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { leaveSportsPage } from '../../leaveSportsPage';

type GameQuery = Pick<ReturnType<typeof useGame>, 'error' | 'isPending' | 'refetch'>;

export function getGamePageState(gameId: string, { error, isPending }: Omit<GameQuery, 'refetch'>) {
  if (!gameId || isReadAccessRevoked(error)) return 'unknown';
  if (error) return 'failed';
  return isPending ? 'loading' : 'unknown';
}

/** The page while it has no game to show. */
export function GamePageState({ gameId, query }: { gameId: string; query: GameQuery }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const state = getGamePageState(gameId, query);
  const back = t('sports.common.goBack', 'Go back');
  if (state === 'unknown') {
    return (
      <View style={styles.center}>
        <EmptyState
          icon="basketball-outline"
          title={t('sports.error.gameNotFound', 'Game not found')}
          subtitle={t('sports.error.gameMayNotExist', 'It may have been removed, or the link is wrong.')}
          primaryAction={{ label: back, onPress: leaveSportsPage }}
          testID="sports.game.notFound"
        />
      </View>
    );
  }
  const backButton = (
    <Button variant="ghost" size="small" onPress={leaveSportsPage} testID="sports.game.goBack">
      {back}
    </Button>
  );
  if (state === 'failed') {
    return (
      <View style={styles.center}>
        <LoadFailure
          title={t('sports.error.failedToLoadGame', 'This game didn’t load')}
          subtitle={t('sports.error.somethingWentWrong', 'Check your connection and try again.')}
          onRetry={() => void query.refetch()}
          testID="sports.game.loadError"
        />
        {backButton}
      </View>
    );
  }
  const loading = t('sports.common.loadingGame', 'Loading game');
  return (
    <View style={styles.center} testID="sports.game.loading">
      <ActivityIndicator color={colors.primary} accessibilityLabel={loading} />
      <Text variant="caption" color="secondary">
        {loading}
      </Text>
      {backButton}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  center: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: theme.spacing.md },
}));
