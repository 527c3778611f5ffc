import type { Sandbox } from '../../sandbox.ts';
import {
  type Abstraction,
  type Agent,
  accountAt,
  BUILDER,
  type Holding,
  type OrderTerms,
  openOrdersOf,
} from './accounts.ts';
import { abs, text, units, valueAt } from './amounts.ts';
import { holdOn } from './balances.ts';
import { bookFor, markOf } from './books.ts';
import { type Market, marketByCoin, marketByToken } from './markets.ts';
import { catchUp, closeOrder } from './orders.ts';

/** Accounts as tests and levers look at them and set them up. Amounts are decimal text. */

export interface Arrangement {
  spot?: string;
  perps?: string;
  /** By name: "HYPE", "+3010" for shares, "o42" for what a settled outcome left. */
  tokens?: Record<string, string>;
  /** By coin; below zero for a short one. */
  positions?: Record<string, string>;
  abstraction?: Abstraction;
  dexAbstraction?: boolean | null;
  referrer?: string | null;
  owesDollar?: boolean;
  /** What the app's builder may charge, in tenths of a basis point. */
  builderFee?: number;
  agent?: Pick<Agent, 'address'> & Partial<Agent>;
}

/** Sets what is given and leaves the rest. Tokens and positions count as entered at today's price. */
export function arrangeAccount(sandbox: Sandbox, address: string, arrangement: Arrangement): void {
  const account = accountAt(sandbox, address);
  const { spot, perps, tokens = {}, positions = {}, builderFee, agent, ...settings } = arrangement;
  const hold = <Key>(holdings: Map<Key, Holding>, key: Key, amount: string, market?: Market) => {
    const size = units(amount);
    if (size === 0n) holdings.delete(key);
    else holdings.set(key, { size, cost: market ? valueAt(markOf(sandbox, market), abs(size)) : 0n });
  };
  Object.assign(account, settings);
  if (spot !== undefined) account.usdc.spot = units(spot);
  if (perps !== undefined) account.usdc[''] = units(perps);
  if (account.usdc.spot + account.usdc[''] > 0n) account.isFunded = true;
  for (const [token, amount] of Object.entries(tokens)) {
    hold(account.tokens, token, amount, marketByToken(sandbox, token));
  }
  for (const [coin, amount] of Object.entries(positions)) {
    const market = marketByCoin(sandbox, coin);
    if (market?.kind !== 'perp') throw new Error(`There is no perp ${coin}`);
    hold(account.positions, market, amount, market);
  }
  if (builderFee !== undefined) account.builderFees.set(BUILDER.address, builderFee);
  if (agent) {
    const added = { name: 'Test', validUntil: null, ...agent, address: agent.address.toLowerCase() };
    account.agents = [...account.agents.filter((other) => other.address !== added.address), added];
  }
}

export function viewAccount(sandbox: Sandbox, address: string) {
  const account = catchUp(sandbox, accountAt(sandbox, address));
  const { usdc, abstraction, dexAbstraction, referrer } = account;
  const deal = ({ oid, market, isBuy, price, size }: { oid: number } & Omit<OrderTerms, 'tif'>) => ({
    oid,
    coin: market.coin,
    isBuy,
    price: text(price),
    size: text(size),
  });
  return {
    spot: text(usdc.spot),
    hold: text(holdOn(account, 'USDC')),
    perps: text(usdc['']),
    tokens: Object.fromEntries([...account.tokens].map(([token, { size }]) => [token, text(size)])),
    positions: Object.fromEntries([...account.positions].map(([{ coin }, { size }]) => [coin, text(size)])),
    agents: account.agents.map((agent) => ({ ...agent })),
    builderFee: account.builderFees.get(BUILDER.address) ?? 0,
    abstraction,
    dexAbstraction,
    referrer,
    openOrders: openOrdersOf(account).map((order) => deal({ ...order, size: order.left })),
    fills: account.fills.map(deal),
  };
}

/** A side of an outcome that takes orders. The usual one has weeks to run, at about even odds. */
export function tradingOutcome(sandbox: Sandbox, side: 0 | 1 = 0, outcomeId = 301) {
  const market = marketByCoin(sandbox, `#${outcomeId}${side}`);
  const { bids: [bid] = [], asks: [ask] = [] } = market ? bookFor(sandbox, market) : {};
  if (market?.kind !== 'outcome' || !bid || !ask) throw new Error(`Outcome ${outcomeId} does not trade`);
  const { asset, coin, token } = market;
  return { outcomeId, asset, coin, token, bid: text(bid.price), ask: text(ask.price) };
}

/** Lets every agent of the account run out, now or soon. */
export function expireAgents(sandbox: Sandbox, address: string, inMs = 0): void {
  for (const agent of accountAt(sandbox, address).agents) agent.validUntil = sandbox.now() + inMs;
}

/** Takes all money away: the account is like one that never had any. */
export function emptyAccount(sandbox: Sandbox, address: string): void {
  const account = accountAt(sandbox, address);
  for (const order of openOrdersOf(account)) closeOrder(sandbox, order, 'canceled');
  account.usdc = { spot: 0n, '': 0n, xyz: 0n };
  account.tokens.clear();
  account.positions.clear();
  account.isFunded = false;
}
