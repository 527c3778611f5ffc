/*
 * Answers the exchange's info requests by looking up the request's `type` in a table of handlers.
 * Each handler validates the fields it needs, fetches the account or market, and passes it to a
 * view. The distinction between `null` and `undefined` must survive, because the HTTP layer sends
 * the first as an answer and the second as a failure.
 */
import * as v from 'valibot';
import type { Sandbox } from '../../../sandbox.ts';
import type { Account } from '../../../world/hyperliquid/accounts.ts';
import { tradesSince } from '../../../world/hyperliquid/books.ts';
import { marketByCoin } from '../../../world/hyperliquid/markets.ts';
import { findOrder } from '../../../world/hyperliquid/orders.ts';
import type { Request } from '../../../world/hyperliquid/traffic.ts';
import { Address, CandleInterval, keyIn, OfUser, OnDex, OrderId, Whole } from '../wire.ts';
import {
  currentAccount,
  fillView,
  openOrders,
  orderWithStatus,
  paymentView,
  perpsState,
  referral,
  spotState,
} from './accountViews.ts';
import {
  book,
  candles,
  mids,
  perpContexts,
  perpDexes,
  perpMeta,
  predictedFundings,
  spotContexts,
  spotMeta,
  tradeView,
} from './marketViews.ts';
import { outcomeMeta, settledOutcome, TEMPLATES } from './outcomeViews.ts';

/**
 * These fields sit one level down, in the request's `req`. Without an `endTime`, or with `null`,
 * the candles run up to now.
 */
const CandleRequest = v.object({
  coin: v.string(),
  interval: CandleInterval,
  startTime: Whole,
  endTime: v.nullish(Whole),
});

/** Fills or orders in one answer. */
const MOST_LISTED = 2000;

/**
 * Without a start time the whole history counts, from time zero.
 */
const Since = v.object({ startTime: v.optional(Whole, 0) });

/**
 * The answer to an info request. Fields that cannot be read throw a `ValiError`; for a coin that is not listed
 * the exchange has no answer, which is `undefined` here.
 */
export function answerInfo(sandbox: Sandbox, request: Request): unknown {
  // A function, so that the user is parsed and the account caught up only for requests about an
  // account. `dex` and `market` wait in the same way; a request for `meta` never needs a user.
  const account = (): Account => currentAccount(sandbox, v.parse(OfUser, request).user);
  const dex = () => v.parse(OnDex, request).dex;
  const market = () => marketByCoin(sandbox, v.parse(v.string(), request.coin));
  // Building the table runs no handler. Its keys are also the list of accepted request types, so a
  // new entry is all that a new type needs.
  const answers = {
    meta: () => perpMeta(dex()),
    metaAndAssetCtxs: () => [perpMeta(dex()), perpContexts(sandbox, dex())],
    perpDexs: perpDexes,
    predictedFundings: () => predictedFundings(sandbox),
    spotMeta,
    spotMetaAndAssetCtxs: () => [spotMeta(), spotContexts(sandbox)],
    allMids: () => mids(sandbox, dex()),
    outcomeMeta: () => outcomeMeta(sandbox),
    outcomeTemplates: () => TEMPLATES,
    settledOutcome: () => settledOutcome(sandbox, v.parse(Whole, request.outcome)),
    // Unlike trades and candles, the book answers `null` for a coin that is not listed, which goes
    // out as a success.
    l2Book() {
      const listed = market();
      return listed ? book(sandbox, listed) : null;
    },
    recentTrades() {
      const listed = market();
      return (
        listed &&
        tradesSince(sandbox, listed, 0)
          .map((trade) => tradeView(listed, trade))
          .reverse()
      );
    },
    candleSnapshot() {
      const { coin, interval, startTime, endTime } = v.parse(CandleRequest, request.req);
      const listed = marketByCoin(sandbox, coin);
      return listed && candles(sandbox, listed, interval, startTime, endTime ?? sandbox.now());
    },

    clearinghouseState: () => perpsState(sandbox, account(), dex()),
    spotClearinghouseState: () => spotState(account()),
    frontendOpenOrders: () => openOrders(account(), dex()),
    // Keeps the newest 2000 and lists them newest first.
    userFills: () => account().fills.slice(-MOST_LISTED).map(fillView).reverse(),
    // Keeps the earliest 2000 from the start time on, oldest first. With 2500 matches the last 500
    // are missing, and a caller reaches them by asking again from a later time.
    userFillsByTime() {
      const { startTime } = v.parse(Since, request);
      return account()
        .fills.filter(({ at }) => at >= startTime)
        .slice(0, MOST_LISTED)
        .map(fillView);
    },
    userNonFundingLedgerUpdates() {
      const { startTime } = v.parse(Since, request);
      return account()
        .payments.filter(({ at }) => at >= startTime)
        .map(paymentView);
    },
    historicalOrders: () => account().orders.slice(-MOST_LISTED).map(orderWithStatus).reverse(),
    orderStatus() {
      const order = findOrder(account(), v.parse(OrderId, request.oid));
      return order ? { status: 'order', order: orderWithStatus(order) } : { status: 'unknownOid' };
    },
    extraAgents: () => account().agents.filter(({ name }) => name !== ''),
    userAbstraction: () => account().abstraction,
    userDexAbstraction: () => account().dexAbstraction,
    // An approval reads as 0 until `feesToldFrom` has passed, even if it is already stored. A
    // builder without an approval also gives 0.
    maxBuilderFee() {
      const { builderFees, feesToldFrom } = account();
      const approved = builderFees.get(v.parse(Address, request.builder)) ?? 0;
      return sandbox.now() < feesToldFrom ? 0 : approved;
    },
    referral: () => referral(account()),
  };
  // An unknown type fails this parse with a `ValiError`, so it is reported like any other
  // unreadable field.
  return answers[v.parse(keyIn(answers), request.type)]();
}
