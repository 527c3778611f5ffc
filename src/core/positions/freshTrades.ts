import * as v from 'valibot';
import { getShareKind } from '@/core/chains/venue/polymarket';
import { validValues } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { createPersonStore } from '@/core/stores/createStore';
import { type PolymarketPositionRecord, SMALLEST_POSITION, withFigures } from './positionRecords';
import { isFreshTrade, lookUpShares } from './sharesOnChain';

/**
 * Until the venue's lists have heard of a trade, the chain says how many shares there are: what was bought would be missing, and
 * what was sold would be offered once more.
 */

const Fill = v.object({
  /** The order, or the purchase. */
  id: v.string(),
  /** Less than nothing when they were sold. */
  shares: v.number(),
  dollars: v.number(),
});
type Fill = v.InferOutput<typeof Fill>;

const Trade = v.object({
  /** The market's; a new position is named by it. */
  conditionId: v.string(),
  /** What a share went for, as far as anybody has said. */
  price: v.optional(v.number()),
  /** In their order. */
  fills: v.array(Fill),
  /** Milliseconds, by the server's clock. */
  at: v.number(),
});
type Trade = v.InferOutput<typeof Trade>;

/** An order that rests in the book. */
const RestingOrder = v.object({
  id: v.string(),
  tokenId: v.string(),
  conditionId: v.string(),
  price: v.number(),
  filled: v.number(),
});
export type RestingOrder = v.InferOutput<typeof RestingOrder>;

interface FreshTrades {
  /** By the outcome's token. */
  trades: Readonly<Record<string, Trade>>;
  /** As the account's list had them last, by its id. */
  resting: Readonly<Record<string, readonly RestingOrder[]>>;
}

/** The app can be closed before the list has heard. */
const useFreshTrades = createPersonStore<FreshTrades>(() => ({ trades: {}, resting: {} }), {
  name: 'prediction-fresh-trades',
  pick: ({ trades, resting }) => ({ trades, resting }),
  schema: v.object({
    trades: validValues(Trade),
    resting: v.optional(validValues(v.array(RestingOrder)), {}),
  }),
});

const readTrades = (): [tokenId: string, trade: Trade][] =>
  Object.entries(useFreshTrades.getState().trades).filter(([, trade]) => isFreshTrade(trade));

interface TradeNews {
  conditionId?: string | undefined;
  price?: number | undefined;
  fill?: Fill;
  /** Default: now. */
  at?: number | undefined;
}

/** For an order that may trade, and for every trade that somebody tells of, also once more. */
export function noteTrade(tokenId: string, { conditionId, price, fill, at = serverNow() }: TradeNews): void {
  // Other venues have other names, and combos a list of their own.
  if (!/^\d+$/.test(tokenId) || getShareKind(tokenId) === 'combo' || !isFreshTrade({ at })) return;
  const trades = Object.fromEntries(readTrades());
  const before = trades[tokenId] ?? { conditionId: '', fills: [], at };
  const isKnown = before.fills.some(({ id }) => id === fill?.id);
  trades[tokenId] = {
    conditionId: conditionId || before.conditionId,
    price: price || before.price,
    fills: fill && !isKnown ? [...before.fills, fill] : before.fills,
    at: Math.max(at, before.at),
  };
  useFreshTrades.setState({ trades });
}

type Amount = number | string | null;

interface TradedOrder {
  orderId: string;
  tokenId: string;
  /** 0 buys, 1 sells. */
  side: 0 | 1;
  conditionId?: string;
  /** Default: now. */
  at?: number;
}

/** What an order has traded, as soon as that is known. */
export function noteOrderFill(
  { orderId: id, tokenId, side, conditionId, at }: TradedOrder,
  { filledShares, filledNotionalUsd }: { filledShares?: Amount; filledNotionalUsd?: Amount } = {},
): void {
  const [shares, dollars] = [Number(filledShares), Number(filledNotionalUsd)];
  if (!(shares > 0)) return;
  const fill = dollars > 0 ? { id, shares: side === 1 ? -shares : shares, dollars } : undefined;
  noteTrade(tokenId, { conditionId, at, ...(fill && { fill, price: dollars / shares }) });
}

/** For an order that no list has named yet. */
export function noteRestingOrder(accountId: string, order: RestingOrder): void {
  const { resting } = useFreshTrades.getState();
  useFreshTrades.setState({ resting: { ...resting, [accountId]: [...(resting[accountId] ?? []), order] } });
}

/** Whoever has more orders leave the book at once has cancelled them. Each is a question to the chain, with every list. */
const MOST_TRADED = 10;

/**
 * For every list of an account's open orders: they also trade while the app is closed, and nobody tells of that later. Says whether
 * any may have. One that was cancelled has left the list, too; the chain then tells of as many shares as before.
 */
export function noteRestingOrders(accountId: string, orders: readonly RestingOrder[]): boolean {
  const { resting } = useFreshTrades.getState();
  const traded = (resting[accountId] ?? []).filter(
    ({ id, filled }) => !orders.some((order) => order.id === id && order.filled <= filled),
  );
  const known = new Map(readTrades());
  for (const { tokenId, conditionId, price } of traded.slice(0, MOST_TRADED)) {
    const before = known.get(tokenId);
    // What was bought a moment ago is not worth what a cancelled order has offered. Without fills, it was others who paid that price.
    noteTrade(tokenId, { conditionId, price: before?.fills.length ? before.price : price });
  }
  useFreshTrades.setState({ resting: { ...resting, [accountId]: orders } });
  return traded.length > 0;
}

/** The list of what a wallet holds, with the shares that were traded lately as the chain has them. */
export async function withFreshTrades(
  wallet: string,
  records: PolymarketPositionRecord[],
): Promise<PolymarketPositionRecord[]> {
  const held = await Promise.all(
    readTrades().map(async ([tokenId, trade]) => ({
      tokenId,
      trade,
      shares: await lookUpShares(wallet, tokenId, trade.at),
    })),
  );
  return held.reduce(layShares, records);
}

interface Holding {
  tokenId: string;
  trade: Trade;
  shares: number | undefined;
}

function layShares(records: PolymarketPositionRecord[], holding: Holding) {
  const { tokenId, trade, shares } = holding;
  const listed = records.find((record) => record.tokenId === tokenId) ?? findNameless(records, holding);
  const { size = 0, initialValue = listed ? undefined : 0 } = listed ?? {};
  if (shares === undefined || Math.abs(size - shares) < SMALLEST_POSITION) return records;
  const others = records.filter((record) => record !== listed);
  if (shares < SMALLEST_POSITION) return others;
  const { conditionId, fills, price = listed?.currentPrice } = trade;
  // Nobody could tell what it is.
  if (!listed && !conditionId) return records;
  const unheard = findUnheard(fills, shares - size, price);
  const cost =
    initialValue === undefined ? undefined : addUp({ shares: size, dollars: initialValue }, unheard);
  const figures = { size: shares, initialValue: cost, value: undefined, pnl: undefined };
  const avgPrice = cost === undefined ? listed?.avgPrice : undefined;
  return [
    ...others,
    withFigures({ conditionId, currentPrice: price, ...listed, tokenId, ...figures, avgPrice }),
  ];
}

/**
 * The list can leave out the token's id. Such a record is of the same shares if it has as many, or as many as there were before the
 * latest fills.
 */
const findNameless = (
  records: readonly PolymarketPositionRecord[],
  { trade: { conditionId, fills }, shares = 0 }: Holding,
) =>
  records.find(({ tokenId, conditionId: market, size = 0 }) => {
    if (tokenId || !market || market.toLowerCase() !== conditionId.toLowerCase()) return false;
    if (Math.abs(size - shares) < SMALLEST_POSITION) return true;
    // A part that no known fill explains comes without an id.
    return findUnheard(fills, shares - size).every((fill) => 'id' in fill);
  });

/** Of what was bought, a fee can have taken a little. */
const MOST_FEE = 0.1;

/** The latest fills that make the difference between the list and the chain. */
function findUnheard(
  fills: readonly Fill[],
  difference: number,
  price = Number.NaN,
): readonly Omit<Fill, 'id'>[] {
  let known: readonly Omit<Fill, 'id'>[] = [];
  let rest = difference;
  for (let count = 1; count <= fills.length; count += 1) {
    const latest = fills.slice(-count);
    const sum = latest.reduce((shares, fill) => shares + fill.shares, 0);
    const most = Math.max(...latest.map(({ shares }) => Math.abs(shares)));
    if (Math.abs(sum - difference) <= most * MOST_FEE) return latest;
    if (sum > 0 && sum < difference) [known, rest] = [latest, difference - sum];
  }
  // An order that rested has bought the others, and nobody has told of its fill.
  return [...known, { shares: rest, dollars: rest * price }];
}

/** What the shares have cost: a sale takes its part of it. Undefined when nobody can tell. */
function addUp(held: Omit<Fill, 'id'>, fills: readonly Omit<Fill, 'id'>[]): number | undefined {
  let { shares, dollars } = held;
  for (const fill of fills) {
    dollars += fill.shares < 0 ? (dollars * fill.shares) / shares : fill.dollars;
    shares += fill.shares;
  }
  return Number.isFinite(dollars) ? dollars : undefined;
}
