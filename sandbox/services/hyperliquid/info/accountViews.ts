/*
 * Turns the world's account records into the objects that the exchange sends: balances, positions,
 * orders, fills, payments and referral data. Callers get the account from `currentAccount`, which
 * first applies what has happened since the last look, and hand it to one of the views. The views
 * only read. Amounts are fixed-point bigints until `text` writes them as decimal strings.
 */
import { digest } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import {
  type Account,
  accountAt,
  type Fill,
  type Order,
  openOrdersOf,
  type Payment,
} from '../../../world/hyperliquid/accounts.ts';
import { abs, ONE, sum, text, valueAt } from '../../../world/hyperliquid/amounts.ts';
import { freeIn, holdOn, leverageOf, positionsOn } from '../../../world/hyperliquid/balances.ts';
import { type Dex, dexOf, tokenNumber } from '../../../world/hyperliquid/markets.ts';
import { catchUp, triggersAbove } from '../../../world/hyperliquid/orders.ts';

/** An account in the exchange's own forms, the same over `/info` and the socket. */

export const currentAccount = (sandbox: Sandbox, user: string): Account =>
  catchUp(sandbox, accountAt(sandbox, user));

/**
 * The account's value is its dollars on this dex plus unrealized profit. `totalRawUsd` takes off
 * longs and adds shorts back: with a value of 30, a long worth 100 gives −70 and a short worth 100
 * gives 130.
 */
export function perpsState(sandbox: Sandbox, account: Account, dex: Dex) {
  const positions = positionsOn(sandbox, account, dex);
  const accountValue = account.usdc[dex] + sum(positions.map(({ pnl }) => pnl));
  const summary = {
    accountValue: text(accountValue),
    totalNtlPos: text(sum(positions.map(({ value }) => value))),
    totalRawUsd: text(accountValue - sum(positions.map(({ size, value }) => (size > 0n ? value : -value)))),
    totalMarginUsed: text(sum(positions.map(({ margin }) => margin))),
  };
  // Maintenance margin is half the initial margin at the highest leverage: a position worth 800 in
  // a market with a maximum of 40 needs 800 / 80 = 10.
  return {
    marginSummary: summary,
    crossMarginSummary: summary,
    crossMaintenanceMarginUsed: text(
      sum(positions.map(({ market, value }) => value / BigInt(2 * market.maxLeverage))),
    ),
    withdrawable: text(freeIn(sandbox, account, dex)),
    assetPositions: positions.map(({ market, size, cost, value, pnl, margin }) => {
      const { value: times, isCross } = leverageOf(account, market);
      // The dollars behind an isolated position, without its coins. With a margin of 10 and a
      // value of 100, a long has −90 and a short 110. It is sent for isolated positions only.
      const rawUsd = text(size > 0n ? margin - value : margin + value);
      // Multiplying by `ONE` before a division keeps the quotient in fixed point. A size of zero
      // would throw at `entryPx`, so positions must not be empty. Return on equity scales profit
      // by leverage: 5 on a cost of 100 at 10 times is 0.5.
      return {
        type: 'oneWay',
        position: {
          coin: market.coin,
          szi: text(size),
          leverage: isCross ? { type: 'cross', value: times } : { type: 'isolated', value: times, rawUsd },
          entryPx: text((cost * ONE) / abs(size)),
          positionValue: text(value),
          unrealizedPnl: text(pnl),
          returnOnEquity: text(cost === 0n ? 0n : (pnl * BigInt(times) * ONE) / cost),
          liquidationPx: null,
          marginUsed: text(margin),
          maxLeverage: market.maxLeverage,
          cumFunding: { allTime: '0', sinceOpen: '0', sinceChange: '0' },
        },
      };
    }),
    time: sandbox.now(),
  };
}

/**
 * USDC is kept apart from the other tokens, so its row is put in front here, and only for a funded
 * account. Tokens without a number, such as the outcome shares, get no `token` field at all.
 */
export function spotState(account: Account) {
  const usdc = ['USDC', { size: account.usdc.spot, cost: 0n }] as const;
  return {
    balances: [...(account.isFunded ? [usdc] : []), ...account.tokens].map(([coin, { size, cost }]) => ({
      coin,
      ...(tokenNumber(coin) >= 0 && { token: tokenNumber(coin) }),
      total: text(size),
      hold: text(holdOn(account, coin)),
      entryNtl: text(cost),
    })),
  };
}

function orderView(order: Order) {
  const { market, isBuy, price, left, size, oid, placedAt, trigger, reduceOnly = false, tif, cloid } = order;
  // For a trigger order its own `isMarket` decides, otherwise the time in force does. Together
  // with the trigger's kind this gives names such as `Stop Market` or `Take Profit Limit`.
  const execution = (trigger ? trigger.isMarket : tif === 'FrontendMarket') ? 'Market' : 'Limit';
  // `sz` is what is left to fill and `origSz` the size as placed. An order without a trigger still
  // sends `triggerPx`, as zero.
  return {
    coin: market.coin,
    side: isBuy ? 'B' : 'A',
    limitPx: text(price),
    sz: text(left),
    oid,
    timestamp: placedAt,
    origSz: text(size),
    triggerCondition: trigger
      ? `Price ${triggersAbove(order) ? 'above' : 'below'} ${text(trigger.price)}`
      : 'N/A',
    isTrigger: trigger !== undefined,
    triggerPx: text(trigger?.price ?? 0n),
    children: [],
    isPositionTpsl: false,
    reduceOnly,
    orderType: trigger ? `${trigger.kind === 'tp' ? 'Take Profit' : 'Stop'} ${execution}` : execution,
    tif: trigger ? null : tif,
    cloid: cloid ?? null,
  };
}

/**
 * Reverses the order of the account's list. `filter` and `map` have made a new array by then, so
 * the account's own list stays as it is.
 */
export const openOrders = (account: Account, dex: Dex) =>
  openOrdersOf(account)
    .filter(({ market }) => dexOf(market) === dex)
    .map(orderView)
    .reverse();

export const orderWithStatus = (order: Order) => ({
  order: orderView(order),
  status: order.status,
  statusTimestamp: order.statusAt,
});

/**
 * The builder's fee is the whole fee of a fill. `builderFee` is left out when it is zero, while
 * `fee` is still sent.
 */
export const fillView = (fill: Fill) => ({
  coin: fill.market.coin,
  px: text(fill.price),
  sz: text(fill.size),
  side: fill.isBuy ? 'B' : 'A',
  time: fill.at,
  startPosition: text(fill.startPosition),
  dir: fill.direction,
  closedPnl: text(fill.closedPnl),
  hash: fill.hash,
  oid: fill.oid,
  crossed: fill.crossed,
  fee: text(fill.builderFee),
  ...(fill.builderFee > 0n && { builderFee: text(fill.builderFee) }),
  tid: fill.tid,
  cloid: fill.cloid,
  feeToken: 'USDC',
  twapId: null,
});

/**
 * The hash is derived from user and nonce, so a payment keeps its hash from one answer to the
 * next. A transfer between spot and perps names no parties; a `send` carries token and nonce, and
 * other types just the dollar amount.
 */
export const paymentView = ({ type, user, destination, toPerp, amount, nonce, at }: Payment) => ({
  time: at,
  hash: `0x${digest('payment', user, String(nonce))}`,
  delta:
    type === 'accountClassTransfer'
      ? { type, usdc: amount, toPerp }
      : {
          type,
          user,
          destination,
          fee: '0.0',
          ...(type === 'send' ? { token: 'USDC', amount, usdcValue: amount, nonce } : { usdc: amount }),
        },
});

/**
 * Volume is summed over the fills of the account. The referrer's address is made from the code, so
 * the same code gives the same address everywhere.
 */
export function referral({ referrer, fills }: Account) {
  return {
    referredBy: referrer && { referrer: `0x${digest('referrer', referrer).slice(0, 40)}`, code: referrer },
    cumVlm: text(sum(fills.map(({ price, size }) => valueAt(price, size)))),
    unclaimedRewards: '0',
    claimedRewards: '0',
    builderRewards: '0',
    referrerState: { stage: 'needToTrade', data: { required: '10000' } },
    rewardHistory: [],
    tokenToState: [],
  };
}
