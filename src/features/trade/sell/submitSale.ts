import { track, trackFlowStep } from '@/core/analytics';
import { OrderSide } from '@/core/chains/venue/polymarket';
import { showPredictionErrorToast } from '@/core/trading/notices/predictionToasts';
import { t } from '@/ui/language';
import { tellAcceptedOrder } from '../notices/tellAcceptedOrder';
import type { OrderMode } from '../order/orderControls';
import { resolveOutcomeIndex } from '../order/outcomeIndex';
import { type OrderEnd, type OrderFailure, type OrderSender, sendOrder } from '../order/sendOrder';
import type { PredictionSellInputActionPayload } from '../predictionSell';

/** The sale as it was on screen at the slide. */
interface Sale {
  position: PredictionSellInputActionPayload;
  mode: OrderMode;
  shares: number;
  price: number;
  isPriceSuggested: boolean;
  effectiveSellPrice?: number;
}

export const SELL_FLOW = 'prediction_sell';

/** What every event of the flow says about the position. */
export function describePosition(position: PredictionSellInputActionPayload) {
  const { platform = 'polymarket', conditionId, tokenId, outcomeLabel } = position;
  return {
    feature: 'predict',
    platform,
    market_id: conditionId || null,
    condition_id: conditionId || null,
    token_id: tokenId,
    outcome_label: outcomeLabel,
  };
}

/** Sends the sale, and tells the person what came of it. Never throws. */
export async function submitSale(sale: Sale, sender: OrderSender): Promise<OrderEnd> {
  const { position, mode, shares, price, isPriceSuggested } = sale;
  const { conditionId, tokenId } = position;
  const facts = { ...describePosition(position), sell_mode: mode };
  void trackFlowStep(SELL_FLOW, 'order_submitted', {
    ...facts,
    has_shares: shares > 0,
    effective_price: sale.effectiveSellPrice,
  });
  const end = await sendOrder(
    {
      marketId: conditionId || tokenId,
      conditionId,
      outcomeTokenId: tokenId,
      side: OrderSide.SELL,
      findOutcomeIndex: () => resolveOutcomeIndex(position),
      size: shares,
      price,
      strategy: mode === 'limit' ? 'LIMIT' : 'MARKET',
      isPriceSuggested,
    },
    sender,
  );

  if (end.kind === 'accepted') {
    const { orderId, orderHash } = end.result;
    const order_id = orderId || orderHash || null;
    tellAcceptedOrder(
      {
        isBuy: false,
        outcomeLabel: position.outcomeLabel,
        marketTitle: position.eventTitle,
        mode,
        isLinked: sender.isLinked,
        submitted: t('sheets.predictionSell.tradeSubmitted', 'Sell order submitted'),
      },
      end,
    );
    void track('flow_submitted', { flow: SELL_FLOW, outcome: 'submitted', ...facts, order_id });
  } else if (end.kind === 'failed') {
    const { message, detail } = wordFailure(end, mode);
    const reason = end.cause === 'liquidity' ? 'liquidity' : 'order_failed';
    void track('flow_failed', { flow: SELL_FLOW, ...facts, reason, error: message });
    showPredictionErrorToast(message, detail);
  }
  return end;
}

function wordFailure({ cause, message, detail }: OrderFailure, mode: OrderMode) {
  if (cause === 'liquidity' && mode === 'market') {
    return {
      message: t('sheets.predictionSell.errors.couldNotFill', 'Your order could not be filled'),
      detail: t(
        'sheets.predictionSell.errors.notEnoughBuyers',
        'There are not enough buyers at this price. Try a limit order.',
      ),
    };
  }
  return { message: message ?? t('sheets.predictionSell.errors.orderFailed', 'Order failed'), detail };
}
