import { defineState, type Sandbox } from '../../sandbox.ts';
import { chanceAt, hashText } from '../noise.ts';
import { planDay } from './catalogue/daily.ts';
import { planGames, planSideBets } from './catalogue/gameDays.ts';
import { planHip4Events, RULED_OUT_OUTCOME } from './catalogue/hip4.ts';
import { Planner } from './catalogue/plans.ts';
import { PARTLY_RESOLVED_SLUG, planStandingEvents } from './catalogue/standing.ts';
import { createEvent, DAY, newIdsFor, type WorldEvent, type WorldMarket } from './catalogue/worldModel.ts';
import {
  bookTime,
  naturalResolution,
  payoutOf,
  type Quote,
  type Resolution,
  type Trade,
  tradesBetween,
  tradingQuote,
} from './quotes.ts';
import {
  createRound,
  ROUND_ASSETS,
  ROUND_LENGTHS,
  type RoundLength,
  readRoundSlug,
  roundStart,
} from './rounds.ts';

/**
 * The world of markets. Prices, books, trades, scores and verdicts are functions of time (`odds.ts`,
 * `quotes.ts`), so everybody who looks at the same moment sees the same. Kept here is only what exists,
 * and what somebody decided by hand.
 */
export interface TokenPlace {
  market: WorldMarket;
  outcome: 0 | 1;
}

export type MarketChange =
  /** The top of the book moved; `price` is the chance of the first outcome. */
  | { kind: 'price'; market: WorldMarket; quote: Quote; at: number }
  | { kind: 'trade'; market: WorldMarket; trade: Trade; at: number }
  | { kind: 'resolved'; market: WorldMarket; resolution: Resolution; at: number }
  | { kind: 'opened'; market: WorldMarket; at: number };

/** A result that was put forward by hand and is not official yet. */
interface Proposal {
  winner: 0 | 1;
  at: number;
  disputedAt?: number;
}

interface World {
  events: Map<string, WorldEvent>;
  slugs: Map<string, WorldEvent>;
  markets: Map<string, WorldMarket>;
  tokens: Map<string, TokenPlace>;
  plannedUntil: number;
  /** Rounds are made up to this moment. */
  roundsUntil: number;
  verdicts: Map<WorldMarket, Resolution>;
  proposals: Map<WorldMarket, Proposal>;
  /** Markets that take no orders any more, though nothing is decided, and since when. */
  closed: Map<WorldMarket, number>;
  listeners: Set<(change: MarketChange) => void>;
  /** What the listeners were last told, by market. */
  told: Map<WorldMarket, { bid: number | null; ask: number | null; resolved: boolean }>;
  toldAt: number;
}

const startOfDay = (at: number) => Math.floor(at / DAY) * DAY;

/** Days of games and daily questions that are known ahead. */
const DAYS_AHEAD = 3;

function add(world: World, event: WorldEvent): void {
  if (world.slugs.has(event.slug)) return;
  world.events.set(`${event.platform}:${event.id}`, event);
  world.slugs.set(event.slug, event);
  for (const market of event.markets) list(world, market);
}

function list({ markets, tokens }: World, market: WorldMarket): void {
  for (const name of [market.id, market.slug, market.conditionId]) markets.set(name, market);
  tokens.set(market.tokenIds[0], { market, outcome: 0 });
  tokens.set(market.tokenIds[1], { market, outcome: 1 });
}

/** A venue that the app does not offer yet; its lists leave such events out. */
function foreignEvents(today: number): WorldEvent[] {
  return ['Will the ferry line to Estara reopen?', 'Snow in the capital before December?'].map(
    (title, index) =>
      createEvent({
        platform: 'kalshi',
        id: `KX-${index + 1}`,
        title,
        description: 'Traded on another venue.',
        tags: ['world'],
        startsAt: today - 10 * DAY,
        endsAt: today + 40 * DAY,
        volume24h: [402_000, 57_000][index] ?? 1000,
        odds: { kind: 'single', chance: 0.4 },
        markets: [{ question: title }],
      }),
  );
}

const state = defineState((sandbox): World => {
  const world: World = {
    events: new Map(),
    slugs: new Map(),
    markets: new Map(),
    tokens: new Map(),
    plannedUntil: startOfDay(sandbox.now()) - 2 * DAY,
    roundsUntil: 0,
    verdicts: new Map(),
    proposals: new Map(),
    closed: new Map(),
    listeners: new Set(),
    told: new Map(),
    toldAt: sandbox.now(),
  };
  const today = startOfDay(sandbox.now());
  const plan = new Planner(today, 512_000);
  planStandingEvents(plan);
  for (const event of [...plan.events, ...planHip4Events(today), ...foreignEvents(today)]) add(world, event);
  const ruledOut = [
    world.slugs.get(PARTLY_RESOLVED_SLUG)?.markets[0],
    world.markets.get(`hip4-${RULED_OUT_OUTCOME}`),
  ];
  for (const market of ruledOut) if (market) world.verdicts.set(market, { winner: 1, at: today - DAY });
  return world;
});

/** The world with everything that exists by now: new days bring new games, new minutes new rounds. */
function currentWorld(sandbox: Sandbox): World {
  const world = state(sandbox);
  const now = sandbox.now();
  while (world.plannedUntil < startOfDay(now) + DAYS_AHEAD * DAY) {
    world.plannedUntil += DAY;
    for (const event of [...planDay(world.plannedUntil), ...planGames(world.plannedUntil)]) add(world, event);
    // Side bets open the day before the game. Those of games that are long over are not missed.
    const nextDay = world.plannedUntil - (DAYS_AHEAD - 1) * DAY;
    if (nextDay >= startOfDay(now) - DAY) for (const event of planSideBets(nextDay)) add(world, event);
  }
  if (now < world.roundsUntil) return world;
  world.roundsUntil = roundStart('5m', now) + ROUND_LENGTHS['5m'];
  for (const length of Object.keys(ROUND_LENGTHS) as RoundLength[]) {
    const startsAt = roundStart(length, now);
    for (const asset of ROUND_ASSETS) {
      findRound(world, asset, length, startsAt);
      findRound(world, asset, length, startsAt + ROUND_LENGTHS[length]);
    }
  }
  return world;
}

function findRound(
  world: World,
  asset: (typeof ROUND_ASSETS)[number],
  length: RoundLength,
  startsAt: number,
): WorldEvent {
  const slug = `${asset.toLowerCase()}-updown-${length}-${startsAt / 1000}`;
  const known = world.slugs.get(slug);
  if (known) return known;
  const round = createRound(asset, length, startsAt);
  add(world, round);
  return round;
}

export const allEvents = (sandbox: Sandbox): WorldEvent[] => [...currentWorld(sandbox).events.values()];

/** An event by its id, its slug or the name of one of its markets, with or without the platform before it. */
export function findEvent(sandbox: Sandbox, name: string): WorldEvent | undefined {
  const world = currentWorld(sandbox);
  const bare = name.replace(/^(polymarket|hyperliquid|kalshi):/, '');
  const known = world.events.get(name) ?? world.slugs.get(bare) ?? world.events.get(`polymarket:${bare}`);
  const found = known ?? findMarket(sandbox, name)?.event;
  if (found) return found;
  const round = readRoundSlug(bare);
  const asset = ROUND_ASSETS.find((candidate) => candidate === round?.asset);
  // Past rounds can be looked up for as long as anybody may remember them.
  if (!round || !asset || Math.abs(round.startsAt - sandbox.now()) > 100 * DAY) return undefined;
  return findRound(world, asset, round.length, round.startsAt);
}

/** A market by its venue id, slug or condition id, with or without the platform before it. */
export function findMarket(sandbox: Sandbox, name: string): WorldMarket | undefined {
  const { markets } = currentWorld(sandbox);
  const bare = name.replace(/^(polymarket|hyperliquid|kalshi):/, '');
  return (
    markets.get(bare) ?? markets.get(bare.toLowerCase()) ?? markets.get(bare.replace(/^outcome-/, 'hip4-'))
  );
}

export const findToken = (sandbox: Sandbox, tokenId: string): TokenPlace | undefined =>
  currentWorld(sandbox).tokens.get(tokenId);

/** What the market paid out, once that is official. */
export function resolutionOf(sandbox: Sandbox, market: WorldMarket): Resolution | undefined {
  return state(sandbox).verdicts.get(market) ?? naturalResolution(market, sandbox.now());
}

/** True while orders are accepted. */
export const isTrading = (sandbox: Sandbox, market: WorldMarket): boolean =>
  sandbox.now() < market.event.endsAt &&
  !state(sandbox).verdicts.has(market) &&
  !state(sandbox).closed.has(market) &&
  !proposalOf(sandbox, market);

/** When the market's book last changed. It is emptied when trading ends. */
export function bookChangedAt(sandbox: Sandbox, market: WorldMarket): number {
  const now = sandbox.now();
  if (isTrading(sandbox, market)) return bookTime(market, now);
  const { verdicts, closed } = state(sandbox);
  const ends = [verdicts.get(market)?.at, closed.get(market), proposalOf(sandbox, market)?.at];
  return Math.min(market.event.endsAt, ...ends.map((at) => at ?? now));
}

/** Ends trading in a market before anything is decided. */
export function closeMarket(sandbox: Sandbox, market: WorldMarket): void {
  state(sandbox).closed.set(market, sandbox.now());
}

/**
 * For tests: makes a market one of the venue's version 2, with the ids of those, or of a later kind (4 to 9). Nobody may hold
 * anything of it yet.
 */
export function moveToVersion2(sandbox: Sandbox, market: WorldMarket, kind?: number): void {
  Object.assign(market, newIdsFor(market.slug, market.negRisk, kind));
  list(currentWorld(sandbox), market);
}

/** Moves a game to a later day, for every bet on it. */
export function postponeGame(sandbox: Sandbox, gameId: string, days: number): void {
  for (const event of allEvents(sandbox)) {
    if (event.odds.kind !== 'game' || event.odds.game.gameId !== gameId) continue;
    event.startsAt += days * DAY;
    event.endsAt += days * DAY;
    event.odds.game.isPostponed = true;
  }
}

export const proposalOf = (sandbox: Sandbox, market: WorldMarket): Proposal | undefined =>
  state(sandbox).proposals.get(market);

/** The undecided markets that must say No when this one says Yes. */
function rivalsOf(sandbox: Sandbox, market: WorldMarket, winner: 0 | 1): WorldMarket[] {
  if (!market.negRisk || winner !== 0) return [];
  return market.event.markets.filter((other) => other !== market && !state(sandbox).verdicts.has(other));
}

/** Puts a result forward, which ends trading; the other markets of a group with one winner follow. */
export function proposeResult(sandbox: Sandbox, market: WorldMarket, winner: 0 | 1): void {
  const { proposals } = state(sandbox);
  const at = sandbox.now();
  proposals.set(market, { winner, at });
  for (const rival of rivalsOf(sandbox, market, winner)) proposals.set(rival, { winner: 1, at });
}

/** Contests the result that was put forward. False when there is none. */
export function disputeResult(sandbox: Sandbox, market: WorldMarket): boolean {
  const proposal = proposalOf(sandbox, market);
  if (proposal) proposal.disputedAt = sandbox.now();
  return proposal !== undefined;
}

/** Decides a market by hand, now; the other markets of a group with one winner follow. */
export function settleMarket(sandbox: Sandbox, market: WorldMarket, winner: 0 | 1, isSplit = false): void {
  const { verdicts } = state(sandbox);
  const at = sandbox.now();
  verdicts.set(market, { winner, at, isSplit });
  for (const rival of rivalsOf(sandbox, market, winner)) verdicts.set(rival, { winner: 1, at });
}

/** How the market stands: its top of the book, or what it paid out. */
export function quoteOf(sandbox: Sandbox, market: WorldMarket): Quote {
  const resolution = resolutionOf(sandbox, market);
  if (resolution) {
    const price = payoutOf(resolution, 0);
    return { price, bid: null, ask: null, last: price, tick: 0.01 };
  }
  const lastTraded = Math.min(proposalOf(sandbox, market)?.at ?? sandbox.now(), market.event.endsAt);
  const quote = tradingQuote(market, lastTraded);
  return isTrading(sandbox, market) ? quote : { ...quote, bid: null, ask: null };
}

/** The chance of one outcome over time, ending in how it stands now. */
export function priceHistory(
  sandbox: Sandbox,
  { market, outcome }: TokenPlace,
  { from, stepMs }: { from: number; stepMs: number },
): { at: number; price: number }[] {
  const seen = (price: number) => Number((outcome === 0 ? price : 1 - price).toFixed(4));
  const now = sandbox.now();
  const resolution = resolutionOf(sandbox, market);
  const until = Math.min(proposalOf(sandbox, market)?.at ?? now, resolution?.at ?? now, market.event.endsAt);
  const opened = opensAt(market.event);
  const points: { at: number; price: number }[] = [];
  for (let at = Math.max(from, opened); at < until; at += stepMs) {
    points.push({ at, price: seen(tradingQuote(market, at).price) });
  }
  points.push({ at: Math.max(until, opened), price: seen(quoteOf(sandbox, market).price) });
  return points;
}

/** When trading began. Games trade for days before they are played. */
export function opensAt(event: WorldEvent): number {
  return event.odds.kind === 'game'
    ? event.startsAt - (3 + (hashText(event.slug) % 4)) * DAY
    : event.startsAt;
}

/** Dollars traded so far; it grows with every look. */
export function volumeOf(event: WorldEvent, at: number): number {
  const days = Math.max(Math.min(at, event.endsAt) - opensAt(event), 0) / DAY;
  return Math.round(event.volume24h * (0.4 + days * (0.5 + 0.3 * chanceAt(hashText(event.slug), 1))));
}

/**
 * Tells every change of the world from now on: moved prices, trades, verdicts, new markets. For the live
 * sockets. Returns a function that ends it.
 */
export function subscribeToMarkets(sandbox: Sandbox, listener: (change: MarketChange) => void): () => void {
  const world = currentWorld(sandbox);
  if (world.listeners.size === 0) {
    // Only what changes from here on is published.
    world.toldAt = sandbox.now();
    for (const { market } of world.tokens.values()) world.told.set(market, standingOf(sandbox, market));
  }
  world.listeners.add(listener);
  return () => {
    world.listeners.delete(listener);
  };
}

function standingOf(sandbox: Sandbox, market: WorldMarket) {
  const { bid, ask } = quoteOf(sandbox, market);
  return { bid, ask, resolved: resolutionOf(sandbox, market) !== undefined };
}

/** Looks at the world and tells the listeners what is new. */
function publishChanges(sandbox: Sandbox): void {
  if (state(sandbox).listeners.size === 0) return;
  const world = currentWorld(sandbox);
  const at = sandbox.now();
  const tell = (change: MarketChange) => {
    for (const listener of world.listeners) listener(change);
  };
  for (const event of world.events.values()) {
    for (const market of event.markets) {
      const before = world.told.get(market);
      if (before?.resolved) continue;
      const standing = standingOf(sandbox, market);
      world.told.set(market, standing);
      if (!before) tell({ kind: 'opened', market, at });
      const resolution = standing.resolved ? resolutionOf(sandbox, market) : undefined;
      if (resolution) {
        tell({ kind: 'resolved', market, resolution, at });
        continue;
      }
      if (before && (before.bid !== standing.bid || before.ask !== standing.ask)) {
        tell({ kind: 'price', market, quote: quoteOf(sandbox, market), at });
      }
      if (!isTrading(sandbox, market)) continue;
      for (const trade of tradesBetween(market, world.toldAt, at, 5))
        tell({ kind: 'trade', market, trade, at });
    }
  }
  world.toldAt = at;
}

/** Publishes the changes twice a second. */
export function movingMarkets(sandbox: Sandbox): void {
  sandbox.onTick(500, () => publishChanges(sandbox));
}
