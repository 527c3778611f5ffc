import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { countOf, formatExactCents, formatUsd } from '@/core/figures';
import { describePredictionExecution } from '@/core/trading/notices/executionStatus';
import { describeMissingOrder } from '@/core/trading/orders/placed/tellOrderEnd';
import { openScreen } from '@/frame/navigationGuard';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { t, useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { ButtonRow, PrimaryButton, ReviewRow, SecondaryButton } from './InlinePieces';
import type { SettledOutcome } from './pendingOrder';
import { formatExactShares } from './TradeReview';
import type { TradeReview } from './tradeOrder';
import type { TradeReceipt } from './tradeState';

/** Open orders stand among the positions. */
const viewPositions = () => openScreen('/prediction/positions');

/** An order that may exist. There is nothing here that could send another one. */
export function PendingOrder({ orderId }: { orderId: string }) {
  const { t } = useTranslation();
  return (
    <>
      <Outcome
        icon="time-outline"
        title={t('assistant.trade.pending', 'Order submitted')}
        detail={t(
          'assistant.trade.pendingDetail',
          'Its result has not arrived yet. Nuvra keeps checking, and sends nothing twice.',
        )}
      />
      <Text variant="caption" color="tertiary" numberOfLines={1} ellipsizeMode="middle" selectable>
        {t('assistant.trade.orderId', 'Order {{id}}', { id: orderId })}
      </Text>
      <ButtonRow>
        <SecondaryButton
          label={t('assistant.trade.viewOrders', 'View orders')}
          onPress={viewPositions}
          testID="assistant.trade.viewOrders"
        />
      </ButtonRow>
    </>
  );
}

interface ReceiptProps {
  receipt: TradeReceipt;
  /** None for an order from an earlier visit. */
  review: TradeReview | null;
  onRetry?: () => void;
  onClose: () => void;
}

/** What came of the order, by the venue's word. */
export function Receipt({ receipt, review, onRetry, onClose }: ReceiptProps) {
  const { t } = useTranslation();
  const { outcome, result } = receipt;
  const { filledShares, filledNotionalUsd, averagePrice } = result.fillReceipt ?? {};
  const order = review?.order;
  const hasTraded = outcome === 'filled' || outcome === 'partially_filled';
  return (
    <>
      <Outcome {...OUTCOMES[outcome]()} />
      {hasTraded && filledShares != null && (
        <ReviewRow
          label={t('assistant.trade.bought', 'Shares bought')}
          value={
            outcome === 'partially_filled' && order
              ? t('assistant.trade.ofShares', '{{filled}} of {{asked}}', {
                  filled: formatExactShares(filledShares),
                  asked: formatExactShares(order.size),
                })
              : formatExactShares(filledShares)
          }
          testID="assistant.trade.receipt.shares"
        />
      )}
      {hasTraded && filledNotionalUsd != null && (
        <ReviewRow
          // What the venue takes on top is in no receipt.
          label={t('history.beforeFees', 'Before fees')}
          value={formatUsd(filledNotionalUsd)}
          testID="assistant.trade.receipt.paid"
        />
      )}
      {hasTraded && averagePrice != null && (
        <ReviewRow
          label={t('assistant.trade.averagePrice', 'Average price')}
          value={formatExactCents(averagePrice)}
        />
      )}
      {outcome === 'resting' && order && (
        <ReviewRow
          label={t('assistant.trade.waiting', 'Waiting to buy')}
          value={t('assistant.trade.sharesAt', {
            count: countOf(formatExactShares(order.size)),
            shares: formatExactShares(order.size),
            price: formatExactCents(order.price),
            defaultValue_one: '{{shares}} share at {{price}}',
            defaultValue_other: '{{shares}} shares at {{price}}',
          })}
          testID="assistant.trade.receipt.waiting"
        />
      )}
      <ButtonRow>
        {hasTraded ? (
          <SecondaryButton
            label={t('assistant.trade.viewPositions', 'View positions')}
            onPress={viewPositions}
            testID="assistant.trade.viewPositions"
          />
        ) : outcome === 'resting' || outcome === 'unknown' ? (
          <SecondaryButton
            label={t('assistant.trade.viewOrders', 'View orders')}
            onPress={viewPositions}
            testID="assistant.trade.viewOrders"
          />
        ) : (
          onRetry && (
            <SecondaryButton
              label={t('assistant.trade.reviewAgain', 'Review again')}
              onPress={onRetry}
              testID="assistant.trade.reviewAgain"
            />
          )
        )}
        <PrimaryButton label={t('common.done', 'Done')} onPress={onClose} testID="assistant.trade.done" />
      </ButtonRow>
    </>
  );
}

interface OutcomeText {
  icon: string;
  isGood?: boolean;
  title: string;
  detail: string;
}

const nothingBought = () => t('assistant.trade.nothingBought', 'Nothing was bought, and nothing was spent.');

const OUTCOMES: Record<SettledOutcome, () => OutcomeText> = {
  filled: () => ({
    icon: 'checkmark-circle',
    isGood: true,
    title: t('assistant.trade.filled', 'Order filled'),
    detail: t('assistant.trade.filledDetail', 'The shares are in your positions.'),
  }),
  partially_filled: () => ({
    icon: 'checkmark-circle',
    isGood: true,
    title: t('assistant.trade.partlyFilled', 'Order partly filled'),
    detail: t('assistant.trade.partlyFilledDetail', 'Only a part was on offer at your price.'),
  }),
  resting: () => ({
    icon: 'time-outline',
    isGood: true,
    title: t('assistant.trade.resting', 'Order open'),
    detail: t('assistant.trade.restingDetail', 'Nothing is bought until somebody sells at your price.'),
  }),
  unfilled: () => ({
    icon: 'remove-circle-outline',
    title: t('assistant.trade.unfilled', 'Order not filled'),
    detail: nothingBought(),
  }),
  rejected: () => ({
    icon: 'close-circle-outline',
    title: t('assistant.trade.rejected', 'Order rejected'),
    detail: nothingBought(),
  }),
  missing: () => ({
    icon: 'close-circle-outline',
    title: t('assistant.trade.unfilled', 'Order not filled'),
    detail: describeMissingOrder(),
  }),
  unknown: () => {
    const { title, detail } = describePredictionExecution(t).unknown;
    return { icon: 'help-circle-outline', title, detail };
  },
};

function Outcome({ icon, isGood = false, title, detail }: OutcomeText) {
  const { finance, text } = useUnistyles().theme.semanticColors;
  return (
    <View style={styles.outcome} accessibilityLiveRegion="polite">
      <NativeIcon name={icon} size={28} color={isGood ? finance.up : text.secondary} />
      <View style={styles.texts}>
        <Text variant="body" fontWeight="semiBold" color="primary" testID="assistant.trade.outcome">
          {title}
        </Text>
        <Text variant="bodySmall" color="secondary">
          {detail}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create(({ spacing }) => ({
  outcome: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  texts: { flex: 1, gap: 2 },
}));
