/*
 * Turns one match into its effects on an account: the holding, the USDC ledger, the builder's fee
 * and an entry in the fill list. The holding as it was before decides how much of the size closes
 * and how much opens, and profit, new cost and direction label follow from that split. Whether the
 * account can cover the deal must be settled before the call.
 */
import { digest } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { type Account, accountAt, deposit, type Fill, nextId, type Order } from './accounts.ts';
import { abs, min, valueAt } from './amounts.ts';
import { holdingIn } from './balances.ts';
import type { Market } from './markets.ts';

type Filled = Pick<Order, 'oid' | 'market' | 'isBuy' | 'cloid' | 'builder' | 'filledAt'>;
type Deal = Pick<Fill, 'price' | 'size' | 'crossed'> & { direction?: string };

/** Books one fill: money and coins change hands, and the builder gets its part. */
export function bookFill(
  sandbox: Sandbox,
  account: Account,
  { oid, market, isBuy, cloid, builder, filledAt: at = sandbox.now() }: Filled,
  { price, size, crossed, direction }: Deal,
): Fill {
  const before = holdingIn(account, market);
  const value = valueAt(price, size);
  // An empty holding closes nothing, which also keeps the division by its size from hitting zero.
  const isClosing = before.size !== 0n && before.size > 0n !== isBuy;
  // Selling 3 at 110 from a long of 2 that cost 200 closes 2 for a profit of 20 and leaves a short
  // of 1 with cost 110.
  const closed = isClosing ? min(size, abs(before.size)) : 0n;
  const closedCost = isClosing ? (before.cost * closed) / abs(before.size) : 0n;
  const closedPnl = (valueAt(price, closed) - closedCost) * (isBuy ? -1n : 1n);
  const after = {
    size: before.size + (isBuy ? size : -size),
    cost: before.cost - closedCost + valueAt(price, size - closed),
  };
  // A builder's fee comes out of dollars received or out of margin, so buying a token is free of it.
  const isCharged = builder !== undefined && (market.kind === 'perp' || !isBuy);
  // The fee counts tenths of a basis point: 50 on a value of 1000 is 0.5.
  const builderFee = isCharged ? (value * BigInt(builder.fee)) / 100_000n : 0n;
  if (isCharged) deposit(accountAt(sandbox, builder.address), 'spot', builderFee);

  if (market.kind === 'perp') {
    // Opening a perp spends no cash; the ledger moves by realised profit and the fee.
    account.usdc[market.dex] += closedPnl - builderFee;
    if (after.size === 0n) account.positions.delete(market);
    else account.positions.set(market, after);
  } else {
    account.usdc.spot += (isBuy ? -value : value) - builderFee;
    if (after.size === 0n) account.tokens.delete(market.token);
    else account.tokens.set(market.token, after);
  }

  const fill: Fill = {
    tid: nextId(sandbox),
    oid,
    hash: `0x${digest('match', oid, at)}`,
    ...(cloid && { cloid }),
    market,
    isBuy,
    price,
    size,
    startPosition: before.size,
    direction: direction ?? directionOf(market, isBuy, closed, size),
    closedPnl,
    builderFee,
    crossed,
    at,
  };
  account.fills.push(fill);
  return fill;
}

function directionOf(market: Market, isBuy: boolean, closed: bigint, size: bigint): string {
  if (market.kind !== 'perp') return isBuy ? 'Buy' : 'Sell';
  const [opens, closes] = isBuy ? ['Long', 'Short'] : ['Short', 'Long'];
  if (closed === 0n) return `Open ${opens}`;
  return closed === size ? `Close ${closes}` : `${closes} > ${opens}`;
}
