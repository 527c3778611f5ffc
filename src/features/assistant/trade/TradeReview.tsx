import { formatExactCents, formatSpendableUsd, formatUsd } from '@/core/figures';
import { formatNumber } from '@/platform/formats';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { ButtonRow, PrimaryButton, ReviewRow, SecondaryButton } from './InlinePieces';
import type { TradeReview as Review } from './tradeOrder';
import { isAffordable, orderCost } from './tradeOrder';
import type { InlineTrade } from './useInlineTrade';

/** "12.5": shares are traded in hundredths, and an order names them all. */
export const formatExactShares = (shares: number): string =>
  formatNumber(shares, { maximumFractionDigits: 2 });

/** The order that a press on the button sends, drawn from that very order. */
export function TradeReview({ trade, review }: { trade: InlineTrade; review: Review }) {
  const { t } = useTranslation();
  const { outcome, isBusy, isPlacing, isReviewNew } = trade;
  const { order } = review;
  const isLimit = order.strategy === 'LIMIT';
  const cost = orderCost(order);
  const shares = formatExactShares(order.size);
  const isIdle = !isBusy && !isPlacing;
  return (
    <>
      <Text variant="h3" color="primary" testID="assistant.trade.summary">
        {t('assistant.trade.summary', 'Buy {{outcome}} for {{cost}}', {
          outcome: outcome.label,
          cost: formatUsd(cost),
        })}
      </Text>
      <ReviewRow
        label={t('assistant.trade.shares', 'Shares')}
        value={isLimit ? shares : t('assistant.trade.about', 'About {{figure}}', { figure: shares })}
        testID="assistant.trade.review.shares"
      />
      <ReviewRow
        label={
          isLimit
            ? t('assistant.trade.ownPrice', 'Your price')
            : t('assistant.trade.worstPrice', 'Highest price')
        }
        value={formatExactCents(order.price)}
        testID="assistant.trade.review.price"
      />
      <ReviewRow
        label={t('assistant.trade.payout', 'Pays if right')}
        value={
          isLimit
            ? formatUsd(order.size)
            : t('assistant.trade.about', 'About {{figure}}', { figure: formatUsd(order.size) })
        }
      />
      {outcome.balance !== undefined && (
        <ReviewRow
          label={t('assistant.trade.available', 'Available in {{account}}', { account: trade.accountLabel })}
          value={formatSpendableUsd(outcome.balance)}
          warning={!isAffordable(cost, outcome.balance)}
          testID="assistant.trade.review.available"
        />
      )}
      {outcome.cashElsewhere && (
        <Text variant="caption" color="secondary" align="right" testID="assistant.trade.review.elsewhere">
          {outcome.cashElsewhere}
        </Text>
      )}
      <Text variant="caption" color="secondary">
        {isLimit
          ? t('assistant.trade.limitHint', 'The order waits up to a week for your price.')
          : t('assistant.trade.marketHint', 'Whatever cannot be bought at once is not bought.')}
      </Text>
      <ButtonRow>
        <SecondaryButton
          label={t('assistant.trade.change', 'Change')}
          disabled={!isIdle}
          onPress={trade.edit}
          testID="assistant.trade.edit"
        />
        <SecondaryButton
          label={t('assistant.trade.refresh', 'Refresh quote')}
          disabled={!isIdle}
          loading={isBusy}
          onPress={trade.refresh}
          testID="assistant.trade.refresh"
        />
        <PrimaryButton
          label={
            isPlacing
              ? t('assistant.trade.placing', 'Placing order…')
              : t('assistant.trade.confirm', 'Confirm purchase')
          }
          disabled={!isIdle || isReviewNew}
          loading={isPlacing}
          onPress={() => void trade.confirm()}
          testID="assistant.trade.confirm"
        />
      </ButtonRow>
    </>
  );
}
