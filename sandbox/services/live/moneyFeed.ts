import { subscribeToMoney } from '../../world/money/steering.ts';
import { readAccessToken } from '../../world/people/people.ts';
import type { LiveFamily } from './liveFamily.ts';

/** The person's own updates: every new revision of a purchase or cash-out. One subscription for a connection. */
export const moneyFeed: LiveFamily = (sandbox, { send, onClose }) => {
  let end: (() => void) | undefined;
  const stop = () => {
    end?.();
    end = undefined;
  };
  onClose(stop);
  return {
    SUBSCRIBE_PREDICTION_PURCHASES({ token }) {
      stop();
      const subscriber = readAccessToken(sandbox, String(token))?.person;
      if (!subscriber) {
        send({ type: 'PREDICTION_PURCHASE_AUTH_REQUIRED' });
        return;
      }
      end = subscribeToMoney(sandbox, ({ personId, kind, id, revision }) => {
        if (personId !== subscriber.id) return;
        if (kind === 'purchase') send({ type: 'PREDICTION_PURCHASE_CHANGED', purchaseId: id, revision });
        else send({ type: 'CASH_OUT_CHANGED', cashOutId: id, revision });
      });
      send({ type: 'PREDICTION_PURCHASE_SUBSCRIBED' });
    },
    UNSUBSCRIBE_PREDICTION_PURCHASES: stop,
  };
};
