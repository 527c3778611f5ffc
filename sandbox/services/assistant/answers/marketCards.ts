/*
 * Turns markets, events, games and rounds of the sandbox into the records that answers carry as
 * cards. `marketCard` is the base: event and game cards embed its result for their markets, and a
 * comparison reads its figures from finished market cards instead of asking the sandbox again.
 * Each card is stamped with the sandbox's time and has an id that begins with its sort, which
 * citations and comparisons use to point at it. Nothing is cached, so a card shows the state at
 * the moment it was built.
 */
import type {
  AssistantComparisonArtifact,
  AssistantEventArtifact,
  AssistantMarketArtifact,
  AssistantSportsGameArtifact,
  AssistantUpDownRoundArtifact,
} from '../../../../src/core/predictions/assistant/assistantRecords.ts';
import type { WorldEvent, WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { type Round, roundRecord } from '../../../world/markets/roundRecords.ts';
import { isLive, periodAt, scoreOf, type WorldGame } from '../../../world/markets/scoreboard.ts';
import { eventImage, toUnifiedMarket } from '../../../world/markets/unified.ts';
import { isTrading, quoteOf } from '../../../world/markets/world.ts';
import type { Question } from './reply.ts';
import { resolutionUrl } from './sources.ts';
import { cents, day, dollars, percent } from './wording.ts';

/**
 * Only what building a card needs. A whole `Question` fits as well, so the answers pass theirs on
 * unchanged.
 */
export type Place = Pick<Question, 'sandbox' | 'origin'>;

/**
 * Uses the sandbox's clock, not the machine's, so that the stamp belongs to the same moment as the
 * prices beside it.
 */
export const observed = ({ sandbox }: Place) => ({ observedAt: new Date(sandbox.now()).toISOString() });

/** With the figures that the market's own page has. */
export function marketCard(place: Place, market: WorldMarket): AssistantMarketArtifact {
  const { sandbox, origin } = place;
  const unified = toUnifiedMarket(sandbox, market, { origin, includeCombos: true });
  const { comboEligibility: combo, bestBid, bestAsk, spread } = unified;
  // Figures that arrive as text are turned into numbers. Bid and ask are tested for null first,
  // because `Number(null)` is 0 and an empty side of the book would look like a price of zero.
  // Combo fields are added only to eligible markets: outcome 0 takes the first position id and
  // YES, the other the second id and NO.
  return {
    ...observed(place),
    id: `market:${market.id}`,
    kind: 'market',
    platform: unified.platform,
    unifiedMarketId: unified.id,
    title: market.question,
    status: unified.status,
    slug: market.slug,
    conditionId: market.conditionId,
    eventId: unified.eventId,
    imageUrl: unified.imageUrl,
    acceptingOrders: unified.tradingActive,
    endDate: unified.endDate,
    volume: Number(unified.volume),
    volume24h: Number(unified.volume24h),
    liquidity: Number(unified.liquidity),
    bestBid: bestBid === null ? null : Number(bestBid),
    bestAsk: bestAsk === null ? null : Number(bestAsk),
    spread,
    feeRateBps: unified.feeRateBps,
    ...(unified.tradingActive && { feeStatus: 'requires_live_execution_preview' }),
    resolution: market.event.description,
    resolutionSourceUrl: resolutionUrl(sandbox, market),
    outcomes: unified.outcomes.map(({ name, price, index, tokenId }) => ({
      label: name,
      price,
      outcomeIndex: index,
      conditionId: market.conditionId,
      outcomeTokenId: tokenId,
      ...(combo?.state === 'eligible' && {
        comboPositionId: combo.comboPositionIds[index === 0 ? 0 : 1],
        comboSide: index === 0 ? 'YES' : 'NO',
        comboCatalogRevision: combo.revision,
        comboCheckedAt: combo.checkedAt,
      }),
    })),
  };
}

/** More than these are on the event's own page. */
const LISTED_MARKETS = 8;

/** Open markets, the likeliest first. */
export const leadersOf = ({ sandbox }: Place, event: WorldEvent): WorldMarket[] =>
  event.markets
    .filter((market) => isTrading(sandbox, market))
    .sort((one, other) => quoteOf(sandbox, other).price - quoteOf(sandbox, one).price);

export function eventCard(place: Place, event: WorldEvent): AssistantEventArtifact {
  // The full list of open markets is kept beside the cut one, because the counts need both. With
  // 20 markets of which 12 are trading, `marketCount` is 20, `openMarketCount` 12,
  // `displayedMarketCount` 8, and `hasMoreMarkets` is true.
  const open = leadersOf(place, event);
  const listed = open.slice(0, LISTED_MARKETS);
  return {
    ...observed(place),
    id: `event:${event.id}`,
    kind: 'event',
    platform: event.platform,
    unifiedEventId: `${event.platform}:${event.id}`,
    eventId: event.id,
    slug: event.slug,
    title: event.title,
    imageUrl: `${place.origin}${eventImage(event)}`,
    volume24h: event.volume24h,
    liquidity: event.liquidity,
    markets: listed.map((market) => marketCard(place, market)),
    marketCount: event.markets.length,
    openMarketCount: open.length,
    snapshotMarketCount: open.length,
    coveredMarketCount: open.length,
    displayedMarketCount: listed.length,
    marketCoverage: 'complete',
    hasMoreMarkets: open.length > listed.length,
  };
}

export function gameCard(place: Place, game: WorldGame): AssistantSportsGameArtifact {
  const now = place.sandbox.now();
  const { plan, league, slug, events } = game;
  const { period, clock } = periodAt(game, now);
  const score = scoreOf(game, now);
  // Consulted only after `isLive`: a game that has begun and is not live is "Final". "Postponed"
  // and "Scheduled" are therefore told only before the start time. Period and score are left out
  // of the card, not set empty, when they do not apply.
  const hasBegun = now >= game.startsAt;
  return {
    ...observed(place),
    id: `game:${plan.gameId}`,
    kind: 'sports_game',
    gameId: plan.gameId,
    slug,
    title: `${plan.home} vs. ${plan.away}`,
    league: league.name,
    ...(isLive(game, now) && { period: [period.toUpperCase(), clock].filter(Boolean).join(' ') }),
    status: isLive(game, now) ? 'Live' : hasBegun ? 'Final' : plan.isPostponed ? 'Postponed' : 'Scheduled',
    ...(score && { score: { home: score.home, away: score.away } }),
    markets: (events[0]?.markets ?? [])
      .filter((market) => isTrading(place.sandbox, market))
      .map((market) => marketCard(place, market)),
  };
}

/**
 * A state that has no entry here is shown under its raw name, through the `??` in `roundCard`.
 */
const LIFECYCLES: Record<string, string> = {
  UPCOMING: 'Upcoming',
  OPEN: 'Open',
  AWAITING_RESOLUTION: 'Awaiting result',
  RESOLVED: 'Decided',
};

export function roundCard(place: Place, round: Round): AssistantUpDownRoundArtifact {
  // Prices, target and result all come from this one record, so they agree with each other.
  // `finalPrice` stays undefined until there is a resolution, and a reason is given only when the
  // round cannot be traded.
  const record = roundRecord(place.sandbox, round, place.origin);
  return {
    ...observed(place),
    id: `round:${round.slug}`,
    kind: 'up_down_round',
    slug: round.slug,
    asset: round.asset,
    timeframe: round.length,
    lifecycle: LIFECYCLES[record.lifecycle] ?? record.lifecycle,
    tradable: record.tradable,
    ...(!record.tradable && { tradableReason: 'Takes no orders now' }),
    upPrice: record.upPrice,
    downPrice: record.downPrice,
    targetPrice: record.targetPrice,
    finalPrice: record.resolution?.finalPrice,
    outcome: record.resolvedOutcome,
    resolutionSource: record.resolutionSource,
  };
}

/** Sets the cards side by side; they must stand in the same answer. */
export function comparisonCard(
  place: Place,
  markets: readonly AssistantMarketArtifact[],
): AssistantComparisonArtifact {
  type Read = (market: AssistantMarketArtifact) => string | null;
  // Null and undefined both become null, for a cell without a figure, while 0 is written out as a
  // real value. A plain truth test would lose a spread or a volume of zero.
  const known = (value: number | null | undefined, write: (value: number) => string) =>
    value == null ? null : write(value);
  // Each row pairs a label with a reader that is run over the markets in turn. Its values thus
  // stand in the same order as `marketIds`; with three markets, each row has three values.
  const rows: [string, Read][] = [
    ['First outcome', ({ outcomes: [first] }) => first?.label ?? null],
    ['Its chance', ({ outcomes: [first] }) => known(first?.price, percent)],
    ['Best ask', ({ bestAsk }) => known(bestAsk, cents)],
    ['Spread', ({ spread }) => known(spread, cents)],
    ['24h volume', ({ volume24h }) => known(volume24h, dollars)],
    ['Liquidity', ({ liquidity }) => known(liquidity, dollars)],
    ['Decided', ({ endDate }) => known(endDate ? Date.parse(endDate) : null, day)],
  ];
  // The id is cut to 512 characters and may lose its tail, so the markets should be taken from
  // `marketIds`, which is complete.
  return {
    ...observed(place),
    id: `comparison:${markets.map(({ id }) => id).join()}`.slice(0, 512),
    kind: 'comparison',
    title: 'Side by side',
    marketIds: markets.map(({ id }) => id),
    rows: rows.map(([label, read]) => ({ label, values: markets.map(read) })),
  };
}
