import type { Json } from '../../api.ts';
import { digest, stableId, textsOf } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { findToken } from '../../world/markets/world.ts';
import { hasHabit } from '../../world/money/habits.ts';
import { type Person, readAccessToken } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';
import { linkedAccountsOf } from '../../world/venue/linkedAccounts.ts';
import { type Fill, type Order, venueAccountOf, walletOf } from '../../world/venue/venueAccount.ts';
import type { LiveFamily } from './liveFamily.ts';

const MATCHED = { status: 'MATCHED', afterMs: 0 };
const CONFIRMED = { status: 'CONFIRMED', afterMs: 2500 };

/** Once it is confirmed, a trade is final. A try that fails on the way is told too, now and then after the one that works. */
function stagesOf(sandbox: Sandbox, hash: string) {
  if (hasHabit(sandbox, 'trade-fails-at-first', hash)) {
    return [MATCHED, { status: 'FAILED', afterMs: 1000 }, CONFIRMED];
  }
  const isToldLate = hasHabit(sandbox, 'failed-try-told-late', hash);
  return [MATCHED, CONFIRMED, ...(isToldLate ? [{ status: 'FAILED', afterMs: 4000 }] : [])];
}

const stageOf = (sandbox: Sandbox, { at, hash }: Fill): number =>
  stagesOf(sandbox, hash).findLastIndex(({ afterMs }) => sandbox.now() - at >= afterMs);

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

/** The venue names accounts by keys that say nothing outside of it. */
const keyOf = (...names: string[]): string => stableId('venue key', ...names);

const exact = (figure: number): string => String(Number(figure.toFixed(6)));

/** A person's own trades and orders on the venue, for whoever shows their token. */
export const userFeed: LiveFamily = (sandbox, { send, onTick }) => {
  const accounts = new Map<string, Followed>();

  const conditionOf = (tokenId: string) => findToken(sandbox, tokenId)?.market.conditionId ?? '';
  const outcomeOf = (tokenId: string) => {
    const place = findToken(sandbox, tokenId);
    return place?.market.outcomes[place.outcome];
  };
  const otherToken = (tokenId: string) =>
    findToken(sandbox, tokenId)?.market.tokenIds.find((one) => one !== tokenId) ?? '';

  /** One order out of the book, and how much of it a trade has taken. */
  const makerRecord = (
    { tokenId, shares, price }: Pick<Fill, 'tokenId' | 'shares' | 'price'>,
    owner: string,
    wallet: string,
    orderId: string,
  ): Json => {
    const record: Json = {
      asset_id: tokenId,
      matched_amount: exact(shares),
      order_id: orderId,
      outcome: outcomeOf(tokenId),
      owner,
      maker_address: wallet,
      price: exact(price),
    };
    return withGaps(record, orderId, { maker_address: undefined });
  };

  /** Whose order it was that the fill took from: it sold the same shares, or bought the other outcome's. */
  function strangersPart({
    hash,
    tokenId,
    price,
    shares,
  }: Pick<Fill, 'hash' | 'tokenId' | 'price' | 'shares'>) {
    const part = { tokenId: otherToken(tokenId), shares, price: 1 - price };
    const wallet = `0x${digest('maker’s wallet', hash).slice(0, 40)}`;
    return makerRecord(part, keyOf('maker', hash), wallet, `0x${digest('maker', hash)}`);
  }

  /**
   * A trade as the venue tells it to everybody who has a part in it: whole, and in the words of its taker, whose it is called
   * also where it is told to a maker. What rested in the book is in the list of makers.
   */
  function tradeRecord(holder: string, fills: readonly [Fill, ...Fill[]], order: Order | undefined): Json {
    const [fill] = fills;
    const { hash, at, taker } = fill;
    const owner = taker ? keyOf('taker', taker.id) : keyOf(holder);
    const tokenId = taker
      ? (findToken(sandbox, fill.tokenId)?.market.tokenIds[taker.outcome] ?? '')
      : fill.tokenId;
    const { side, price, shares } = taker ?? fill;
    const own = taker
      ? fills.map((one) => makerRecord(one, keyOf(holder), walletOf(sandbox, holder), one.order?.id ?? ''))
      : [];
    const rest = shares - (taker ? fills.reduce((sum, one) => sum + one.shares, 0) : 0);
    const record: Json = {
      id: hash,
      asset_id: tokenId,
      market: conditionOf(tokenId),
      side,
      price: exact(price),
      size: exact(shares),
      timestamp: String(at),
      outcome: outcomeOf(tokenId),
      owner,
      trade_owner: owner,
      trader_side: taker ? 'MAKER' : 'TAKER',
      taker_order_id: taker ? `0x${digest('taker', taker.id)}` : order?.id,
      maker_orders: [...(rest > 0 ? [strangersPart({ hash, tokenId, price, shares: rest })] : []), ...own],
    };
    return withGaps(record, hash, { trader_side: undefined });
  }

  function orderRecord(holder: string, order: Order): Json {
    return {
      id: order.id,
      asset_id: order.tokenId,
      market: conditionOf(order.tokenId),
      side: order.side,
      price: String(order.price),
      original_size: String(order.shares),
      size_matched: String(order.filled),
      outcome: outcomeOf(order.tokenId),
      owner: keyOf(holder),
      order_owner: keyOf(holder),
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
      const data = {
        ...orderRecord(followed.holder, order),
        type: before === undefined ? 'PLACEMENT' : changed,
      };
      send({ type: 'POLYMARKET_USER_ORDER', accountAddress: userId, data });
    }
    const traded = fills.filter((fill) => isWanted(fill) && fill.side !== 'REDEEM' && !fill.isMove);
    // One trade can take from several of the person's orders.
    for (const [hash, [fill, ...others]] of Map.groupBy(traded, (one) => one.hash)) {
      if (!fill) continue;
      const order =
        fill.order ?? orders.find((one) => one.tokenId === fill.tokenId && one.createdAt <= fill.at);
      const reached = stageOf(sandbox, fill);
      for (let stage = (followed.trades.get(hash) ?? -1) + 1; stage <= reached; stage++) {
        const data = {
          ...tradeRecord(followed.holder, [fill, ...others], order),
          status: stagesOf(sandbox, hash)[stage]?.status,
        };
        send({ type: 'POLYMARKET_USER_TRADE', accountAddress: userId, data });
      }
      followed.trades.set(hash, reached);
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
