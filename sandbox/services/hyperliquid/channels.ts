import * as v from 'valibot';
import type { Sandbox } from '../../sandbox.ts';
import { tradesSince } from '../../world/hyperliquid/books.ts';
import { DEXES, type Market, marketByCoin } from '../../world/hyperliquid/markets.ts';
import type { Request } from '../../world/hyperliquid/traffic.ts';
import { currentAccount, fillView, openOrders, perpsState, spotState } from './info/accountViews.ts';
import {
  book,
  candles,
  mids,
  perpContext,
  perpContexts,
  spotContext,
  spotContexts,
  tradeView,
} from './info/marketViews.ts';
import { CandleInterval, keyIn, OfUser, OnDex } from './wire.ts';

/** What one subscription delivers. */
export interface Feed {
  channel: string;
  /** The first call gives the snapshot, later ones what is new, or nothing. */
  next(): unknown;
}

/** Delivers the whole state again whenever more than its time has changed. */
function onChange(look: () => unknown): Feed['next'] {
  let last: string | undefined;
  return () => {
    const data = look();
    const seen = JSON.stringify(data, (key, value) => (key === 'time' ? undefined : value));
    if (seen === last) return undefined;
    last = seen;
    return data;
  };
}

/** The feed that a subscription asks for. It throws a `ValiError` for a channel, coin or user that cannot be. */
export function openFeed(sandbox: Sandbox, request: Request): Feed {
  const user = () => v.parse(OfUser, request).user;
  const account = () => currentAccount(sandbox, user());
  const dex = () => v.parse(OnDex, request).dex;
  const market = (): Market =>
    v.parse(v.custom<Market>(Boolean), marketByCoin(sandbox, v.parse(v.string(), request.coin)));
  const feeds = {
    allDexsClearinghouseState: () =>
      onChange(() => ({
        user: user(),
        clearinghouseStates: DEXES.map((name) => [name, perpsState(sandbox, account(), name)]),
      })),
    clearinghouseState: () =>
      onChange(() => ({
        dex: dex(),
        user: user(),
        clearinghouseState: perpsState(sandbox, account(), dex()),
      })),
    spotState: () => onChange(() => ({ user: user(), spotState: spotState(account()) })),
    openOrders: () => onChange(() => ({ dex: dex(), user: user(), orders: openOrders(account(), dex()) })),
    twapStates: () => onChange(() => ({ dex: dex(), user: user(), states: [] })),
    userFills() {
      let told: number | undefined;
      return () => {
        const { fills } = account();
        if (told === fills.length) return undefined;
        const isSnapshot = told === undefined;
        const news = fills.slice(told).map(fillView);
        told = fills.length;
        return { user: user(), fills: news, ...(isSnapshot && { isSnapshot }) };
      };
    },

    allMids: () => onChange(() => ({ mids: mids(sandbox, dex()), ...(dex() && { dex: dex() }) })),
    allDexsAssetCtxs: () =>
      onChange(() => ({ ctxs: DEXES.map((name) => [name, perpContexts(sandbox, name)]) })),
    spotAssetCtxs: () => onChange(() => spotContexts(sandbox)),
    l2Book: () => onChange(() => book(sandbox, market())),
    bbo: () =>
      onChange(() => {
        const { coin, time, levels } = book(sandbox, market());
        return { coin, time, bbo: levels.map(([best]) => best ?? null) };
      }),
    activeAssetCtx() {
      const listed = market();
      return onChange(() => ({
        coin: listed.coin,
        ctx: listed.kind === 'perp' ? perpContext(sandbox, listed) : spotContext(sandbox, listed),
      }));
    },
    candle() {
      const interval = v.parse(CandleInterval, request.interval);
      return onChange(() => candles(sandbox, market(), interval, sandbox.now(), sandbox.now()).at(-1));
    },
    trades() {
      const listed = market();
      let since = 0;
      return () => {
        const trades = tradesSince(sandbox, listed, since);
        since = trades.at(-1)?.at ?? since;
        return trades.length > 0 ? trades.map((trade) => tradeView(listed, trade)) : undefined;
      };
    },
  };
  const type = v.parse(keyIn(feeds), request.type);
  // One request serves perps and spot, but their contexts arrive on two channels.
  const isSpotContext = type === 'activeAssetCtx' && market().kind !== 'perp';
  return { channel: isSpotContext ? 'activeSpotAssetCtx' : type, next: feeds[type]() };
}
