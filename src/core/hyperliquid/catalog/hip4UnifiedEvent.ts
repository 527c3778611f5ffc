/*
 * Translates a Hyperliquid event into the record that is shared by all venues, and finds the way
 * back from a pressed outcome to its market. The original event travels along inside the unified
 * one, and the way back depends on it: without it no market is found. Coins serve as token ids and
 * a prefixed outcome number as condition id, so either can identify the market again. Whether
 * something is decided is read from the event's list of settled outcomes in both the event and its
 * markets.
 */
import { clamp } from '@/core/markets/numbers';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { parseNumeric } from '@/core/records';
import { getHip4EventArtworkSources, getOutcomeEntityArtworkUrl, hasOutcomeArtwork } from './hip4Artwork';
import type { Hip4Event, Hip4OutcomeMarket } from './hip4Event';
import { getHip4SidePrices } from './sidePrices';

const PLATFORM = 'hyperliquid';
const CATEGORY = 'Hyperliquid';
/**
 * Written into each market's conditionId and compared again when an outcome is pressed, so both
 * places have to use the same prefix.
 */
const CONDITION_PREFIX = 'hip4:';

/** The event as feeds and cards know events of every venue. */
export function hip4EventToUnifiedEvent(event: Hip4Event): UnifiedEvent {
  const { id, markets, endDate } = event;
  const volume = readVolume(event.totalVolume24h);
  const artwork = getHip4EventArtworkSources(event);
  // The length is checked because every() is true for an empty list: an event without markets
  // stays active.
  const isSettled = markets.length > 0 && markets.every((market) => isDecided(event, market));
  return {
    id: `${PLATFORM}:${id}`,
    slug: id,
    platform: PLATFORM,
    platformIds: { platform: PLATFORM, platformId: id, refs: {} },
    parentEventId: null,
    title: event.title,
    description: event.description || null,
    imageUrl: artwork.primaryUrl ?? null,
    category: CATEGORY,
    tags: [CATEGORY],
    variant: 'custom',
    variantData: null,
    status: isSettled ? 'resolved' : 'active',
    startDate: null,
    endDate: endDate || null,
    liquidity: null,
    volume,
    volume24h: volume,
    markets: markets.map((market) => toUnifiedMarket(event, market, artwork.primaryUrl)),
    marketCount: markets.length,
    live: !isSettled,
    hip4Event: event,
    imageFallbackUrl: artwork.fallbackUrl,
  };
}

/** The catalogue has NaN for what it does not know. */
const readVolume = (volume: number) => parseNumeric(volume) ?? null;

/**
 * The list belongs to the event, so a market alone cannot tell whether it is decided.
 */
const isDecided = ({ settledOutcomeIds }: Hip4Event, { outcomeId }: Hip4OutcomeMarket): boolean =>
  settledOutcomeIds.includes(outcomeId);

function toUnifiedMarket(event: Hip4Event, market: Hip4OutcomeMarket, eventImage?: string): UnifiedMarket {
  const { outcomeId } = market;
  const volume = readVolume(market.volume24h);
  const platformId = `hip4-${outcomeId}`;
  const isOneOfSeveral = event.type === 'multiOutcome';
  // The exchange names every market of its daily price questions alike.
  const isUnnamed = event.type === 'priceBinary' && fold(market.name) === 'recurring';
  // A daily question called "Recurring" takes the event's title, as its own name would tell the
  // reader nothing. For one of several outcomes, the title is put before the name in the question
  // below, while groupItemTitle stays the bare name.
  const question = isUnnamed ? event.title : market.name;
  const outcomes = readOutcomes(market);
  // Only an answer among several gets a picture of its own, and only at a venue that has them;
  // otherwise the event's picture is used.
  const image =
    isOneOfSeveral && hasOutcomeArtwork(market)
      ? getOutcomeEntityArtworkUrl('outcome', outcomeId)
      : eventImage;
  return {
    id: `${PLATFORM}:${platformId}`,
    platform: PLATFORM,
    platformIds: { platform: PLATFORM, platformId, refs: { outcomeId: String(outcomeId) } },
    eventId: `${PLATFORM}:${event.id}`,
    slug: `${event.id}-${outcomeId}`,
    question: isOneOfSeveral ? `${event.title} - ${question}` : question,
    description: market.description || null,
    imageUrl: image ?? null,
    outcomes,
    // A decided answer is not offered beside those that still trade.
    status: isDecided(event, market) ? 'resolved' : 'open',
    // A price that nobody knows closes nothing.
    tradingActive: !isDecided(event, market),
    isNegRisk: false,
    isYieldBearing: false,
    bestBid: null,
    bestAsk: null,
    lastPrice: null,
    spread: null,
    liquidity: null,
    volume,
    volume24h: volume,
    chain: {
      chainId: 0,
      chainName: CATEGORY,
      currency: market.quoteAsset,
      conditionId: `${CONDITION_PREFIX}${outcomeId}`,
    },
    decimalPrecision: 2,
    feeRateBps: 0,
    sportsData: null,
    groupItemTitle: question,
    createdAt: new Date(0).toISOString(),
    endDate: event.endDate || null,
    resolvedAt: null,
  };
}

/** Both sides, or nothing while neither has a price. */
function readOutcomes(market: Hip4OutcomeMarket) {
  const { yesCoin, noCoin, sideNames } = market;
  const { yes, no } = getHip4SidePrices(market);
  // Checked before clamping, so that an unknown price gives an empty list and not an outcome
  // without a usable price.
  if (!Number.isFinite(yes)) return [];
  // The position decides the side: index 0 is YES and index 1 is NO, whatever their labels say.
  return sideNames.map((name, index) => ({
    index,
    name,
    price: clamp(index === 0 ? yes : no, 0, 1),
    tokenId: index === 0 ? yesCoin : noCoin,
    status: null,
  }));
}

/** An outcome as a card hands it back. */
type PressedOutcome = Pick<ParsedOutcome, 'label'> &
  Partial<Pick<ParsedOutcome, 'id' | 'tokenId' | 'marketId' | 'conditionId'>>;

/** The market that a pressed outcome belongs to. */
export function findHip4MarketForOutcome(
  event: UnifiedEvent,
  { id, tokenId, marketId, conditionId }: PressedOutcome,
): Hip4OutcomeMarket | undefined {
  // Either may be undefined, which matches no market because each coin is a string.
  const coins = [id, tokenId];
  // One match is enough, and the first market that has one wins. For outcome 202 that is marketId
  // "202", conditionId "hip4:202", or one of its coins, "#2020" or "#2021" in the exchange's form.
  return catalogEventOf(event)?.markets.find(
    ({ outcomeId, yesCoin, noCoin }) =>
      marketId === String(outcomeId) ||
      conditionId === `${CONDITION_PREFIX}${outcomeId}` ||
      coins.includes(yesCoin) ||
      coins.includes(noCoin),
  );
}

/** What the buy screen needs to know of the side that was pressed. */
export function buildHip4BuySheetPayload(event: UnifiedEvent, outcome: PressedOutcome) {
  const market = findHip4MarketForOutcome(event, outcome);
  if (!market) return null;
  const { outcomeId, quoteAsset, sideNames, yesCoin, noCoin } = market;
  // Passed on as they are, without the clamping and the check for a finite number that
  // readOutcomes applies.
  const { yes: yesPrice, no: noPrice } = getHip4SidePrices(market);
  const coins = [outcome.id, outcome.tokenId];
  // A question can have an answer that is called "No", and then its YES side is meant.
  const isNamedNo = !coins.includes(yesCoin) && fold(outcome.label) === fold(sideNames[1] || 'No');
  return {
    eventTitle: event.title || market.name,
    outcomeId,
    side: coins.includes(noCoin) || isNamedNo ? ('NO' as const) : ('YES' as const),
    action: 'buy' as const,
    quoteAsset,
    yesPrice,
    noPrice,
    sideNames,
    yesCoin,
    noCoin,
  };
}

/**
 * The cast is not checked at run time. The field is filled by hip4EventToUnifiedEvent, and an
 * event without it gives undefined, which callers have to handle.
 */
const catalogEventOf = ({ hip4Event }: UnifiedEvent) => hip4Event as Hip4Event | undefined;

/**
 * Both texts of a comparison have to go through this, so that " No " equals "no".
 */
const fold = (text: string): string => text.trim().toLowerCase();
