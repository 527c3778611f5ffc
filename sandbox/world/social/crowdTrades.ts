import { defineState, type Sandbox } from '../../sandbox.ts';
import { isSideEvent } from '../markets/catalogue/gameDays.ts';
import { DAY, HOUR, type WorldEvent, type WorldMarket } from '../markets/catalogue/worldModel.ts';
import { traderAt } from '../markets/crowd.ts';
import { type Trade, tradesBetween } from '../markets/quotes.ts';
import { allEvents, opensAt, resolutionOf } from '../markets/world.ts';
import { chanceAt, hashText } from '../noise.ts';

/** A trade out of a market's own list, with the wallet that made it. */
export interface CrowdTrade {
  market: WorldMarket;
  trade: Trade;
  wallet: string;
}

/** How far back people's trades are told. */
const REACH_MS = 5 * DAY;
const SPAN_MS = 2 * HOUR;
/** Games are told of less often: their prices take the longest to work out. */
const tradesASpan = ({ event }: WorldMarket) => (isGame(event) ? 1 : 4);
const GAMES = 14;
const QUESTIONS = 22;

const isGame = ({ odds }: WorldEvent) => odds.kind === 'game';

/** The busiest markets: games, and questions of every other kind. */
export function talkedMarkets(sandbox: Sandbox): WorldMarket[] {
  const now = sandbox.now();
  const events = allEvents(sandbox)
    .filter(
      (event) =>
        event.platform === 'polymarket' &&
        event.odds.kind !== 'round' &&
        !isSideEvent(event) &&
        opensAt(event) < now - DAY &&
        event.endsAt > now - REACH_MS,
    )
    .sort((one, other) => other.volume24h - one.volume24h);
  return [
    ...events.filter(isGame).slice(0, GAMES),
    ...events.filter((event) => !isGame(event)).slice(0, QUESTIONS),
  ].flatMap(({ markets }) => markets.slice(0, 1));
}

/**
 * The spans of a market's trading that have ended and that `seen` does not know yet. Every market's spans end at
 * moments of their own, so that there is always something new somewhere.
 */
export function newSpans(sandbox: Sandbox, seen: Map<string, number>, market: WorldMarket, length: number) {
  const now = sandbox.now();
  const shift = Math.floor(chanceAt(hashText(market.conditionId), 41) * length);
  const latest = Math.floor((now - shift) / length);
  const first = Math.max(seen.get(market.conditionId) ?? 0, Math.floor((now - REACH_MS - shift) / length));
  seen.set(market.conditionId, latest);
  const begin = opensAt(market.event);
  const end = Math.min(resolutionOf(sandbox, market)?.at ?? now, market.event.endsAt);
  return Array.from({ length: Math.max(latest - first, 0) }, (_, index) => (first + index) * length + shift)
    .map((from) => ({ from: Math.max(from, begin), to: Math.min(from + length, end) }))
    .filter(({ from, to }) => from < to);
}

const found = defineState(() => ({ seen: new Map<string, number>(), trades: [] as CrowdTrade[] }));

/** What has been found so far. The list only grows, at its end, and not in the order of time. */
export function crowdTrades(sandbox: Sandbox): readonly CrowdTrade[] {
  const { seen, trades } = found(sandbox);
  for (const market of talkedMarkets(sandbox)) {
    for (const { from, to } of newSpans(sandbox, seen, market, SPAN_MS)) {
      for (const trade of tradesBetween(market, from, to, tradesASpan(market))) {
        trades.push({ market, trade, wallet: traderAt(trade.trader).wallet });
      }
    }
  }
  return trades;
}
