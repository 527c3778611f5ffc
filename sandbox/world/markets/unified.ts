/*
 * Translates world events and their markets into the unified records of the app's predictions
 * code. An event's record contains those of its markets, and both read status, quotes and volume
 * from the world at the sandbox's present time. Liquidity and volume are known per event and are
 * divided among its markets by a fixed weighting. Events on hyperliquid take their own branch for
 * refs, chain, precision and quotes. Finished records pass through withGaps together with a table
 * of the fields concerned.
 */
import type {
  ComboEligibility,
  UnifiedEvent,
  UnifiedMarket,
} from '../../../src/core/predictions/unifiedRecords.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../gaps.ts';
import { hashText } from '../noise.ts';
import { ASSETS, isAsset } from '../tokens/assets.ts';
import { letterArt, motifArt } from './artPaths.ts';
import { leagueById } from './catalogue/leagues.ts';
import { tagLabel } from './catalogue/tags.ts';
import { DAY, type WorldEvent, type WorldMarket } from './catalogue/worldModel.ts';
import { tradingQuote } from './quotes.ts';
import { isTrading, opensAt, quoteOf, resolutionOf, volumeOf } from './world.ts';

export interface View {
  /** Where pictures are served: the address that the request came to. */
  origin: string;
  /**
   * Asks for comboEligibility on each market; hyperliquid markets go without it even then.
   */
  includeCombos: boolean;
}

const iso = (at: number) => new Date(at).toISOString();

export function eventImage(event: WorldEvent): string {
  // Art is written as a shape and an optional name, such as coin:BTC. A coin that is not a known
  // asset falls through to the motif drawing at the end.
  const [shape, name = ''] = (event.art ?? 'world').split(':');
  if (shape === 'coin' && isAsset(name)) return letterArt('coin', name, ASSETS[name].color);
  if (shape === 'league') return motifArt(leagueById(name)?.motif ?? 'sports', event.slug);
  return motifArt(shape ?? 'world', event.slug);
}

export function eventStatus(sandbox: Sandbox, event: WorldEvent): 'active' | 'closed' | 'resolved' {
  // Resolved needs all markets to be resolved, while a single trading market keeps an event
  // active. Anything between the two is closed.
  if (event.markets.every((market) => resolutionOf(sandbox, market))) return 'resolved';
  return event.markets.some((market) => isTrading(sandbox, market)) ? 'active' : 'closed';
}

const isInPlay = (event: WorldEvent, now: number) =>
  event.odds.kind === 'game' && now >= event.startsAt && now < event.endsAt;

/** Which markets can be a leg of a combo. Most can; the catalogue never knows all. */
export function comboEligibility(sandbox: Sandbox, market: WorldMarket): ComboEligibility {
  // The hash ties the result to the market, so it stays the same between requests. Of the 20
  // values, 0 means unknown, 1 to 4 ineligible, and the rest eligible for as long as the market
  // trades.
  const luck = hashText(`combo/${market.conditionId}`) % 20;
  if (luck === 0) return { state: 'unknown', catalogStatus: 'warming' };
  // Cut down to the minute, so that requests within one minute get the same answer.
  const checkedAt = iso(Math.floor(sandbox.now() / 60_000) * 60_000);
  const checked = { revision: 'combo-catalog-7', checkedAt };
  if (luck < 5 || !isTrading(sandbox, market))
    return { state: 'ineligible', catalogStatus: 'fresh', ...checked };
  // The side at the end keeps the two ids apart even if the shortened token ids were alike.
  const position = (side: 0 | 1) => `${market.tokenIds[side].slice(0, 40)}${side}`;
  return {
    state: 'eligible',
    catalogStatus: 'fresh',
    comboPositionIds: [position(0), position(1)],
    ...checked,
  };
}

function marketPrice(sandbox: Sandbox, market: WorldMarket, outcome: 0 | 1): number {
  const { price } = quoteOf(sandbox, market);
  return outcome === 0 ? price : Number((1 - price).toFixed(4));
}

/** Each market's part of the event's trading. */
const share = (market: WorldMarket): number => {
  // Earlier markets weigh more. With three markets the weights 1/1.5, 1/2.5 and 1/3.5 give about
  // 49, 30 and 21 percent. A lone market gets everything.
  const weight = (index: number) => 1 / (index + 1.5);
  const sum = market.event.markets.reduce((total, { index }) => total + weight(index), 0);
  return weight(market.index) / sum;
};

/** How much the first outcome's price has moved in a day, or since trading began. */
export function dayChangeOf(sandbox: Sandbox, market: WorldMarket): number {
  // A market younger than a day is compared with its opening, as there is no earlier price to go
  // by. From 0.55 then to 0.62 now gives 0.07.
  const dayAgo = Math.max(sandbox.now() - DAY, opensAt(market.event));
  return Number((quoteOf(sandbox, market).price - tradingQuote(market, dayAgo).price).toFixed(4));
}

const REF_GAPS = { slug: undefined, gameId: undefined };

/** What the venue does not tell of every market. Nobody may have traded it yet, or one side of its book be empty. */
const MARKET_GAPS = {
  description: null,
  imageUrl: null,
  bestBid: null,
  bestAsk: null,
  lastPrice: null,
  spread: null,
  groupItemTitle: undefined,
  oneDayPriceChange: undefined,
  endDate: null,
} as const;

export function toUnifiedMarket(sandbox: Sandbox, market: WorldMarket, view: View): UnifiedMarket {
  const { event } = market;
  const now = sandbox.now();
  const quote = quoteOf(sandbox, market);
  const trading = isTrading(sandbox, market);
  const resolution = resolutionOf(sandbox, market);
  const isHip4 = event.platform === 'hyperliquid';
  const gameId = event.odds.kind === 'game' ? event.odds.game.gameId : undefined;
  const refs: Record<string, string> = isHip4
    ? { outcomeId: String(market.outcomeId) }
    : withGaps({ slug: market.slug, ...(gameId ? { gameId } : {}) }, market.slug, REF_GAPS);
  // Both outcomes keep a null status while unresolved and after a split, since neither won.
  // Precision is counted from the tick's digits: 0.01 gives 2 and 0.001 gives 3. The market's
  // shares are rounded one by one, so they may not add up exactly to the event's figures.
  const unified: UnifiedMarket = {
    id: `${event.platform}:${market.id}`,
    platform: event.platform,
    platformIds: { platform: event.platform, platformId: market.id, refs },
    eventId: `${event.platform}:${event.id}`,
    slug: market.slug,
    question: market.question,
    description: event.description,
    imageUrl: `${view.origin}${eventImage(event)}`,
    outcomes: ([0, 1] as const).map((index) => ({
      index,
      name: market.outcomes[index],
      price: marketPrice(sandbox, market, index),
      tokenId: market.tokenIds[index],
      status: resolution && !resolution.isSplit ? (resolution.winner === index ? 'won' : 'lost') : null,
    })),
    status: trading ? 'open' : resolution ? 'resolved' : 'closed',
    tradingActive: trading,
    isNegRisk: market.negRisk && !isHip4,
    isYieldBearing: false,
    bestBid: isHip4 ? null : quote.bid,
    bestAsk: isHip4 ? null : quote.ask,
    lastPrice: isHip4 ? null : quote.last,
    spread:
      isHip4 || quote.bid === null || quote.ask === null ? null : Number((quote.ask - quote.bid).toFixed(4)),
    liquidity: Math.round(event.liquidity * share(market)),
    volume: Math.round(volumeOf(event, now) * share(market)),
    volume24h: Math.round(event.volume24h * share(market)),
    chain: isHip4
      ? { chainId: 0, chainName: 'Hyperliquid', currency: 'USDC', conditionId: market.conditionId }
      : { chainId: 137, chainName: 'Polygon', currency: 'USDC', conditionId: market.conditionId },
    decimalPrecision: isHip4 ? 2 : String(quote.tick).length - '0.'.length,
    feeRateBps: 0,
    sportsData: market.sports ?? null,
    oneDayPriceChange: dayChangeOf(sandbox, market),
    createdAt: iso(opensAt(event)),
    endDate: iso(event.endsAt),
    resolvedAt: resolution ? iso(resolution.at) : null,
  };
  // Set only when there is a title, so that the key is absent otherwise instead of being present
  // as undefined.
  if (market.groupItemTitle !== undefined) unified.groupItemTitle = market.groupItemTitle;
  if (view.includeCombos && !isHip4) unified.comboEligibility = comboEligibility(sandbox, market);
  return withGaps(unified, unified.id, MARKET_GAPS);
}

/**
 * Unlike the other fields, live is left undefined rather than null, and tags become an empty list.
 */
const EVENT_GAPS = {
  variantData: null,
  description: null,
  imageUrl: null,
  category: null,
  tags: [],
  startDate: null,
  endDate: null,
  live: undefined,
};

export function toUnifiedEvent(sandbox: Sandbox, event: WorldEvent, view: View): UnifiedEvent {
  const now = sandbox.now();
  const isHip4 = event.platform === 'hyperliquid';
  const game = event.odds.kind === 'game' ? event.odds.game : undefined;
  const refs: Record<string, string> = isHip4
    ? {}
    : withGaps({ slug: event.slug, ...(game ? { gameId: game.gameId } : {}) }, event.slug, REF_GAPS);
  // Also decides live for hyperliquid events, which count as live while active. Elsewhere live
  // means a game between its start and its end, so an event without a game is never live.
  const status = eventStatus(sandbox, event);
  const unified: UnifiedEvent = {
    id: `${event.platform}:${event.id}`,
    slug: event.slug,
    platform: event.platform,
    platformIds: { platform: event.platform, platformId: event.id, refs },
    parentEventId: null,
    title: event.title,
    description: event.description,
    imageUrl: `${view.origin}${eventImage(event)}`,
    category: tagLabel(event.tags[0] ?? 'general'),
    tags: event.tags.map(tagLabel),
    variant: event.variant,
    variantData: game ? { gameId: game.gameId, league: game.league } : null,
    status,
    startDate: iso(opensAt(event)),
    endDate: iso(event.endsAt),
    liquidity: event.liquidity,
    volume: volumeOf(event, now),
    volume24h: event.volume24h,
    markets: event.markets.map((market) => toUnifiedMarket(sandbox, market, view)),
    marketCount: event.markets.length,
    live: isHip4 ? status === 'active' : isInPlay(event, now),
  };
  return withGaps(unified, unified.id, EVENT_GAPS);
}
