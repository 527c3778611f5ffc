import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { HIP4_QUOTE_ASSET } from '@/core/hyperliquid/cash/cashState';
import { getHip4EventArtworkSources } from '@/core/hyperliquid/catalog/hip4Artwork';
import type { Hip4Event, Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import { getHip4SidePrices } from '@/core/hyperliquid/catalog/sidePrices';
import type { Hip4OpenOrder } from '@/core/hyperliquid/orders/activityRecords';
import type { PredictionOrder } from '@/core/markets/account/openOrders';
import { timestampToIso } from '@/core/markets/account/timestamps';
import { numberOrZero } from '@/core/markets/numbers';
import { inEnglish, type Translate } from '@/core/translate';
import type { PredictionPosition } from './predictionPosition';

type Events = readonly Hip4Event[] | null | undefined;
type Side = 'YES' | 'NO';

/** Shares that wait in open sell orders, by "<outcome id>:<side>". */
type Hip4LockedSharesMap = ReadonlyMap<string, number>;

const lockKey = (outcomeId: number, side: Side) => `${outcomeId}:${side}`;

export function buildHip4LockedSharesMap(
  orders: readonly Hip4OpenOrder[],
  enabled: boolean,
): Hip4LockedSharesMap {
  const locked = new Map<string, number>();
  for (const { outcomeId, outcomeSide, orderSide, status, remainingSize } of enabled ? orders : []) {
    if (orderSide !== 'sell' || status !== 'open') continue;
    const key = lockKey(outcomeId, outcomeSide);
    locked.set(key, (locked.get(key) ?? 0) + remainingSize);
  }
  return locked;
}

/** The rows of the outcome shares in a Hyperliquid wallet. */
export function mapHip4Positions({
  enabled,
  tokens,
  events,
  lockedSharesMap,
  t = inEnglish,
}: {
  enabled: boolean;
  tokens: readonly PortfolioToken[];
  events: Events;
  lockedSharesMap: Hip4LockedSharesMap;
  t?: Translate;
}): PredictionPosition[] {
  if (!enabled) return [];
  return tokens.flatMap((token) => {
    const { hip4OutcomeId: outcomeId, hip4OutcomeSide: side = 'YES' } = token;
    if (outcomeId === undefined) return [];
    const found = findHip4Market(events, token.hip4EventId, outcomeId);
    return mapHip4Position({ token, outcomeId, side, ...found }, lockedSharesMap, t);
  });
}

interface HeldOutcome extends FoundMarket {
  token: PortfolioToken;
  outcomeId: number;
  side: Side;
}

function mapHip4Position(
  { token, outcomeId, side, event, market }: HeldOutcome,
  lockedSharesMap: Hip4LockedSharesMap,
  t: Translate,
): PredictionPosition {
  const isYes = side === 'YES';
  const size = numberOrZero(token.uiAmount);
  const curPrice = numberOrZero(token.priceUsd);
  const avgPrice = numberOrZero(token.hip4EntryPrice) || curPrice;
  const stake = numberOrZero(token.hip4EntryValue) || size * avgPrice;
  const potentialPayout = numberOrZero(token.valueUsd) || size * curPrice;
  const pnl = potentialPayout - stake;
  const eventSlug = event?.id ?? token.hip4EventId;
  const prices = market && getHip4SidePrices(market);
  return {
    id: token.address || `hip4-position-${outcomeId}-${side}`,
    platform: 'hyperliquid',
    marketId: token.hip4EventId ?? `outcome-${outcomeId}`,
    question: event
      ? withOutcome(event.type, event.title, market?.name)
      : titleIn(token.name) || t('hip4.outcomeFallback', 'Hyperliquid outcome'),
    outcomeLabel:
      market?.sideNames[isYes ? 0 : 1] ?? (isYes ? t('hip4.side.yes', 'Yes') : t('hip4.side.no', 'No')),
    stake,
    potentialPayout,
    pnl,
    pnlPercent: stake > 0 ? (pnl / stake) * 100 : 0,
    placedAt: event?.endDate ?? undefined,
    // The exchange pays winners by itself, so there is never anything to redeem.
    status: event?.settledOutcomeIds.includes(outcomeId) ? 'pending_redemption' : 'open',
    redeemable: false,
    tokenId: token.hip4Coin,
    outcomeIndex: isYes ? 0 : 1,
    size,
    curPrice,
    avgPrice,
    icon: getHip4IconUrl(event),
    conditionId: `hip4:${outcomeId}`,
    eventSlug,
    slug: eventSlug,
    lockedShares: lockedSharesMap.get(lockKey(outcomeId, side)) || undefined,
    hip4OutcomeId: outcomeId,
    hip4OutcomeSide: side,
    hip4QuoteAsset: market?.quoteAsset ?? HIP4_QUOTE_ASSET,
    hip4YesPrice: prices?.yes,
    hip4NoPrice: prices?.no,
    hip4SideNames: market?.sideNames,
    hip4YesCoin: market?.yesCoin,
    hip4NoCoin: market?.noCoin,
  };
}

/** "Yes" on one outcome of a question must not look like "Yes" on another. */
const withOutcome = (type: Hip4Event['type'], title: string, outcome: string | undefined) =>
  type === 'multiOutcome' && outcome ? `${title} - ${outcome}` : title;

/** The wallet names shares "<title> · <side>". */
const titleIn = (name: string | undefined) => name?.split(' · ')[0] || name;

/** The id of the exchange's order in a list that has those of Polymarket, too. */
export const nameHip4Order = (id: string | number): string => `hl:${id}`;

export function mapHip4OpenOrders(
  orders: readonly Hip4OpenOrder[],
  events: Events,
  enabled: boolean,
): PredictionOrder[] {
  if (!enabled) return [];
  return orders.map((order) => {
    const { display, outcomeId, outcomeSide, originalSize } = order;
    const { event } = findHip4Market(events, display.eventId, outcomeId);
    return {
      id: nameHip4Order(order.id),
      platform: 'hyperliquid',
      marketId: display.eventId,
      marketTitle: withOutcome(display.eventType, display.eventTitle, display.marketTitle),
      imageUrl: getHip4IconUrl(event) ?? null,
      side: order.orderSide,
      outcome: display.sideLabel,
      outcomeIndex: outcomeSide === 'YES' ? 0 : 1,
      price: order.price,
      // Nobody orders nothing: the exchange did not say how much.
      size: originalSize || Number.NaN,
      filledSize: Math.max(originalSize - order.remainingSize, 0),
      // Without the exchange's number an order can't be cancelled, and is not in the book.
      status: order.oid === null ? 'expired' : 'open',
      orderType: 'limit',
      createdAt: timestampToIso(order.timestamp ?? undefined),
      filledAt: null,
      hip4OutcomeId: outcomeId,
      hip4OutcomeSide: outcomeSide,
    };
  });
}

interface FoundMarket {
  event?: Hip4Event;
  market?: Hip4OutcomeMarket;
}

export function findHip4Market(
  events: Events,
  eventId: string | undefined,
  outcomeId: number | null | undefined,
): FoundMarket {
  if (outcomeId === undefined || outcomeId === null) return {};
  const marketIn = ({ markets }: Hip4Event) => markets.find((market) => market.outcomeId === outcomeId);
  const event = events?.find(({ id }) => id === eventId) ?? events?.find(marketIn);
  return { event, market: event && marketIn(event) };
}

export const getHip4IconUrl = (event: Hip4Event | null | undefined): string | undefined =>
  event ? getHip4EventArtworkSources(event).primaryUrl : undefined;
