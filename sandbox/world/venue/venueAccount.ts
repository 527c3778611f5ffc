import { digest, notFound, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { bookOf } from '../markets/quotes.ts';
import { findToken, isTrading, resolutionOf, type TokenPlace } from '../markets/world.ts';
import { credit, debit, predictionCash } from '../money/holdings.ts';

/** What a person has on the prediction venue: readiness, orders, outcome shares and their history. */

export interface Fill {
  at: number;
  side: 'BUY' | 'SELL' | 'REDEEM';
  tokenId: string;
  shares: number;
  price: number;
  hash: string;
}

export interface Order {
  id: string;
  tokenId: string;
  side: 'BUY' | 'SELL';
  price: number;
  shares: number;
  filled: number;
  status: 'LIVE' | 'MATCHED' | 'CANCELLED';
  createdAt: number;
}

export interface VenueAccount {
  isAuthorized: boolean;
  isDeployed: boolean;
  isApproved: boolean;
  orders: Order[];
  fills: Fill[];
}

const accounts = defineState(() => new Map<string, VenueAccount>());

export function venueAccountOf(sandbox: Sandbox, personId: string): VenueAccount {
  const known = accounts(sandbox).get(personId);
  if (known) return known;
  const fresh = { isAuthorized: false, isDeployed: false, isApproved: false, orders: [], fills: [] };
  accounts(sandbox).set(personId, fresh);
  return fresh;
}

export interface Position {
  tokenId: string;
  place: TokenPlace;
  shares: number;
  /** Dollars paid for the shares still held. */
  cost: number;
  bought: number;
  /** Dollars paid for all shares ever bought. */
  spent: number;
  realized: number;
  lastAt: number;
}

/** Every outcome that the person ever held, worked out from their fills. */
export function positionsOf(sandbox: Sandbox, personId: string): Position[] {
  const positions = new Map<string, Position>();
  for (const { tokenId, side, shares, price, at } of venueAccountOf(sandbox, personId).fills) {
    const place = findToken(sandbox, tokenId);
    if (!place) continue;
    const position = positions.get(tokenId) ?? {
      tokenId,
      place,
      shares: 0,
      cost: 0,
      bought: 0,
      spent: 0,
      realized: 0,
      lastAt: at,
    };
    if (side === 'BUY') {
      position.cost += shares * price;
      position.bought += shares;
      position.spent += shares * price;
      position.shares += shares;
    } else {
      const share = position.shares > 0 ? shares / position.shares : 0;
      position.realized += shares * price - position.cost * share;
      position.cost *= 1 - share;
      position.shares = Number((position.shares - shares).toFixed(6));
    }
    position.lastAt = at;
    positions.set(tokenId, position);
  }
  return [...positions.values()];
}

const toCash = (dollars: number) => BigInt(Math.round(dollars * 1e6));

export interface OrderRequest {
  tokenId: string;
  side: 'BUY' | 'SELL';
  price: number;
  shares: number;
}

/** Takes what the book offers up to the limit price; the rest of a resting order stays open. */
export function placeOrder(
  sandbox: Sandbox,
  personId: string,
  request: OrderRequest,
  isResting: boolean,
): Order {
  const place = findToken(sandbox, request.tokenId);
  if (!place) throw notFound('This outcome');
  if (!isTrading(sandbox, place.market))
    throw new Refusal(422, 'MARKET_CLOSED', 'This market no longer takes orders.');
  const account = venueAccountOf(sandbox, personId);
  const { bids, asks } = bookOf(place.market, place.outcome, sandbox.now());
  const isBuy = request.side === 'BUY';
  const order: Order = {
    ...request,
    id: `0x${digest('order', personId, account.orders.length, sandbox.now())}`,
    filled: 0,
    status: 'LIVE',
    createdAt: sandbox.now(),
  };
  for (const level of isBuy ? asks : bids) {
    const shares = Math.min(level.size, Number((request.shares - order.filled).toFixed(6)));
    if (shares <= 0 || (isBuy ? level.price > request.price : level.price < request.price)) break;
    const fill = { side: request.side, tokenId: request.tokenId, shares, price: level.price };
    settle(sandbox, personId, fill);
    order.filled = Number((order.filled + shares).toFixed(6));
  }
  if (order.filled >= request.shares) order.status = 'MATCHED';
  else if (!isResting) order.status = order.filled > 0 ? 'MATCHED' : 'CANCELLED';
  account.orders.unshift(order);
  return order;
}

/** Moves cash and shares for one fill. */
function settle(sandbox: Sandbox, personId: string, fill: Omit<Fill, 'at' | 'hash'>): Fill {
  const { fills } = venueAccountOf(sandbox, personId);
  const held = positionsOf(sandbox, personId).find(({ tokenId }) => tokenId === fill.tokenId)?.shares ?? 0;
  if (fill.side !== 'BUY' && held < fill.shares) {
    throw new Refusal(422, 'INSUFFICIENT_SHARES', 'There are not enough shares to sell.');
  }
  const move = fill.side === 'BUY' ? debit : credit;
  move(sandbox, personId, predictionCash(), toCash(fill.shares * fill.price));
  const done = { ...fill, at: sandbox.now(), hash: `0x${digest('fill', personId, fills.length)}` };
  fills.push(done);
  return done;
}

/** Pays out the shares of a decided market: a dollar for each of the right outcome. */
export function redeem(sandbox: Sandbox, personId: string, tokenId: string): Fill {
  const position = positionsOf(sandbox, personId).find((one) => one.tokenId === tokenId && one.shares > 0);
  if (!position) throw notFound('This position');
  const resolution = resolutionOf(sandbox, position.place.market);
  if (!resolution) throw new Refusal(409, 'NOT_RESOLVED', 'This market has not been decided yet.');
  const price = resolution.winner === position.place.outcome ? 1 : 0;
  return settle(sandbox, personId, { side: 'REDEEM', tokenId, shares: position.shares, price });
}

export const preparationId = (...seed: unknown[]): string => stableId('venue preparation', ...seed);
