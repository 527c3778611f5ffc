import { getAppState } from '@/platform/appState';
import { isSignedInAs } from './buyer';
import { isConfirmedFill, type PredictionPurchaseAttempt } from './purchaseAttempt';
import { usePurchaseStore } from './purchaseStore';

/** A filled purchase, as the thesis composer starts from it. */
export interface ExecutedTrade {
  orderId?: string;
  orderHash: string;
  optimistic: {
    market: { conditionId: string; title: string; imageUrl?: string };
    thesis: { type: 'leaning_yes' | 'leaning_no'; label: string; outcomeLabel: string; entryPrice: number };
  };
}

let openComposer: ((trade: ExecutedTrade) => void) | undefined;

/** The shell hands over the way to the composer. Until then sharing is not offered. */
export function provideExecutionThesisComposer(open: typeof openComposer): void {
  openComposer = open;
}

export const hasExecutionThesisComposer = (): boolean => openComposer !== undefined;

export const openExecutionThesisComposer = (trade: ExecutedTrade): void => openComposer?.(trade);

export function canSharePurchase(attempt: PredictionPurchaseAttempt | undefined): boolean {
  if (!attempt?.status || !attempt.display || !attempt.shareAfterFill || attempt.shareHandled) return false;
  return attempt.terms.platform === 'polymarket' && isConfirmedFill(attempt.status);
}

/** Opens the composer for the account's filled purchase, once. */
export function sharePurchase(account: string): void {
  if (!openComposer || !isSignedInAs(account) || getAppState() === 'background') return;
  const { attempts, markShared } = usePurchaseStore.getState();
  const attempt = attempts[account];
  if (!attempt?.display || !canSharePurchase(attempt)) return;
  const { purchaseId, terms, display, status } = attempt;
  if (terms.target.kind === 'hip4_ioc') return;
  const isYes = terms.outcome === 'YES';
  const orderId = status?.result?.orderId;
  openComposer({
    ...(orderId && { orderId }),
    orderHash: terms.target.orderHash,
    optimistic: {
      market: { conditionId: terms.marketId, title: display.marketTitle, imageUrl: display.marketImageUrl },
      thesis: {
        type: isYes ? 'leaning_yes' : 'leaning_no',
        label: isYes ? 'Leaning Yes' : 'Leaning No',
        outcomeLabel: display.outcomeLabel,
        entryPrice: Number(status?.result?.averagePrice),
      },
    },
  });
  markShared(account, purchaseId);
}
