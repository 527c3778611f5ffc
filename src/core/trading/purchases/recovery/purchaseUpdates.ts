import * as v from 'valibot';
import { nuvraTransport } from '@/core/realtime/NuvraTransport';
import { holdPrivateSubscription } from '@/core/realtime/privateSubscription';
import { PositiveWhole } from '@/core/schemas';

const Change = v.object({ purchaseId: v.string(), revision: PositiveWhole });

const MOST_REMEMBERED = 100;

/**
 * Calls `onChange` whenever a purchase may have moved on: the socket only signals, and the status is read over HTTP.
 * Returns what stops it.
 */
export function observePurchaseUpdates(onChange: () => void, onLive: (isLive: boolean) => void): () => void {
  const revisions = new Map<string, number>();
  const listeners = [
    nuvraTransport.onConnected(() => {
      revisions.clear();
      onChange();
    }),
    nuvraTransport.onDisconnected(() => onLive(false)),
    nuvraTransport.onMessage(['PREDICTION_PURCHASE_AUTH_REQUIRED'], () => onLive(false)),
    nuvraTransport.onMessage(['PREDICTION_PURCHASE_SUBSCRIBED'], () => {
      onLive(true);
      onChange();
    }),
    nuvraTransport.onMessage(['PREDICTION_PURCHASE_CHANGED'], (message) => {
      if (!v.is(Change, message) || message.revision <= (revisions.get(message.purchaseId) ?? 0)) return;
      if (revisions.size > MOST_REMEMBERED) revisions.clear();
      revisions.set(message.purchaseId, message.revision);
      onChange();
    }),
  ];
  const release = holdPrivateSubscription();
  return () => {
    release();
    for (const remove of listeners) remove();
  };
}
