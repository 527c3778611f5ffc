/*
 * Passes one person's purchase, cash-out and bridge changes on to their socket. Subscribing turns
 * the access token into a person once, then listens to money changes and keeps those with that
 * person's id. The function in `end` stops the listening, and is shared by subscribing again,
 * unsubscribing and closing.
 */
import { subscribeToMoney } from '../../world/money/steering.ts';
import { readAccessToken } from '../../world/people/people.ts';
import type { LiveFamily } from './liveFamily.ts';

/** The person's own updates: every change of a purchase, a cash-out or a bridge. One subscription for a connection. */
export const moneyFeed: LiveFamily = (sandbox, { send, onClose }) => {
  let end: (() => void) | undefined;
  const stop = () => {
    end?.();
    // Cleared so that a second stop does nothing.
    end = undefined;
  };
  onClose(stop);
  return {
    SUBSCRIBE_PREDICTION_PURCHASES({ token }) {
      // Comes before the token is read, so a token that names nobody also ends the earlier
      // subscription.
      stop();
      const subscriber = readAccessToken(sandbox, String(token))?.person;
      if (!subscriber) {
        send({ type: 'PREDICTION_PURCHASE_AUTH_REQUIRED' });
        return;
      }
      end = subscribeToMoney(sandbox, ({ personId, id, ...change }) => {
        if (personId !== subscriber.id) return;
        if (change.kind === 'bridge') {
          send({ type: 'BRIDGE_STATUS_CHANGED', requestId: id, status: change.status });
        } else {
          const { kind, revision } = change;
          if (kind === 'purchase') send({ type: 'PREDICTION_PURCHASE_CHANGED', purchaseId: id, revision });
          else send({ type: 'CASH_OUT_CHANGED', cashOutId: id, revision });
        }
      });
      send({ type: 'PREDICTION_PURCHASE_SUBSCRIBED' });
    },
    UNSUBSCRIBE_PREDICTION_PURCHASES: stop,
  };
};
