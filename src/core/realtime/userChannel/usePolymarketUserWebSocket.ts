import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { noteTrade } from '@/core/positions/freshTrades';
import { startUserChannel, type UserChannelRun, type UserChannelSubscription } from './userChannelRun';
import type { PolymarketUserOrder, PolymarketUserTrade } from './userRecords';

export { ACCOUNT_SYNC_MIN_INTERVAL_MS } from './userChannelRun';

export interface PolymarketUserWebSocketOptions {
  /** A linked account; without it the signed-in person's own one is meant. */
  account?: { accountId?: string; accountAddress: string };
  conditionIds: readonly string[];
  enabled?: boolean;
  /** The account should be read again from the server. */
  onAccountSync?: () => void;
  onTradeUpdate?: (trade: PolymarketUserTrade) => void;
  onTradeConfirmed?: (trade: PolymarketUserTrade) => void;
  onOrderUpdate?: (order: PolymarketUserOrder) => void;
}

export interface PolymarketUserWebSocket {
  isConnected: boolean;
  hasCredentials: boolean;
  /** Newest first, at most 20. */
  recentTrades: PolymarketUserTrade[];
  recentOrders: PolymarketUserOrder[];
  /** Sends the subscription again. */
  reconnect(): void;
}

interface Received {
  isConnected: boolean;
  recentTrades: PolymarketUserTrade[];
  recentOrders: PolymarketUserOrder[];
}

const NOTHING_YET: Received = { isConnected: false, recentTrades: [], recentOrders: [] };
const MOST_RECENT = 20;

const putFirst = <Item>(item: Item, items: readonly Item[]): Item[] => [item, ...items].slice(0, MOST_RECENT);

/** Follows the trades and orders of one prediction account while the caller is mounted. */
export function usePolymarketUserWebSocket(options: PolymarketUserWebSocketOptions): PolymarketUserWebSocket {
  const { account, conditionIds, enabled } = options;
  const { user } = useAuth();
  const [received, setReceived] = useState(NOTHING_YET);
  const run = useRef<UserChannelRun | undefined>(undefined);

  const tradeArrived = useEffectEvent((trade: PolymarketUserTrade) => {
    options.onTradeUpdate?.(trade);
    if (trade.status === 'CONFIRMED') options.onTradeConfirmed?.(trade);
  });
  const orderArrived = useEffectEvent((order: PolymarketUserOrder) => options.onOrderUpdate?.(order));
  const syncWanted = useEffectEvent(() => options.onAccountSync?.());

  const accountAddress = (account?.accountAddress || user?.polymarketProxyAddress)?.toLowerCase();
  // The same text is the same run. Another person is another one, even at the same address.
  const wanted =
    enabled !== false &&
    accountAddress &&
    JSON.stringify({
      accountAddress,
      accountId: account?.accountId,
      conditionIds: [...conditionIds].sort(),
      personId: user?.id,
    });

  useEffect(() => {
    setReceived(NOTHING_YET);
    if (!wanted) return;
    const started = startUserChannel(JSON.parse(wanted) as UserChannelSubscription, {
      onConnectionChange: (isConnected) =>
        setReceived((before) => (before.isConnected === isConnected ? before : { ...before, isConnected })),
      onTrade(trade) {
        // Whoever had an order in the book has traded the other outcome, perhaps.
        for (const { assetId, price } of [trade, ...trade.makerOrders]) {
          noteTrade(assetId, { conditionId: trade.market, price: Number(price) });
        }
        setReceived((before) => ({ ...before, recentTrades: putFirst(trade, before.recentTrades) }));
        tradeArrived(trade);
      },
      onOrder(order) {
        setReceived((before) => ({ ...before, recentOrders: putFirst(order, before.recentOrders) }));
        orderArrived(order);
      },
      onAccountSync: () => syncWanted(),
    });
    run.current = started;
    return () => {
      run.current = undefined;
      started.end();
    };
  }, [wanted]);

  return { ...received, hasCredentials: received.isConnected, reconnect: () => run.current?.subscribe() };
}
