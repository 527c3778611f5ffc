import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useVenueMarket } from '@/features/market/rules/venueRules';
import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import type { SportsMarket } from '../../hubGame';

/** How a market is decided, in the venue's own words. */
export function MarketRules({ market }: { market?: SportsMarket }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { data, isLoading, isError, refetch } = useVenueMarket(market?.conditionId);
  if (isLoading) {
    return (
      <ActivityIndicator
        color={colors.secondaryText}
        aria-label={t('sports.gameDay.loadingRules', 'Loading rules')}
        testID="sports.game.rules.loading"
      />
    );
  }
  return (
    <View style={styles.column}>
      {market && (
        <Text variant="body" fontWeight="medium" testID="sports.game.rules.question">
          {market.question}
        </Text>
      )}
      <Text variant="small" color="secondary" selectable testID="sports.game.rules.text">
        {data?.description?.trim() ||
          t('sports.gameDay.rulesUnavailable', 'Rules are unavailable for this market right now.')}
      </Text>
      {isError && (
        <Button
          variant="secondary"
          size="small"
          onPress={() => void refetch()}
          testID="sports.game.rules.retry"
        >
          {t('common.retry', 'Retry')}
        </Button>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({ column: { gap: theme.spacing.md } }));
