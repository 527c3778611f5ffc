import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { Surface } from '@/ui/display/Surface';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { Text } from '@/ui/text/Text';
import { CountBadge } from '../chips/CountBadge';
import { describeOrder } from '../scoreboard/linkedOrders';
import { DetailRow } from './DetailRow';
import type { usePositionOrders } from './usePositionOrders';

/** What still waits in the book for the outcome that is held. */
export function PositionOrders({
  orders,
  cancel,
  isCancelling,
  retry,
}: ReturnType<typeof usePositionOrders>) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isBalanceHidden = usePortfolioStore(selectIsBalanceHidden);
  if (orders.length === 0) {
    return (
      retry && (
        <RetryNotice
          message={t(
            'prediction.positions.error.partial',
            'Some of your positions or orders could not load.',
          )}
          onRetry={retry}
          testID="position-sheet.orders.error"
        />
      )
    );
  }
  return (
    <Surface style={styles.orders} testID="position-sheet.orders">
      <View style={styles.heading}>
        <Text variant="bodySmall" color="primary" fontWeight="semiBold" accessibilityRole="header">
          {t('positions.orders.title', 'Open orders')}
        </Text>
        <CountBadge count={orders.length} />
      </View>
      {orders.map((order) => (
        <DetailRow
          key={order.id}
          icon="time-outline"
          iconColor={colors.warning}
          label={describeOrder(order, isBalanceHidden)}
          actionLabel={
            isCancelling(order.id)
              ? t('positions.orders.cancelling', 'Cancelling…')
              : cancel && t('positions.orders.cancel', 'Cancel')
          }
          onPress={cancel && !isCancelling(order.id) ? () => void cancel(order.id) : undefined}
          testID={`position-sheet.order.${order.id}`}
        />
      ))}
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  orders: { paddingVertical: theme.spacing.md, paddingHorizontal: theme.layout.cardPadding },
  heading: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
}));
