import * as v from 'valibot';
import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { nuvraTransport, type TransportMessage } from '../NuvraTransport';
import { PolymarketUserOrder, PolymarketUserTrade } from './userRecords';

export interface UserChannelSubscription {
  /** In lower case; it names the account in every message, in both directions. */
  accountAddress: string;
  accountId?: string;
  /** Sorted. */
  conditionIds: readonly string[];
}

interface UserChannelEvents {
  onConnectionChange(isConnected: boolean): void;
  onTrade(trade: PolymarketUserTrade): void;
  onOrder(order: PolymarketUserOrder): void;
  /** The account may have changed unseen and should be read again. */
  onAccountSync(): void;
}

export interface UserChannelRun {
  /** Sends the subscription again. */
  subscribe(): void;
  end(): void;
}

export const ACCOUNT_SYNC_MIN_INTERVAL_MS = 30_000;
const RESUBSCRIBE_PERIOD_MS = 60_000;

/** Keeps one account subscribed until it is ended. */
export function startUserChannel(
  { accountAddress, accountId, conditionIds }: UserChannelSubscription,
  events: UserChannelEvents,
): UserChannelRun {
  // The token of whoever signs in next must never go out with this account, nor may they receive its messages.
  const owner = noteOwner();
  let isLive = true;
  let isAskingForToken = false;
  let hasAskedForSync = false;
  let lastSyncAt = Number.NEGATIVE_INFINITY;

  async function subscribe(): Promise<void> {
    if (!isLive || isAskingForToken || !nuvraTransport.isConnected()) return;
    isAskingForToken = true;
    try {
      const token = await getAccessToken();
      if (!isLive || !token || !owner.isCurrent() || !nuvraTransport.isConnected()) return;
      nuvraTransport.send({
        type: 'SUBSCRIBE_POLYMARKET_USER',
        token,
        userId: accountAddress,
        ...(accountId && { accountId }),
        conditionIds,
      });
    } catch {
      if (isLive) events.onConnectionChange(false);
    } finally {
      isAskingForToken = false;
    }
  }

  function syncWhenDue(): void {
    const now = Date.now();
    // The size of the distance: a clock that was put back must not hold the sync up until it has caught up.
    if (hasAskedForSync || Math.abs(now - lastSyncAt) < ACCOUNT_SYNC_MIN_INTERVAL_MS) return;
    hasAskedForSync = true;
    lastSyncAt = now;
    events.onAccountSync();
  }

  /** The server no longer vouches for the account: the next confirmation asks for a sync again. */
  function reset(): void {
    hasAskedForSync = false;
    events.onConnectionChange(false);
  }

  const receivers: Record<string, (message: TransportMessage) => void> = {
    POLYMARKET_USER_STATUS({ connected }) {
      if (connected !== true) reset();
      else {
        events.onConnectionChange(true);
        syncWhenDue();
      }
    },
    POLYMARKET_SUBSCRIPTION_CONFIRMED({ channel }) {
      if (channel === 'USER') syncWhenDue();
    },
    POLYMARKET_SUBSCRIPTION_ERROR: reset,
    POLYMARKET_USER_TRADE({ data }) {
      const trade = v.safeParse(PolymarketUserTrade, data);
      if (trade.success) events.onTrade(trade.output);
    },
    POLYMARKET_USER_ORDER({ data }) {
      const order = v.safeParse(PolymarketUserOrder, data);
      if (order.success) events.onOrder(order.output);
    },
  };

  const releases = [
    nuvraTransport.onMessage(Object.keys(receivers), (message) => {
      const account = String(message.accountAddress ?? message.userId).toLowerCase();
      if (account === accountAddress && owner.isCurrent()) receivers[message.type]?.(message);
    }),
    nuvraTransport.onConnected(() => {
      reset();
      void subscribe();
    }),
    nuvraTransport.onDisconnected(reset),
  ];
  const timer = setInterval(() => void subscribe(), RESUBSCRIBE_PERIOD_MS);
  void subscribe();

  return {
    subscribe: () => void subscribe(),
    end() {
      isLive = false;
      clearInterval(timer);
      if (nuvraTransport.isConnected()) {
        nuvraTransport.send({ type: 'UNSUBSCRIBE_POLYMARKET_USER', userId: accountAddress });
      }
      for (const release of releases) release();
    },
  };
}
