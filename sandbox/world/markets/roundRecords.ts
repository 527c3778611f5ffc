/*
 * Turns a round's slug into a Round, which joins the parsed name to its world event and market,
 * and derives from it what clients are told. Stepping along a series goes through slugs built on
 * the usual time grid, even after an early end has moved an event's own times. Ending a round
 * changes the shared events in place, so later records and verdicts follow from the new times. A
 * record is put together from the verdict, the prices at start and now, the lifecycle and the top
 * of the book, and then passes through withGaps.
 */
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../gaps.ts';
import { ASSETS, type AssetSymbol } from '../tokens/assets.ts';
import { letterArt } from './artPaths.ts';
import type { WorldEvent, WorldMarket } from './catalogue/worldModel.ts';
import { bookOf, MIN_ORDER_SHARES, type Resolution } from './quotes.ts';
import { type RoundOdds, roundPrice } from './roundPrice.ts';
import { ROUND_LENGTHS, type RoundLength, readRoundSlug, roundSlug, roundStart } from './rounds.ts';
import { findEvent, isTrading, quoteOf, resolutionOf, settleMarket, volumeOf } from './world.ts';

/** Up-or-down rounds as the backend tells them, in lists and over the socket. Times are seconds unless named. */

export interface Round {
  slug: string;
  asset: AssetSymbol;
  length: RoundLength;
  event: WorldEvent;
  odds: RoundOdds;
  market: WorldMarket;
}

/**
 * Gives undefined unless the slug parses, its event exists with a market, and the event's odds are
 * of the round kind. The last check also narrows the type, so a Round carries RoundOdds and
 * callers need not test again.
 */
export function findRound(sandbox: Sandbox, slug: string): Round | undefined {
  const named = readRoundSlug(slug);
  const event = findEvent(sandbox, slug);
  const market = event?.markets[0];
  if (!named || !market || event?.odds.kind !== 'round') return undefined;
  return { slug, asset: named.asset, length: named.length, event, odds: event.odds, market };
}

/** The round of a series that runs now, or one that stands some places away from it. */
export function roundAt(
  sandbox: Sandbox,
  asset: AssetSymbol,
  length: RoundLength,
  away = 0,
): Round | undefined {
  // The grid gives the usual start, but a round ended early is already over. If the 5m round of
  // 12:00 was ended at 12:02, then at 12:03 the loop passes it and settles on the 12:05 slug,
  // whose event has been running since 12:02. A round that is not found counts as endless, which
  // stops the loop.
  let start = roundStart(length, sandbox.now());
  const at = (startsAt: number) => findRound(sandbox, roundSlug(asset, length, startsAt));
  // Somebody may have ended it early.
  while ((at(start)?.event.endsAt ?? Number.POSITIVE_INFINITY) <= sandbox.now())
    start += ROUND_LENGTHS[length];
  // Places are counted on the grid from the running round, because slugs keep the usual start even
  // when an event's startsAt was moved.
  return at(start + away * ROUND_LENGTHS[length]);
}

type RoundOutcome = 'UP' | 'DOWN' | 'SPLIT';

/** Ends a round now. The next one of its series begins at once, and lasts until its usual end. */
export function endRound(sandbox: Sandbox, { market, event, asset, length }: Round, outcome: RoundOutcome) {
  // Must be looked up before endsAt changes. Afterwards roundAt would count this round as over and
  // step one place too far.
  const next = roundAt(sandbox, asset, length, 1);
  // Cut down to whole seconds, since records give these times divided by 1000. It is never later
  // than the clock, so roundAt sees the round as ended at once.
  const now = Math.floor(sandbox.now() / 1000) * 1000;
  event.endsAt = now;
  // Moving startsAt also moves the moment at which the next round's target price is taken. Its
  // slug and endsAt stay as they were.
  if (next) next.event.startsAt = now;
  // A split still hands over 0 as the winner, so readers must look at the split flag first, as
  // outcomeOf does.
  settleMarket(sandbox, market, outcome === 'DOWN' ? 1 : 0, outcome === 'SPLIT');
  return next;
}

/** Whose price decides. */
export const sourceOf = ({ asset, length, odds }: Round) => {
  if (length === '1h' || length === 'daily') {
    return {
      resolutionSource: `https://www.binance.com/en/trade/${asset}_USDT`,
      resolverFeed: 'BINANCE_SPOT',
    };
  }
  const stream = `https://data.chain.link/streams/${asset.toLowerCase()}-usd`;
  // Of the lengths that get this far, 4h has no averaging, while 5m and 15m name their window in
  // both the address and the feed.
  if (!odds.averagedOver) return { resolutionSource: stream, resolverFeed: 'CHAINLINK_STREAM' };
  return {
    resolutionSource: `${stream}-twap-${odds.averagedOver}s`,
    resolverFeed: `CHAINLINK_TWAP_${odds.averagedOver}S`,
    resolverWindowSeconds: odds.averagedOver,
  };
};

const outcomeOf = ({ winner, isSplit }: Resolution): RoundOutcome =>
  isSplit ? 'SPLIT' : winner === 0 ? 'UP' : 'DOWN';

/** The price at the end. For a verdict by hand it is put on the side that won. */
function finalPrice({ odds, event, length }: Round, resolution: Resolution): number {
  const target = roundPrice(odds, event.startsAt);
  // A round settled before its end is priced at the moment of settling, not at an end that still
  // lies ahead.
  const price = roundPrice(odds, Math.min(event.endsAt, resolution.at));
  const outcome = outcomeOf(resolution);
  if (outcome === 'SPLIT') return target;
  // The same price again is up, but for the daily rounds, which it splits.
  if (price === target && (outcome === 'DOWN' || length === 'daily')) {
    // Moves a tie by a hundredth of a percent to the side that won: a target of 100 becomes 99.99
    // for down, or 100.01 for a daily round that went up.
    return Number((target * (outcome === 'UP' ? 1.0001 : 0.9999)).toFixed(8));
  }
  // Where the real price contradicts the verdict, it is mirrored across the target. With a target
  // of 100 and a price of 103, a verdict of down reports 97, so the distance stays and the side
  // changes.
  return price >= target === (outcome === 'UP') ? price : Number((2 * target - price).toFixed(8));
}

/** How a round ended, once that is official. */
export function roundVerdict(sandbox: Sandbox, round: Round) {
  const resolution = resolutionOf(sandbox, round.market);
  return resolution && verdictOf(round, resolution);
}

/**
 * The observed time is the same moment that finalPrice goes by, and can be earlier than the
 * official one. A split leaves out winningTokenId altogether, as spreading false adds no key.
 */
export function verdictOf(round: Round, resolution: Resolution) {
  const { event, market, odds } = round;
  const outcome = outcomeOf(resolution);
  return {
    outcome,
    targetPrice: roundPrice(odds, event.startsAt),
    finalPrice: finalPrice(round, resolution),
    sourceObservedAtMs: Math.min(event.endsAt, resolution.at),
    resolvedAtMs: resolution.at,
    ...(outcome !== 'SPLIT' && { winningTokenId: market.tokenIds[resolution.winner] }),
    ...sourceOf(round),
  };
}

const SERIES_NAMES: Partial<Record<RoundLength, string>> = { '1h': 'hourly' };
export const seriesSlug = (asset: string, length: RoundLength): string =>
  `${asset.toLowerCase()}-up-or-down-${SERIES_NAMES[length] ?? length}`;

export const coinOf = (origin: string, asset: AssetSymbol) => ({
  asset,
  assetName: ASSETS[asset].name,
  icon: `${origin}${letterArt('coin', asset, ASSETS[asset].color)}`,
  binancePair: `${asset}USDT`,
});

export type RoundRecord = ReturnType<typeof roundRecord>;

/**
 * The fields handed to withGaps, with the value that stands for a gap. openPrice and currentPrice
 * are not among them, though targetPrice, which repeats openPrice, is.
 */
const ROUND_GAPS = {
  question: undefined,
  description: undefined,
  assetName: undefined,
  assetFullName: undefined,
  icon: undefined,
  binancePair: undefined,
  seriesSlug: undefined,
  candleInterval: undefined,
  candleStartTime: undefined,
  endDate: undefined,
  timeRemaining: undefined,
  active: undefined,
  isResolved: undefined,
  resolvedOutcome: undefined,
  settlementOutcome: undefined,
  resolutionSource: undefined,
  // With neither of the two, nobody could say how a round stands.
  targetPrice: undefined,
  priceChangeAbsolute: undefined,
  priceChange: undefined,
  direction: undefined,
  hasLiquidity: undefined,
  tradable: undefined,
  tickSize: undefined,
  minOrderSize: undefined,
  feeRateBps: undefined,
  volume24h: undefined,
  liquidity: undefined,
};

/** One round with everything that is known of it. */
export function roundRecord(sandbox: Sandbox, round: Round, origin: string) {
  const { slug, asset, length, event, market, odds } = round;
  const now = sandbox.now();
  const verdict = roundVerdict(sandbox, round);
  const hasStarted = now >= event.startsAt;
  // Null until the round starts, and then the change, its percentage and the direction are null
  // too.
  const openPrice = hasStarted ? roundPrice(odds, event.startsAt) : null;
  // Once there is a verdict its final price is used, so the direction cannot contradict the
  // outcome; a split comes out as FLAT. Between the end and the verdict the price stands still at
  // endsAt.
  const currentPrice = verdict?.finalPrice ?? roundPrice(odds, Math.min(event.endsAt, now));
  // In the coin's own price units; priceChange below is in percent. An open of 200 and a current
  // price of 203 give 3 and 1.5.
  const change = openPrice === null ? null : Number((currentPrice - openPrice).toFixed(8));
  const { assetName, ...coin } = coinOf(origin, asset);
  // The null comes first so that sourceOf can replace it. Rounds without averaging then carry an
  // explicit null instead of lacking the field.
  const { resolutionSource, resolverWindowSeconds } = { resolverWindowSeconds: null, ...sourceOf(round) };
  const record = {
    slug,
    conditionId: market.conditionId,
    tokenIds: { up: market.tokenIds[0], down: market.tokenIds[1] },
    question: event.title,
    description: event.description,
    marketType: 'UP_OR_DOWN',
    ...coin,
    assetName,
    assetFullName: assetName,
    candleInterval: length,
    seriesSlug: seriesSlug(asset, length),
    candleStartTime: event.startsAt / 1000,
    candleEndTime: event.endsAt / 1000,
    endDate: new Date(event.endsAt).toISOString(),
    timeRemaining: Math.max(Math.ceil((event.endsAt - now) / 1000), 0),
    ...lifecycleOf(sandbox, round),
    isResolved: verdict !== undefined,
    resolvedOutcome: verdict?.outcome ?? null,
    settlementOutcome: verdict?.outcome ?? null,
    resolution: verdict ?? null,
    resolutionSource,
    resolverWindowSeconds,
    openPrice,
    targetPrice: openPrice,
    currentPrice,
    priceChangeAbsolute: change,
    priceChange:
      change === null || openPrice === null ? null : Number(((change / openPrice) * 100).toFixed(4)),
    direction: change === null ? null : change > 0 ? 'UP' : change < 0 ? 'DOWN' : 'FLAT',
    ...bookTop(sandbox, round),
    minOrderSize: MIN_ORDER_SHARES,
    feeRateBps: 0,
    volume24h: volumeOf(event, now),
    liquidity: event.liquidity,
  };
  return withGaps(record, slug, ROUND_GAPS);
}

function lifecycleOf(sandbox: Sandbox, { event, market }: Round) {
  // The order matters: a resolution outranks the clock, so a market settled before its start is
  // RESOLVED and not UPCOMING. What has started but neither trades nor is resolved is waiting for
  // its verdict.
  const lifecycle = resolutionOf(sandbox, market)
    ? 'RESOLVED'
    : sandbox.now() < event.startsAt
      ? 'UPCOMING'
      : isTrading(sandbox, market)
        ? 'OPEN'
        : 'AWAITING_RESOLUTION';
  return { lifecycle, active: lifecycle === 'OPEN' };
}

/** What each side costs, and whether it can be bought now. */
function bookTop(sandbox: Sandbox, round: Round) {
  const { market } = round;
  const { price, tick } = quoteOf(sandbox, market);
  const { lifecycle } = lifecycleOf(sandbox, round);
  const prices = { upPrice: price, downPrice: Number((1 - price).toFixed(4)), tickSize: tick };
  if (lifecycle !== 'OPEN') {
    return { ...prices, quotes: null, hasLiquidity: false, tradable: false, tradableReason: lifecycle };
  }
  const side = (outcome: 0 | 1) => {
    const { bids, asks } = bookOf(market, outcome, sandbox.now());
    // Books are listed from the best level outwards, so the first entry is the top. An empty side
    // gives null.
    const [bestBid = null, bestAsk = null] = [bids[0]?.price, asks[0]?.price];
    const mid = bestBid === null || bestAsk === null ? null : Number(((bestBid + bestAsk) / 2).toFixed(4));
    return { bestBid, bestAsk, mid, lastTrade: mid, updatedAtMs: sandbox.now() };
  };
  // An open round is priced at what a buyer pays, so the two sides can add up to more than 1. A
  // first book of 0.49 to 0.50 gives 0.50 for up and, mirrored, 0.51 for down.
  const quotes = { up: side(0), down: side(1) };
  // Only asks count, since buying takes from them. The down book mirrors the up book, so a lack of
  // bids for up shows here as DOWN. If both are missing, UP is named.
  const missing = quotes.up.bestAsk === null ? 'UP' : quotes.down.bestAsk === null ? 'DOWN' : undefined;
  return {
    ...prices,
    upPrice: quotes.up.bestAsk ?? prices.upPrice,
    downPrice: quotes.down.bestAsk ?? prices.downPrice,
    quotes,
    hasLiquidity: !missing,
    tradable: !missing,
    tradableReason: missing ? `${missing}_ASK_UNAVAILABLE` : null,
  };
}
