import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { parseNumeric } from '@/core/records';
import { pickFirstNumber } from '../numbers';
import {
  bookMiddle,
  byProbability,
  extractOutcomes,
  isYesNoName,
  type ParsedOutcome,
  pairSide,
} from './marketOutcomes';
import { deriveOdds } from './odds';

export const isOpenForTrading = ({ status, tradingActive }: UnifiedMarket): boolean =>
  status === 'open' && tradingActive === true;

/** Markets that ask questions of their own, such as a game's winner and its total; not one list of answers. */
export function hasIndependentEventMarkets(event: UnifiedEvent): boolean {
  const markets = event.markets ?? [];
  return (
    markets.length > 1 &&
    markets.some(({ outcomes }) => outcomes?.length > 1 && !outcomes.every(({ name }) => isYesNoName(name)))
  );
}

/** The market that stands for the event on a card; none when several could. */
export function selectPrimaryMarket(event: UnifiedEvent): UnifiedMarket | undefined {
  const markets = event.markets ?? [];
  if (hasIndependentEventMarkets(event)) {
    const named = event.slug ? markets.find(({ slug }) => slug === event.slug) : undefined;
    const moneylines = markets.filter(({ sportsData }) => sportsData?.marketType === 'moneyline');
    return named ?? (moneylines.length === 1 ? moneylines[0] : undefined);
  }
  let primary: UnifiedMarket | undefined;
  for (const market of markets) {
    if (!primary || isAhead(market, primary)) primary = market;
  }
  return primary;
}

/** Open markets before closed ones, then the busiest. */
function isAhead(market: UnifiedMarket, other: UnifiedMarket): boolean {
  const isOpen = isOpenForTrading(market);
  if (isOpen !== isOpenForTrading(other)) return isOpen;
  return dayVolume(market) > dayVolume(other);
}

const dayVolume = ({ volume24h, volume }: UnifiedMarket): number => pickFirstNumber(volume24h, volume) ?? 0;

interface EventOutcomesOptions {
  /** Also the answers whose markets no longer trade. */
  includeClosed?: boolean;
}

/**
 * The rows of an event: the outcomes of its one or primary market, or one row per market where each market is
 * one possible answer. Answers keep their own markets' chances, so the rows need not sum to 1.
 */
export function extractEventOutcomes(
  event: UnifiedEvent,
  options: EventOutcomesOptions = {},
): ParsedOutcome[] {
  const markets = event.markets ?? [];
  if (markets.length <= 1 || hasIndependentEventMarkets(event)) {
    const primary = selectPrimaryMarket(event);
    return primary ? extractOutcomes(primary) : [];
  }
  const { includeClosed = false } = options;
  return byProbability(
    markets
      .filter((market) => includeClosed || isOpenForTrading(market))
      .map((market) => answerRow(market, includeClosed))
      .filter((row) => row !== undefined),
  );
}

/** "Team B", "Market 3": answers that the venue has reserved and not named yet. */
const placeholder = /^(team [a-z]|(market|outcome) \d+)$/i;

function answerRow(market: UnifiedMarket, includeClosed: boolean): ParsedOutcome | undefined {
  // An empty label is one, too: the venue has not named the answer yet.
  const title = market.groupItemTitle ?? (market.question || market.slug);
  if (!title || title.length < 2 || placeholder.test(title)) return undefined;
  const outcomes = market.outcomes ?? [];
  if (!outcomes[0]?.tokenId || !outcomes[1]?.tokenId) return undefined;
  const price = answerPrice(market, includeClosed);
  return price === undefined
    ? undefined
    : { ...pairSide(market, outcomes, 0), label: title, ...deriveOdds(price) };
}

function answerPrice(market: UnifiedMarket, includeClosed: boolean): unknown {
  const price: unknown = market.outcomes[0]?.price;
  if (price != null && (includeClosed || price !== 0)) return price;
  const last = parseNumeric(market.lastPrice) ?? 0;
  const ask = parseNumeric(market.bestAsk);
  // An ask of 1 is how an empty side of the book is sent.
  return bookMiddle(market) ?? (last > 0 ? last : ask === 1 ? undefined : ask);
}

export function findMarketByConditionId(
  event: UnifiedEvent,
  conditionId: string | null | undefined,
): UnifiedMarket | undefined {
  if (!conditionId) return undefined;
  return event.markets?.find(({ chain }) => chain.conditionId === conditionId);
}

export function extractMarketOutcomes(event: UnifiedEvent, conditionId?: string | null): ParsedOutcome[] {
  const market = findMarketByConditionId(event, conditionId);
  return market ? extractOutcomes(market) : extractEventOutcomes(event);
}
