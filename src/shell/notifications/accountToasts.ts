import type { PolymarketUserOrder, PolymarketUserTrade } from '@/core/realtime/userChannel/userRecords';
import { openExecutionThesisComposer } from '@/features/social/thesis/thesisSessions';
import {
  showErrorToast,
  showInfoToast,
  showLoadingToast,
  showSuccessToast,
  showWarningToast,
} from '@/ui/feedback/showToast';

const sideLabel = (side: string) => (side === 'BUY' ? 'Buy' : 'Sell');
const centsLabel = (price: string) => `${Math.round(Number.parseFloat(price) * 100)}¢`;

/** One short notice for each new state of a trade. */
export function showTradeToast({ id, status, side, size, price, takerOrderId }: PolymarketUserTrade): void {
  const trade = `${sideLabel(side)} ${Number.parseFloat(size).toFixed(2)}`;
  const priced = `${trade} @ ${centsLabel(price)}`;
  const share = {
    label: 'Share thesis',
    onPress: () => openExecutionThesisComposer({ orderId: id, orderHash: takerOrderId }),
  };
  switch (status) {
    case 'MATCHED':
      showSuccessToast(`Order matched: ${priced}`, { duration: 3000 });
      break;
    case 'MINED':
      showLoadingToast(`Processing: ${priced}`, { duration: 2000 });
      break;
    case 'CONFIRMED':
      showSuccessToast(`Trade confirmed: ${priced}`, { duration: 4000, action: share, maxLines: 3 });
      break;
    case 'RETRYING':
      showWarningToast(`Retrying trade: ${trade}`, { duration: 3000 });
      break;
    case 'FAILED':
      showErrorToast(`Trade failed: ${priced}`, { duration: 5000 });
      break;
  }
}

export function showOrderToast({ type, side, price }: PolymarketUserOrder): void {
  const order = `${sideLabel(side)} @ ${centsLabel(price)}`;
  if (type === 'PLACEMENT') showInfoToast(`Order placed: ${order}`, { duration: 2000 });
  if (type === 'CANCELLATION') showInfoToast(`Order cancelled: ${order}`, { duration: 2000 });
}
