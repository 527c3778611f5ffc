import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SportsMarket } from '@/core/sports/hubGame';
import { useVenueMarket } from '@/features/market/rules/venueRules';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { Text } from '@/ui/text/Text';

/** How a market is decided, in the venue's own words. */
export function MarketRules({ market }: { market?: SportsMarket }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { data, isLoading, isError, refetch } = useVenueMarket(market?.conditionId);
  if (isLoading) {
    return (
      <ActivityIndicator
        color={colors.secondaryText}
        accessibilityLabel={t('sports.gameDay.loadingRules', 'Loading rules')}
        testID="sports.game.rules.loading"
      />
    );
  }
  const unavailable = t(
    'sports.gameDay.rulesUnavailable',
    'Rules are unavailable for this market right now.',
  );
  return (
    <View style={styles.column}>
      {market && (
        <Text variant="body" fontWeight="medium" testID="sports.game.rules.question">
          {market.question}
        </Text>
      )}
      {isError && !data ? (
        <RetryNotice
          message={unavailable}
          retry={{ label: t('common.retry', 'Retry'), testID: 'sports.game.rules.retry' }}
          onRetry={() => void refetch()}
        />
      ) : (
        <Text variant="small" color="secondary" selectable testID="sports.game.rules.text">
          {data?.description?.trim() || unavailable}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({ column: { gap: theme.spacing.md } }));
