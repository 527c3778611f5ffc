import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import type { UpOrDownSide } from '@/core/rounds/round';
import { noteOwner } from '@/core/session/owner';
import { createPersonStore } from '@/core/stores/createStore';
import {
  MANAGED_ACCOUNT_ID,
  selectedPredictionTradingAccount,
  useLinkedPredictionAccountStore,
} from '@/core/trading/linked/linkedAccountStore';
import { isOnScreen } from '@/core/trading/orders/ordersOnScreen';
import { dropOpenOrder } from '@/core/trading/orders/placed/followOrders';
import { allowRepeat } from '@/core/trading/orders/placed/repeatedOrder';
import type { FillReceipt } from '@/core/trading/orders/unifiedOrder';
import { getOrderStore } from '@/core/trading/tradingStore';
import { refetchAfterOrder } from '@/features/trade/order/afterOrder';
import { applyBuyFillReceipt, applySellFillReceipt, readFill } from './fills';
import {
  clearPendingUpOrDownOrder,
  loadPendingUpOrDownOrder,
  type PendingUpOrDownOrder,
  savePendingUpOrDownOrder,
} from './pendingOrder';
import type { UpOrDownPosition } from './roundPositions';

/** What came of the last bet or sale. */
export interface UpOrDownTradeResult {
  /** The round. */
  slug: string;
  action: PendingUpOrDownOrder['action'];
  side: UpOrDownSide;
  orderId?: string;
  receipt?: FillReceipt;
  /** What is held after it; null when nothing is, or when that is not known. */
  position: UpOrDownPosition | null;
  /** Nothing was traded, and nothing will be. */
  failed?: boolean;
  /** Why, in the server's words. */
  reason?: string;
}

/** A holding as a fill left it, until the venue's list shows the fill. */
interface LocalHolding {
  position: UpOrDownPosition | null;
  sharesBefore: number;
  /** Milliseconds. */
  since: number;
}

interface RoundTradeState {
  /** The order whose outcome is open. Undefined until the device has been asked whether there is one. */
  pending: PendingUpOrDownOrder | null | undefined;
  /** A bet or a sale is on its way. It is set before the first wait, so a second tap always finds it. */
  submitting: PendingUpOrDownOrder['action'] | null;
  result: UpOrDownTradeResult | null;
  /** By token. */
  holdings: Readonly<Record<string, LocalHolding>>;
}

/** Shared by all round screens, and kept when they are left: an order goes on without them. */
export const useRoundTradeStore = createPersonStore<RoundTradeState>(() => ({
  pending: undefined,
  submitting: null,
  result: null,
  holdings: {},
}));

const { getState, setState } = useRoundTradeStore;

// What one account holds says nothing of another. An open order stays: it blocks them all.
useLinkedPredictionAccountStore.subscribe(({ tradingAccount }, before) => {
  if (tradingAccount?.accountId !== before.tradingAccount?.accountId)
    setState({ holdings: {}, result: null });
});

const currentTradingAccountId = (): string =>
  selectedPredictionTradingAccount()?.accountId ?? MANAGED_ACCOUNT_ID;

/** Asks the device for an order that was open when the app ended. Until then nothing can be traded. */
export async function restorePendingOrder(): Promise<void> {
  const owner = noteOwner();
  const pending = await loadPendingUpOrDownOrder();
  if (owner.isCurrent() && getState().pending === undefined) setState({ pending });
}

const report = (error: unknown) =>
  captureHandledError(error, { location: 'rounds.pendingOrder', level: 'warning', deduplicate: true });

/** For an order that may exist. It stays open on this screen even when the device can't save it. */
export function keepPendingOrder(pending: PendingUpOrDownOrder): void {
  setState({ pending });
  savePendingUpOrDownOrder(pending).catch(report);
}

export function dropPendingOrder(): void {
  const { pending } = getState();
  // The same bet once more is a new one, and must not be refused as this one's twin.
  const { inFlightOrders, removeInFlightOrder } = getOrderStore('polymarket').getState();
  for (const { key, marketId } of inFlightOrders.values()) {
    if (marketId === pending?.conditionId) removeInFlightOrder(key);
  }
  if (pending) allowRepeat(pending.orderId);
  setState({ pending: null });
  clearPendingUpOrDownOrder().catch(report);
}

/** For whoever leaves the round that shows it. */
export function dropResult(slug: string): void {
  if (getState().result?.slug === slug) setState({ result: null });
}

/** Ends an order with what the venue says of it. */
export function settleOrder(order: PendingUpOrDownOrder, receipt: FillReceipt): void {
  const { slug, action, side, tokenId, conditionId, outcomeIndex, orderId, baselineShares } = order;
  // What was held before the order: fresher figures may have the fill in them already.
  const held = order.baselinePosition ?? null;
  const bought = { side, tokenId, conditionId, outcomeIndex, marketSlug: slug, redeemable: false };
  const position =
    action === 'SELL' && held
      ? applySellFillReceipt(held, receipt)
      : applyBuyFillReceipt(held, bought, receipt);
  const isKnown = order.accountId === currentTradingAccountId() && baselineShares !== null;
  if (readFill(receipt) && isKnown) {
    setHolding(tokenId, { position, sharesBefore: baselineShares, since: Date.now() });
  }
  setState({
    result: { slug, action, side, orderId, receipt, position: isKnown ? position : null },
  });
  dropPendingOrder();
}

const isStillOpen = ({ idempotencyKey }: PendingUpOrDownOrder): boolean => {
  const { pending, submitting } = getState();
  return !submitting && pending?.idempotencyKey === idempotencyKey;
};

/** For a receipt that was looked for. It does nothing when the order has ended meanwhile: its fill counts once. */
export function settlePendingOrder(order: PendingUpOrDownOrder, receipt: FillReceipt): void {
  if (!isStillOpen(order)) return;
  const owner = noteOwner();
  // Its round shows the receipt, perhaps before the venue tells of the order. Elsewhere a toast is still to come.
  if (owner.subject && isOnScreen(order.orderId)) dropOpenOrder(owner.subject, order.orderId);
  settleOrder(order, receipt);
  refetchAfterOrder(owner);
}

/** For an order that was looked for, and of which nothing was traded. */
export function failPendingOrder(order: PendingUpOrDownOrder, reason: string): void {
  if (!isStillOpen(order)) return;
  const { slug, action, side, baselinePosition: position = null } = order;
  dropPendingOrder();
  setState({ result: { slug, action, side, position, failed: true, reason } });
}

function setHolding(tokenId: string, holding: LocalHolding): void {
  setState(({ holdings }) => ({ holdings: { ...holdings, [tokenId]: holding } }));
}

/** For a position that has been collected. The next list has the last word. */
export const forgetHolding = (tokenId: string): void =>
  setHolding(tokenId, { position: null, sharesBefore: Number.POSITIVE_INFINITY, since: Date.now() });

/** The venue's list follows within seconds. Later than this, it knows more than the fill. */
const LIST_LAG_MS = 60_000;

/** Lets go of the holdings whose fill a list, read since, has in it. `readAt` is in milliseconds. */
export function endListedHoldings(records: readonly PolymarketPositionRecord[], readAt: number): void {
  const { holdings } = getState();
  const open = Object.entries(holdings).filter(([tokenId, { position, sharesBefore, since }]) => {
    if (readAt <= since) return true;
    if (readAt - since > LIST_LAG_MS) return false;
    const listed = records.find((record) => record.tokenId === tokenId)?.size ?? 0;
    const sharesAfter = position?.shares ?? 0;
    // A fee can leave a little less than was filled, so the nearer figure counts.
    return Math.abs(listed - sharesAfter) >= Math.abs(listed - sharesBefore);
  });
  if (open.length < Object.keys(holdings).length) setState({ holdings: Object.fromEntries(open) });
}
