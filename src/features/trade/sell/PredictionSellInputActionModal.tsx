import { useEffect, useEffectEvent } from 'react';
import { track } from '@/core/analytics';
import { formatExactCents, formatPaidCents, MISSING } from '@/core/figures';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { SwipeActionConfig } from '@/ui/keyboard/SwipeActionSlider';
import { useTranslation } from '@/ui/language';
import { InputActionModal } from '../modal/InputActionModal';
import { limitPriceField, orderModeControl, rewardNotice } from '../order/orderControls';
import { trackReviewExit } from '../order/reviewExit';
import type { PredictionSellInputActionPayload } from '../predictionSell';
import {
  countShares,
  type DescribedSale,
  getActionDetail,
  getActionLabel,
  getProceedsText,
  getSaleRows,
  getSaleWarning,
} from './saleTexts';
import { describePosition, SELL_FLOW } from './submitSale';
import {
  type PredictionSellSheet,
  type PredictionSellSheetProps,
  usePredictionSellSheet,
} from './usePredictionSellSheet';

/** Selling some or all shares of one position. */
export function PredictionSellInputActionModal(props: PredictionSellSheetProps) {
  const sell = usePredictionSellSheet(props);
  const flow = { flow: SELL_FLOW, ...describePosition(props) };
  const reportStart = useEffectEvent(() => void track('flow_started', flow));
  const reportExit = useEffectEvent(() =>
    trackReviewExit(flow, { explicitClose: false, confirmationRequested: sell.hasConfirmed }),
  );
  useEffect(() => {
    reportStart();
    return () => reportExit();
  }, []);
  return <PredictionSellInputActionReview {...props} sell={sell} />;
}

/** Draws a sale: what is sent, what it brings, and the one slide. */
export function PredictionSellInputActionReview({
  eventTitle,
  outcomeLabel,
  icon,
  avgPrice,
  sell,
}: PredictionSellInputActionPayload & { sell: PredictionSellSheet }) {
  const { t } = useTranslation();
  const outcome = sayOutcome(outcomeLabel, t);
  const { sellMode: mode, plan, orderBookAnalysis: book, maxShares, isPlacingOrder, activeInput } = sell;
  const sale: DescribedSale = { mode, plan, book, maxShares };
  const swipeAction = useSellAction(sell, sale, outcome);
  const isLimit = mode === 'limit';
  const held = countShares(maxShares, t);
  const notice =
    getSaleWarning(sale, t) ?? (isLimit && rewardNotice(sell.rewardPreview, sell.userRewardStatus.label));
  const cents = (price: number | undefined) => (price ? formatExactCents(price) : MISSING);
  const account = {
    key: 'account',
    label: t('sheets.predictionSell.rows.account', 'Account'),
    value: sell.tradingAccountLabel,
  };

  return (
    <InputActionModal
      placing
      title={t('sheets.predictionSell.title', 'Sell')}
      placingHeader={{
        imageUri: icon,
        eyebrow: eventTitle,
        primary: avgPrice
          ? t('sheets.predictionSell.heldAt', '{{outcome}} · {{held}} · avg {{price}}', {
              outcome,
              held,
              price: formatPaidCents(avgPrice),
            })
          : `${outcome} · ${held}`,
      }}
      controls={[orderModeControl(mode, sell.setSellMode, isPlacingOrder)]}
      onClose={sell.close}
      amount={{
        value: sell.sharesInput,
        suffix: t('sheets.predictionSell.unit', {
          count: sell.sharesToSell,
          defaultValue_one: 'share',
          defaultValue_other: 'shares',
        }),
        active: activeInput === 'shares' && !isPlacingOrder,
        supportingText: getProceedsText(sale, t),
        supportingLines: 0,
        onPress: () => sell.setActiveInput('shares'),
      }}
      fields={
        isLimit
          ? [
              limitPriceField(sell.limit, {
                active: activeInput === 'limit',
                disabled: isPlacingOrder,
                supportingText: t('sheets.predictionSell.quotes', 'Bid {{bid}} · Ask {{ask}}', {
                  bid: cents(book.bestBid),
                  ask: cents(book.bestAsk),
                }),
                onPress: () => sell.setActiveInput('limit'),
              }),
            ]
          : []
      }
      notices={notice ? [notice] : []}
      infoRows={[...getSaleRows(sale, Boolean(avgPrice), t), ...(sell.hasSeveralAccounts ? [account] : [])]}
      keyboard={{
        onKeyPress: sell.handleKeyPress,
        onDelete: sell.handleBackspace,
        presets: activeInput === 'limit' ? sell.limit.presets : sell.sharesPresets,
        inlinePresets: true,
        disabled: isPlacingOrder,
      }}
      swipeAction={swipeAction}
    />
  );
}

function useSellAction(sell: PredictionSellSheet, sale: DescribedSale, outcome: string): SwipeActionConfig {
  const { t } = useTranslation();
  const title = getActionLabel(sale, t);
  // The slider stays while its order is under way, whatever the book does meanwhile.
  if (sell.needsRiskAcknowledgment && !sell.isPlacingOrder) {
    return {
      title: t('sheets.predictionSell.action.acknowledge', 'I understand, continue'),
      presentation: 'action',
      onPress: sell.acknowledgeRisk,
    };
  }
  return {
    title,
    subtitle: getActionDetail(sale, { outcome, shares: sell.sharesToSell }, t),
    disabled: !sell.isSellReady && !sell.isPlacingOrder,
    onConfirm: sell.handleSwipeConfirm,
  };
}
