import type { OwnPart } from '@/core/realtime/userChannel/ownPart';
import type { PolymarketUserOrder, PolymarketUserTrade } from '@/core/realtime/userChannel/userRecords';
import { openExecutionThesisComposer } from '@/frame/routes/thesisSessions';
import {
  showErrorToast,
  showInfoToast,
  showLoadingToast,
  showSuccessToast,
  showWarningToast,
} from '@/ui/feedback/showToast';

const sideLabel = (side: string) => (side === 'BUY' ? 'Buy' : 'Sell');

/** "Order matched: Buy 12.50 @ 63¢". What nobody knows is left out. */
function tell(event: string, { side, size, price }: OwnPart): string {
  const [shares, cents] = [Number(size), Math.round(Number(price) * 100)];
  const trade = [
    side && sideLabel(side),
    Number.isFinite(shares) && shares.toFixed(2),
    Number.isFinite(cents) && `@ ${cents}¢`,
  ]
    .filter(Boolean)
    .join(' ');
  return [event, trade].filter(Boolean).join(': ');
}

/** One short notice for each new state of a trade, of the person's own part in it. */
export function showTradeToast(
  { id, status }: Pick<PolymarketUserTrade, 'id' | 'status'>,
  own: OwnPart,
): void {
  const share = own.orderId && {
    label: 'Share thesis',
    onPress: () => openExecutionThesisComposer({ orderId: id, orderHash: own.orderId }),
  };
  switch (status) {
    case 'MATCHED':
      showSuccessToast(tell('Order matched', own), { duration: 3000 });
      break;
    case 'MINED':
      showLoadingToast(tell('Processing', own), { duration: 2000 });
      break;
    case 'CONFIRMED':
      showSuccessToast(tell('Trade confirmed', own), {
        duration: 4000,
        action: share || undefined,
        maxLines: 3,
      });
      break;
    case 'RETRYING':
      showWarningToast(tell('Retrying trade', { ...own, price: undefined }), { duration: 3000 });
      break;
    case 'FAILED':
      showErrorToast(tell('Trade failed', own), { duration: 5000 });
      break;
  }
}

export function showOrderToast({ type, side, price }: PolymarketUserOrder): void {
  if (type === 'PLACEMENT') showInfoToast(tell('Order placed', { side, price }), { duration: 2000 });
  if (type === 'CANCELLATION') showInfoToast(tell('Order cancelled', { side, price }), { duration: 2000 });
}
