import type { Json } from '../../api.ts';
import { textsOf } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { findToken } from '../../world/markets/world.ts';
import { type Person, readAccessToken } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';
import { linkedAccountsOf } from '../../world/venue/linkedAccounts.ts';
import { type Fill, type Order, venueAccountOf } from '../../world/venue/venueAccount.ts';
import type { LiveFamily } from './liveFamily.ts';

/** A trade is matched at once, then put on the chain, then final. */
const STAGES = [
  { status: 'MATCHED', afterMs: 0 },
  { status: 'MINED', afterMs: 1000 },
  { status: 'CONFIRMED', afterMs: 2500 },
] as const;

const stageOf = (sandbox: Sandbox, { at }: Fill): number =>
  STAGES.findLastIndex(({ afterMs }) => sandbox.now() - at >= afterMs);

interface Followed {
  holder: string;
  conditionIds: string[];
  /** How far each trade, by hash, and each order, by id, has been told. */
  trades: Map<string, number>;
  orders: Map<string, string>;
}

const stateOf = ({ status, filled }: Order) => `${status} ${filled}`;

/** The person's account at this address: the managed one, or the linked one with this id. */
function holderFor(sandbox: Sandbox, person: Person, address: string, accountId: unknown) {
  if (String(profileOf(sandbox, person).polymarketProxyAddress).toLowerCase() === address) return person.id;
  return linkedAccountsOf(sandbox, person.id).find(
    (one) => one.accountId === accountId && one.holder === address,
  )?.holder;
}

/** A person's own trades and orders on the venue, for whoever shows their token. */
export const userFeed: LiveFamily = (sandbox, { send, onTick }) => {
  const accounts = new Map<string, Followed>();

  const conditionOf = (tokenId: string) => findToken(sandbox, tokenId)?.market.conditionId ?? '';
  const outcomeOf = (tokenId: string) => {
    const place = findToken(sandbox, tokenId);
    return place?.market.outcomes[place.outcome];
  };

  function tradeRecord(userId: string, fill: Fill, order: Order | undefined): Json {
    return {
      id: fill.hash,
      asset_id: fill.tokenId,
      market: conditionOf(fill.tokenId),
      side: fill.side,
      price: String(fill.price),
      size: String(fill.shares),
      timestamp: String(fill.at),
      outcome: outcomeOf(fill.tokenId),
      owner: userId,
      trade_owner: userId,
      taker_order_id: order?.id,
      maker_orders: [],
    };
  }

  function orderRecord(userId: string, order: Order): Json {
    return {
      id: order.id,
      asset_id: order.tokenId,
      market: conditionOf(order.tokenId),
      side: order.side,
      price: String(order.price),
      original_size: String(order.shares),
      size_matched: String(order.filled),
      outcome: outcomeOf(order.tokenId),
      owner: userId,
      order_owner: userId,
      timestamp: String(sandbox.now()),
      associate_trades: [],
    };
  }

  function tellNews(userId: string, followed: Followed): void {
    const { orders, fills } = venueAccountOf(sandbox, followed.holder);
    const isWanted = ({ tokenId }: { tokenId: string }) =>
      followed.conditionIds.length === 0 || followed.conditionIds.includes(conditionOf(tokenId));

    for (const order of orders.filter(isWanted)) {
      const before = followed.orders.get(order.id);
      if (before === stateOf(order)) continue;
      followed.orders.set(order.id, stateOf(order));
      // What the book takes at once never rests in it: only its trades are told.
      if (before === undefined && order.status !== 'LIVE') continue;
      const changed = order.status === 'CANCELLED' ? 'CANCELLATION' : 'UPDATE';
      const data = { ...orderRecord(userId, order), type: before === undefined ? 'PLACEMENT' : changed };
      send({ type: 'POLYMARKET_USER_ORDER', accountAddress: userId, data });
    }
    for (const fill of fills.filter(isWanted)) {
      if (fill.side === 'REDEEM' || fill.isMove) continue;
      const order = orders.find((one) => one.tokenId === fill.tokenId && one.createdAt <= fill.at);
      const reached = stageOf(sandbox, fill);
      for (let stage = (followed.trades.get(fill.hash) ?? -1) + 1; stage <= reached; stage++) {
        const data = { ...tradeRecord(userId, fill, order), status: STAGES[stage]?.status };
        send({ type: 'POLYMARKET_USER_TRADE', accountAddress: userId, data });
      }
      followed.trades.set(fill.hash, reached);
    }
  }

  onTick(() => {
    for (const [userId, followed] of accounts) tellNews(userId, followed);
  });

  return {
    SUBSCRIBE_POLYMARKET_USER({ token, userId, accountId, conditionIds }) {
      const person = readAccessToken(sandbox, String(token))?.person;
      const account = String(userId).toLowerCase();
      const holder = person && holderFor(sandbox, person, account, accountId);
      if (!holder) {
        accounts.delete(account);
        send({ type: 'POLYMARKET_SUBSCRIPTION_ERROR', userId: account, error: 'Unauthorized' });
        return;
      }
      const { orders, fills } = venueAccountOf(sandbox, holder);
      const known = accounts.get(account);
      accounts.set(account, {
        holder,
        conditionIds: textsOf(conditionIds),
        // Only what happens from here on is sent.
        trades: known?.trades ?? new Map(fills.map((fill) => [fill.hash, stageOf(sandbox, fill)])),
        orders: known?.orders ?? new Map(orders.map((order) => [order.id, stateOf(order)])),
      });
      send({ type: 'POLYMARKET_SUBSCRIPTION_CONFIRMED', channel: 'USER', userId: account });
      send({ type: 'POLYMARKET_USER_STATUS', userId: account, connected: true });
    },
    UNSUBSCRIBE_POLYMARKET_USER({ userId }) {
      accounts.delete(String(userId).toLowerCase());
    },
  };
};
