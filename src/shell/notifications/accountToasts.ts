import { formatPaidCents } from '@/core/figures';
import type { OwnPart } from '@/core/realtime/userChannel/ownPart';
import type { PolymarketUserOrder, PolymarketUserTrade } from '@/core/realtime/userChannel/userRecords';
import { nameOrderNotice } from '@/core/trading/notices/orderNotices';
import { openExecutionThesisComposer } from '@/frame/routes/thesisSessions';
import {
  showErrorToast,
  showInfoToast,
  showLoadingToast,
  showSuccessToast,
  showWarningToast,
} from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { noteProgress } from './orderProgress';

const sideLabel = (side: string) =>
  side === 'BUY' ? t('hip4.activity.buy', 'Buy') : t('hip4.activity.sell', 'Sell');

/** "Order matched: Buy 12.50 @ 63¢". What nobody knows is left out. */
function tell(event: string, { side, size, price }: OwnPart): string {
  const [shares, paid] = [Number(size), Number(price)];
  const trade = [
    side && sideLabel(side),
    Number.isFinite(shares) && shares.toFixed(2),
    Number.isFinite(paid) && `@ ${formatPaidCents(paid)}`,
  ]
    .filter(Boolean)
    .join(' ');
  return [event, trade].filter(Boolean).join(': ');
}

/** Tells each new state of a trade, of the person's own part in it. For one order it is one notice, which goes forward. */
export function showTradeToast(trade: Pick<PolymarketUserTrade, 'id' | 'status'>, part: OwnPart): void {
  const { id: tradeId, status } = trade;
  const own = noteProgress(trade, part, Date.now());
  if (!own) return;
  const id = nameOrderNotice(own.orderId || tradeId);
  const step = { id, isInterim: true, isNews: true };
  const share = own.orderId && {
    label: t('purchase.shareThesis', 'Share thesis'),
    onPress: () => openExecutionThesisComposer({ orderId: tradeId, orderHash: own.orderId }),
  };
  switch (status) {
    case 'MATCHED':
      showSuccessToast(tell(t('purchase.matched', 'Order matched'), own), { ...step, duration: 3000 });
      break;
    case 'MINED':
      showLoadingToast(tell(t('deposit.status.processing', 'Processing'), own), { ...step, duration: 2000 });
      break;
    case 'CONFIRMED':
      showSuccessToast(tell(t('upOrDown.pending.confirmed', 'Trade confirmed'), own), {
        id,
        duration: 4000,
        action: share || undefined,
        maxLines: 3,
      });
      break;
    case 'RETRYING':
      showWarningToast(tell(t('trade.notice.retrying', 'Retrying trade'), { ...own, price: undefined }), {
        ...step,
        duration: 3000,
      });
      break;
    case 'FAILED':
      // Other trades of the same order may be confirmed.
      showErrorToast(tell(t('trade.notice.tradeFailed', 'Trade failed'), own), {
        id: `${id}-failed`,
        isNews: true,
        duration: 5000,
      });
      break;
  }
}

export function showOrderToast({ id, type, side, price }: PolymarketUserOrder): void {
  const notice = { id: nameOrderNotice(id), isNews: true, duration: 2000 };
  if (type === 'PLACEMENT')
    showInfoToast(tell(t('history.action.placed', 'Order placed'), { side, price }), notice);
  if (type === 'CANCELLATION')
    showInfoToast(tell(t('trade.status.cancelled', 'Order cancelled'), { side, price }), notice);
}
