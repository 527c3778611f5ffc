import { providePredictionToasts } from '@/core/trading/notices/predictionToasts';
import { drawPredictionToast } from '@/features/trade/notices/PredictionToast';
import { showTradeToast } from '@/shell/notifications/accountToasts';
import { releaseAllToasts, useHeldToasts } from '@/ui/feedback/heldToasts';
import type { TradeEnd } from './submitTrade';
import { tellTradeEnd } from './tellTrade';
import type { TradeReview } from './tradeOrder';

jest.mock('@/frame/routes/thesisSessions', () => ({}));

const review = { order: { strategy: 'MARKET', outcomeIndex: 0 }, inputs: {} } as TradeReview;
const result = { orderId: '0xO1', orderHash: '0xO1' };
const order = { orderId: '0xO1', idempotencyKey: 'key', accountId: 'mpc' };

test.each<TradeEnd>([
  { kind: 'settled', outcome: 'filled', result },
  { kind: 'pending', order },
])(
  'what the venue says of an order takes the place of "submitted", which does not come back ($kind)',
  (end) => {
    providePredictionToasts(drawPredictionToast);
    tellTradeEnd(review, end, true);
    const [submitted] = useHeldToasts.getState();
    expect(submitted).toBeDefined();
    const trade = { orderId: '0xo1', side: 'BUY', size: '10', price: '0.41' };
    showTradeToast({ id: `trade-${end.kind}`, status: 'CONFIRMED' }, trade);
    expect(useHeldToasts.getState()).toEqual([expect.objectContaining({ duration: 4000 })]);
    // The answer to the order can come after the venue's word on it.
    tellTradeEnd(review, end, true);
    expect(useHeldToasts.getState()).toHaveLength(1);
    releaseAllToasts();
  },
);
