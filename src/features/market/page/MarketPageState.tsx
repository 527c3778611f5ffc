import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import type { DetailLoadState } from '../model/useDetailEvent';
import { leaveMarketPage } from './MarketHeader';

/** The page while it has no event to show. */
export function MarketPageState({ state, onRetry }: { state: DetailLoadState; onRetry(): void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const back = t('prediction.detail.goBack', 'Go back');
  if (state === 'not_found') {
    return (
      <View style={styles.center}>
        <EmptyState
          icon="telescope"
          title={t('prediction.detail.notFound', 'Market not found')}
          subtitle={t(
            'prediction.detail.notFoundSubtitle',
            'It may have been removed, or the link is wrong.',
          )}
          primaryAction={{ label: back, variant: 'ghost', onPress: leaveMarketPage }}
          testID="prediction.detail.notFound"
        />
      </View>
    );
  }
  return (
    <View style={styles.center}>
      {state === 'failed' ? (
        <LoadFailure
          title={t('prediction.detail.loadErrorTitle', 'This market didn’t load')}
          subtitle={t('prediction.detail.loadErrorSubtitle', 'Check your connection and try again.')}
          onRetry={onRetry}
          testID="prediction.detail.loadError"
        />
      ) : (
        <ActivityIndicator
          color={colors.secondaryText}
          accessibilityLabel={t('prediction.detail.loadingMarket', 'Loading market')}
        />
      )}
      <Button variant="ghost" size="small" onPress={leaveMarketPage} testID="prediction.detail.goBack">
        {back}
      </Button>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  center: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: theme.spacing.md },
}));
