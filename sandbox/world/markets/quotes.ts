import { chanceAt, hashText } from '../noise.ts';
import { bookShapeOf } from './bookShapes.ts';
import { HOUR, MINUTE, type WorldEvent, type WorldMarket } from './catalogue/worldModel.ts';
import { chancesAt } from './odds.ts';

export interface Resolution {
  /** Which outcome paid out. */
  winner: 0 | 1;
  at: number;
  /** Nobody won: every share of both outcomes is paid half. */
  isSplit?: boolean;
}

/** Dollars for one share of an outcome. */
export const payoutOf = ({ winner, isSplit }: Resolution, outcome: 0 | 1): number =>
  isSplit ? 0.5 : Number(winner === outcome);

export interface Quote {
  /** Chance of the first outcome, 0 to 1; exactly 0 or 1 once it is decided. */
  price: number;
  /** The first outcome's book; null when nobody trades any more. */
  bid: number | null;
  ask: number | null;
  last: number;
  tick: number;
}

interface BookLevel {
  price: number;
  size: number;
}

export interface Book {
  bids: BookLevel[];
  asks: BookLevel[];
}

export interface Trade {
  id: string;
  outcome: 0 | 1;
  side: 'BUY' | 'SELL';
  price: number;
  shares: number;
  at: number;
  /** Who traded, as an index into the crowd. */
  trader: number;
}

/** The smallest order that may rest in a book, and the smallest buy at the market. */
export const MIN_ORDER_SHARES = 5;
export const MIN_MARKET_BUY_USD = 1;

const round = (value: number, tick: number) => Number((Math.round(value / tick) * tick).toFixed(4));

const lastChances = new WeakMap<WorldEvent, { at: number; chances: number[] }>();

/** The chance of the market's first outcome. One moment is worked out once for all markets of an event. */
function chanceOf(market: WorldMarket, at: number): number {
  let known = lastChances.get(market.event);
  if (known?.at !== at) {
    known = { at, chances: chancesAt(market.event, at) };
    lastChances.set(market.event, known);
  }
  return known.chances[market.index] ?? 0.5;
}

/** How long after the end the answer is made official. A few are disputed and take days. */
function verdictDelay(event: WorldEvent): number {
  if (event.odds.kind === 'round') return 8000;
  if (event.odds.kind === 'game') return 4 * MINUTE;
  const luck = hashText(`verdict/${event.slug}`) % 100;
  return luck < 12 ? 60 * HOUR : (6 + luck) * MINUTE;
}

export const isDisputed = (event: WorldEvent): boolean => verdictDelay(event) >= 60 * HOUR;

/** What the market pays out by its own course, once that is official. */
export function naturalResolution(market: WorldMarket, at: number): Resolution | undefined {
  const official = market.event.endsAt + verdictDelay(market.event);
  if (at < official) return undefined;
  return { winner: chanceOf(market, market.event.endsAt) >= 0.5 ? 0 : 1, at: official };
}

/** Where so many dollars change hands in a day, somebody changes an order every second. */
const VOLUME_OF_A_CHANGE_A_SECOND = 4_000_000;

/** When news last made everybody change their orders at once. */
const lastNews = new WeakMap<WorldEvent, number>();

/** News: from `at` on the first outcome has about this chance, and its price hardly moves. */
export function tellNews(event: WorldEvent, chance: number, at: number): void {
  event.nerves = 0;
  event.odds = { kind: 'single', chance };
  lastNews.set(event, at);
}

/** When somebody last placed or changed an order. Until the next one does, prices stand still. */
function ordersChangedAt(event: WorldEvent, now: number): number {
  const { odds, startsAt, volume24h } = event;
  // Here they follow the score or the coin without a pause.
  if (odds.kind === 'round' || (odds.kind === 'game' && now >= startsAt)) return now;
  const restMs = Math.round(Math.min((VOLUME_OF_A_CHANGE_A_SECOND / volume24h) * 1000, 10 * MINUTE));
  // A market begins with its first orders.
  const changes = [Math.floor(now / restMs) * restMs, startsAt, lastNews.get(event) ?? 0];
  return Math.max(...changes.filter((at) => at <= now));
}

const SILENT_FOR_MS = 61_000;

/** When the market's book last changed: quiet ones can be minutes old, and still be what there is. */
export function bookTime(market: WorldMarket, now: number): number {
  const shaped = bookShapeOf(market);
  if (shaped?.shape === 'silent') return shaped.at - SILENT_FOR_MS;
  const changes = [ordersChangedAt(market.event, now), lastTradeAt(market, now), shaped?.at ?? 0];
  return Math.max(...changes.filter((at) => at <= now));
}

/** The top of the first outcome's book at a moment of trading. */
export function tradingQuote(market: WorldMarket, moment: number): Quote {
  const at = ordersChangedAt(market.event, moment);
  const chance = Math.min(Math.max(chanceOf(market, at), 0.0015), 0.9985);
  const tick = chance < 0.04 || chance > 0.96 ? 0.001 : market.event.tick;
  const spread = market.event.liquidity > 20_000 || tick < 0.01 ? 1 : 2;
  const bid = Math.max(round(chance - (spread * tick) / 2, tick), tick);
  const ask = Math.min(round(bid + spread * tick, tick), 1 - tick);
  const safeBid = Math.min(bid, round(ask - tick, tick));
  const slot = Math.floor(at / 5000);
  const last = chanceAt(hashText(market.conditionId), slot) < 0.5 ? safeBid : ask;
  // Between two quarters of a cent, the middle has five decimals.
  return { price: Number(((safeBid + ask) / 2).toFixed(5)), bid: safeBid, ask, last, tick };
}

/** The book of one outcome. The second outcome's is the first one's seen from the other side. */
export function bookOf(market: WorldMarket, outcome: 0 | 1, now: number, depth = 12): Book {
  const at = bookTime(market, now);
  const { bid, ask, tick } = tradingQuote(market, at);
  if (bid === null || ask === null) return { bids: [], asks: [] };
  const seed = hashText(market.conditionId);
  const usual = Math.sqrt(market.event.liquidity) * 3;
  const level = (top: number, step: number, direction: 1 | -1): BookLevel | undefined => {
    const price = round(top + direction * step * tick, tick);
    if (price < tick || price > 1 - tick) return undefined;
    // Each level keeps its size for some seconds; levels do not all change at once.
    const key = Math.round(price / tick) * 2 + (direction === 1 ? 1 : 0);
    const slot = Math.floor((at + (key % 7) * 1300) / 9000);
    const size = usual * (0.2 + step * 0.35) * (0.3 + 1.4 * chanceAt(seed + key, slot));
    return { price, size: Number(Math.max(size, 5).toFixed(2)) };
  };
  const side = (top: number, direction: 1 | -1) =>
    Array.from({ length: depth }, (_, step) => level(top, step, direction)).filter(
      (found) => found !== undefined,
    );
  const { shape, outcome: shaped } = bookShapeOf(market) ?? {};
  const gap = shape === 'wide' ? 0.3 : 0;
  const bestBid = Math.max(Math.min(bid - gap / 2, 1 - 2 * tick - gap), tick);
  let bids = side(gap ? bestBid : bid, -1);
  let asks = side(gap ? bestBid + gap + tick : ask, 1);
  if (shape === 'thin') [bids, asks] = [thinned(bids), thinned(asks)];
  if (shape === (shaped === 0 ? 'without-bids' : 'one-sided')) bids = [];
  if (shape === (shaped === 0 ? 'one-sided' : 'without-bids')) asks = [];
  if (outcome === 0) return { bids, asks };
  const mirror = (levels: BookLevel[]) =>
    levels.map(({ price, size }) => ({ price: round(1 - price, tick), size }));
  return { bids: mirror(asks), asks: mirror(bids) };
}

const thinned = (levels: BookLevel[]) =>
  levels.slice(0, 3).map(({ price }) => ({ price, size: MIN_ORDER_SHARES }));

/** The usual time between two trades of a market. */
function tradeInterval(market: WorldMarket): number {
  const tradesADay = Math.max(market.event.volume24h / market.event.markets.length / 120, 40);
  return Math.min(Math.max(86_400_000 / tradesADay, 2500), 20 * MINUTE);
}

const tradeSeed = (market: WorldMarket) => hashText(`trades/${market.conditionId}`);

/** The crowd trades once in each interval, somewhere in it. */
const tradeTime = (seed: number, slot: number, interval: number) =>
  Math.floor((slot + chanceAt(seed, slot * 3)) * interval);

function lastTradeAt(market: WorldMarket, now: number): number {
  const [seed, interval] = [tradeSeed(market), tradeInterval(market)];
  const slot = Math.floor(now / interval);
  const latest = tradeTime(seed, slot, interval);
  return latest <= now ? latest : tradeTime(seed, slot - 1, interval);
}

/** The crowd's trades between two moments, oldest first. */
export function tradesBetween(market: WorldMarket, from: number, to: number, limit = 100): Trade[] {
  const interval = tradeInterval(market);
  const seed = tradeSeed(market);
  const until = Math.min(to, market.event.endsAt);
  const trades: Trade[] = [];
  for (let slot = Math.floor(until / interval); slot >= 0 && trades.length < limit; slot--) {
    const at = tradeTime(seed, slot, interval);
    if (at > until) continue;
    if (at <= from || at < market.event.startsAt - 400 * 86_400_000) break;
    const { bid, ask } = tradingQuote(market, at);
    const side = chanceAt(seed, slot * 3 + 1) < 0.58 ? 'BUY' : 'SELL';
    const outcome = chanceAt(seed + 1, slot) < 0.68 ? 0 : 1;
    const taken = (side === 'BUY') === (outcome === 0) ? ask : bid;
    const price = outcome === 0 ? (taken ?? 0.5) : Number((1 - (taken ?? 0.5)).toFixed(4));
    const dollars = 4 + 900 * chanceAt(seed + 2, slot) ** 5 * (1 + market.event.liquidity / 60_000);
    trades.push({
      id: `0x${seed.toString(16).padStart(8, '0')}${slot.toString(16).padStart(56, '0')}`,
      outcome,
      side,
      price,
      shares: Number((dollars / price).toFixed(2)),
      at,
      trader: Math.floor(chanceAt(seed + 3, slot) * 1e6),
    });
  }
  return trades.reverse();
}
