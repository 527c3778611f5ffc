/*
 * Picks the largest trade of each two-hour period on the busiest markets and judges it.
 * `watchedMarkets` chooses the markets, and `bigTrades` finds the trades of the last two days and
 * joins each with its trader's record. From there `alphaOf` scores a single trade, while
 * `signalsOf` sorts trades into kinds and works out how they have turned out. The largest trade of
 * a period is remembered per sandbox; everything else is computed at each call.
 */
import { defineState, type Sandbox } from '../../sandbox.ts';
import { DAY, HOUR, type WorldMarket } from '../markets/catalogue/worldModel.ts';
import { traderAt } from '../markets/crowd.ts';
import { type Trade, tradesBetween } from '../markets/quotes.ts';
import { allEvents, opensAt, quoteOf, resolutionOf } from '../markets/world.ts';
import { chanceAt, hashText } from '../noise.ts';
import { isSmart, recordsOf, rounded, type TraderRecord } from './records.ts';

/** The largest trades of the busiest markets, out of the same crowd that the trade lists show. */
export interface BigTrade {
  id: string;
  market: WorldMarket;
  trade: Trade;
  valueUsd: number;
  record: TraderRecord;
}

export const REACH_MS = 2 * DAY;
/** Each watched market brings one big trade in this time, every market at a moment of its own. */
const PERIOD_MS = 2 * HOUR;
const WATCHED_MARKETS = 25;
const TRADES_SEEN = 40;

/**
 * Keyed by market and period. Undefined is a stored answer too: it means that the period had no
 * trades.
 */
const largest = defineState(() => new Map<string, Trade | undefined>());

export function watchedMarkets(sandbox: Sandbox): WorldMarket[] {
  const now = sandbox.now();
  // Events that ended within the last two days stay in, because their trades are still within
  // reach. The first market stands for its event, so one event can't fill the list.
  return allEvents(sandbox)
    .filter(
      (event) =>
        event.platform === 'polymarket' &&
        event.odds.kind !== 'round' &&
        opensAt(event) < now - REACH_MS &&
        event.endsAt > now - REACH_MS,
    )
    .sort((one, other) => other.volume24h - one.volume24h)
    .slice(0, WATCHED_MARKETS)
    .flatMap(({ markets }) => markets.slice(0, 1));
}

/** Newest first. */
export function bigTrades(sandbox: Sandbox): BigTrade[] {
  const now = sandbox.now();
  const { byWallet } = recordsOf(sandbox);
  const known = largest(sandbox);
  const found: BigTrade[] = [];
  for (const market of watchedMarkets(sandbox)) {
    // Derived from the market's id, so a market keeps its shift between calls. A shift that
    // changed would give the remembered periods other bounds.
    const shift = Math.floor(chanceAt(hashText(market.conditionId), 31) * PERIOD_MS);
    // The last period that is already over. With a shift of 30 minutes and 10:15 hours since the
    // epoch, it is period 4, which ended at 8:30; the next one counts from 10:30 on.
    const latest = Math.floor((now - shift) / PERIOD_MS);
    const until = resolutionOf(sandbox, market)?.at ?? now;
    for (let period = latest; period * PERIOD_MS + shift > now - REACH_MS; period--) {
      const end = period * PERIOD_MS + shift;
      const name = `${market.conditionId}/${period}`;
      // Asks `has` and not `get`, so that a period without trades isn't searched again.
      // Remembering is possible because only finished periods get here.
      if (!known.has(name)) {
        const trades = tradesBetween(market, end - PERIOD_MS, end, TRADES_SEEN);
        known.set(name, trades.sort((one, other) => dollarsOf(other) - dollarsOf(one))[0]);
      }
      const trade = known.get(name);
      const record = trade && byWallet.get(traderAt(trade.trader).wallet);
      // Trades after the market was resolved don't count, nor do those of traders without a
      // record. The period then brings nothing; its second largest trade doesn't step in.
      if (!trade || !record || trade.at > until) continue;
      found.push({ id: trade.id, market, trade, valueUsd: rounded(dollarsOf(trade)), record });
    }
  }
  return found.sort((one, other) => other.trade.at - one.trade.at);
}

const dollarsOf = ({ shares, price }: Trade) => shares * price;

export const ALPHA_SIGNALS = [
  'VETERAN_ENTRY',
  'HOT_HAND',
  'CONTRARIAN',
  'CONVICTION_SPIKE',
  'EARLY_MOVER',
  'COORDINATED',
] as const;

/** What makes a trade worth a look, and how much. */
export function alphaOf({ record, market, trade, valueUsd }: BigTrade) {
  // An early mover trades in the first fifth of the event's span: within two days of the opening
  // if it runs for ten.
  const opened = opensAt(market.event);
  const signs: Partial<Record<(typeof ALPHA_SIGNALS)[number], boolean>> = {
    VETERAN_ENTRY: record.tier === 'veteran' && trade.side === 'BUY',
    HOT_HAND: record.streak >= 3,
    CONTRARIAN: trade.side === 'BUY' && trade.price < 0.3,
    CONVICTION_SPIKE: valueUsd > 4000,
    EARLY_MOVER: trade.at - opened < 0.2 * (market.event.endsAt - opened),
  };
  const alphaSignals = ALPHA_SIGNALS.filter((sign) => signs[sign]);
  // Confidence brings up to 70 points if it is at most 1, and each signal 10. With 0.6 and two
  // signals that is 42 + 20 = 62; 0.9 and four signals would make 103 and are cut to 100.
  const alphaScore = Math.min(
    Math.round(record.confidence.pointEstimate * 70 + alphaSignals.length * 10),
    100,
  );
  return { alphaSignals, alphaScore };
}

/** The kinds of signals, with what it takes to be one. The first that fits is a trade's kind. */
export const SIGNAL_KINDS = [
  { type: 'smart_money', priority: 4, rule: { minValueUsd: 1000, skilled: true, maxPrice: 1 } },
  { type: 'contrarian', priority: 3, rule: { minValueUsd: 1000, skilled: false, maxPrice: 0.3 } },
  { type: 'whale', priority: 2, rule: { minValueUsd: 3000, skilled: false, maxPrice: 1 } },
  { type: 'large_trade', priority: 1, rule: { minValueUsd: 1000, skilled: false, maxPrice: 1 } },
] as const;
type SignalType = (typeof SIGNAL_KINDS)[number]['type'];
export const SIGNAL_TYPES = SIGNAL_KINDS.map(({ type }) => type);

export interface Signal extends BigTrade {
  type: SignalType;
  priority: number;
  /** What a share is worth by now. */
  priceNow: number;
  result: 'won' | 'lost' | 'open';
  /** In percent of what was staked, for whoever did the same. */
  returnPercent: number;
}

export function signalsOf(sandbox: Sandbox): Signal[] {
  // Trades that fit no kind are dropped by the empty array. As each rule asks for at least $1,000,
  // smaller ones never become signals.
  return bigTrades(sandbox).flatMap((big) => {
    const { market, trade, valueUsd, record } = big;
    // The order of `SIGNAL_KINDS` decides. A $3,500 trade at 0.25 by somebody who isn't smart fits
    // three rules and becomes `contrarian`, because that comes before `whale`.
    const kind = SIGNAL_KINDS.find(
      ({ rule }) =>
        valueUsd >= rule.minValueUsd && trade.price <= rule.maxPrice && (!rule.skilled || isSmart(record)),
    );
    if (!kind) return [];
    const resolution = resolutionOf(sandbox, market);
    const { price } = quoteOf(sandbox, market);
    // The quote is for outcome 0; the other outcome is worth the rest of the dollar.
    const priceNow = rounded(trade.outcome === 0 ? price : 1 - price, 4);
    const gain = (priceNow - trade.price) * (trade.side === 'BUY' ? 1 : -1);
    // A seller gains when the price falls and risks what is left to one dollar. Sold at 0.60 and
    // now at 0.45, the gain is 0.15 on a stake of 0.40, so 37.5 percent.
    const staked = trade.side === 'BUY' ? trade.price : 1 - trade.price;
    // Buying the winner and selling the loser are both right. Without a resolution this stays
    // undefined, which must be kept apart from false: it means `open`, not `lost`.
    const isRight = resolution && (resolution.winner === trade.outcome) === (trade.side === 'BUY');
    return [
      {
        ...big,
        type: kind.type,
        priority: kind.priority,
        priceNow,
        result: isRight === undefined ? 'open' : isRight ? 'won' : 'lost',
        returnPercent: rounded((gain / staked) * 100, 1),
      } satisfies Signal,
    ];
  });
}
