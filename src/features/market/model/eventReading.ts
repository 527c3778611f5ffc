import {
  extractCategory,
  extractImageUrl,
  extractLiquidity,
  extractTagLabels,
  extractVolume,
} from '@/core/markets/eventFacts';
import { type EventStatusInfo, extractClosureDate, getEventStatusInfo } from '@/core/markets/eventStatus';
import { formatStatusVariant } from '@/core/markets/formatting';
import {
  extractEventOutcomes,
  hasIndependentEventMarkets,
  isOpenForTrading,
  selectPrimaryMarket,
} from '@/core/markets/outcomes/eventOutcomes';
import { extractOutcomes, type ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { findOutcomeMarket } from '@/core/markets/texts/outcomeTexts';
import { formatTimeLeft } from '@/core/markets/texts/timeTexts';
import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';
import type { Translate } from '@/core/translate';

const takesOrders = (market: UnifiedMarket): boolean =>
  market.status === 'open' &&
  !market.closed &&
  !market.archived &&
  ![market.tradingActive, market.active, market.acceptingOrders, market.enableOrderBook].includes(false);

/** It is not over, and takes orders again some day. */
const isHeldUp = ({ status, closed, archived, umaResolutionStatus }: UnifiedMarket): boolean =>
  status === 'open' && !closed && !archived && !umaResolutionStatus;

const isEventOpen = ({ status, closed, active }: UnifiedEvent) =>
  status === 'active' && !closed && active !== false;

/** True when this outcome can't be traded now, whatever the event's other outcomes can. */
export function isPredictionDetailOutcomeUnavailable(
  event: UnifiedEvent,
  outcome: Pick<ParsedOutcome, 'tokenId' | 'marketId' | 'conditionId'>,
): boolean {
  const market = findOutcomeMarket(event.markets ?? [], outcome);
  return !(isEventOpen(event) && market && takesOrders(market) && outcome.tokenId);
}

/** The answers that still trade; all of them once none does. */
export function findTradedOutcomes(event: UnifiedEvent, outcomes: ParsedOutcome[]): ParsedOutcome[] {
  const traded = outcomes.filter((outcome) => !isPredictionDetailOutcomeUnavailable(event, outcome));
  return traded.length > 0 ? traded : outcomes;
}

export const isMarketResolved = ({ status }: UnifiedMarket): boolean => status === 'resolved';

/**
 * The rows of the page, closed ones too. Where the markets ask questions of their own, as a game's do, these are
 * the sides of the market that was linked to, else of the main one.
 */
export function getDetailOutcomes(event: UnifiedEvent, linked?: UnifiedMarket): ParsedOutcome[] {
  if (!hasIndependentEventMarkets(event)) return extractEventOutcomes(event, { includeClosed: true });
  // A game that can end in a draw has one market for each result.
  const results = event.markets.filter(({ sportsData }) => sportsData?.marketType === 'moneyline');
  const own = linked ?? selectPrimaryMarket(event);
  if (results.length > 1 && (!own || results.includes(own))) {
    const rows = extractEventOutcomes({ ...event, markets: results }, { includeClosed: true });
    if (rows.length > 0) return rows;
  }
  const market = own ?? event.markets.find(isOpenForTrading) ?? event.markets[0];
  return market ? extractOutcomes(market) : [];
}

const isLabelled = (word: string) => (outcome: ParsedOutcome) => outcome.label.trim().toLowerCase() === word;

/** Both sides of an event that is one Yes/No market. Outcomes come sorted by chance, so only labels tell. */
export function findYesAndNo(outcomes: readonly ParsedOutcome[]) {
  const [yes, no] = [outcomes.find(isLabelled('yes')), outcomes.find(isLabelled('no'))];
  return outcomes.length === 2 && yes && no && yes.marketId === no.marketId ? { yes, no } : undefined;
}

/** The token that a link points at: the outcome of that name, else the market's first. */
export function findLinkedTokenId(
  outcomes: readonly ParsedOutcome[],
  market: UnifiedMarket | undefined,
  label: string | undefined,
): string | undefined {
  const name = label?.trim().toLowerCase();
  if (!market) return name ? outcomes.find(isLabelled(name))?.tokenId : undefined;
  return (market.outcomes.find((outcome) => outcome.name.toLowerCase() === name) ?? market.outcomes[0])
    ?.tokenId;
}

/** A card calls every event that has stopped trading "resolved". Here that word names a winner, so it must be true. */
function getDetailStatus(
  event: UnifiedEvent,
  primary: UnifiedMarket | undefined,
  now: number,
  t: Translate,
): EventStatusInfo {
  const markets = event.markets ?? [];
  if (event.status === 'resolved' || (markets.length > 0 && markets.every(isMarketResolved))) {
    return { status: 'resolved', isClosingSoon: false };
  }
  return isEventOpen(event)
    ? getEventStatusInfo(event, primary, now, t)
    : { status: 'closed', isClosingSoon: false };
}

/** What the page says of an event besides its prices. */
export function describeEvent(event: UnifiedEvent, now: number, t: Translate) {
  const { markets } = event;
  const primaryMarket = selectPrimaryMarket(event);
  const { status, timeLabel } = getDetailStatus(event, primaryMarket, now, t);
  const closesAt = extractClosureDate(event, primaryMarket);
  const isPastEndDate = Date.parse(closesAt ?? '') <= now;
  const acceptingOrders = isEventOpen(event) && markets.some(takesOrders);
  const isPaused = !acceptingOrders && !isPastEndDate && isEventOpen(event) && markets.some(isHeldUp);
  const umaResolutionStatus = primaryMarket?.umaResolutionStatus;
  const isUndecided = status !== 'resolved';
  const isInDispute = isUndecided && umaResolutionStatus === 'disputed';
  const venueId = event.platformIds.platformId;
  return {
    primaryMarket,
    category: extractCategory(event),
    tags: extractTagLabels(event),
    heroImage: extractImageUrl(event, primaryMarket),
    liquidity: extractLiquidity(event, primaryMarket),
    volume: extractVolume(event, primaryMarket),
    status,
    statusBadge: formatStatusVariant(status, timeLabel, t),
    closesAt,
    closingText: acceptingOrders ? formatTimeLeft(closesAt, now) : undefined,
    acceptingOrders,
    isPaused,
    /** Whatever the calendar says, a market that trades, or will again, has not ended. */
    hasEnded: !isUndecided || !(acceptingOrders || isPaused),
    isPastEndDate,
    umaResolutionStatus,
    isInDispute,
    showDisputeWarning:
      isInDispute ||
      (isUndecided && ((isPastEndDate && !acceptingOrders) || umaResolutionStatus === 'proposed')),
    conditionId: primaryMarket?.chain.conditionId || undefined,
    negRisk: markets.some(({ isNegRisk }) => isNegRisk),
    /** The venue's number of the event, by which its comments are found. */
    eventIdNum: /^\d+$/.test(venueId) ? Number(venueId) : undefined,
  };
}
