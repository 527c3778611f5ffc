import * as v from 'valibot';
import { getComboEligibility } from '@/core/markets/outcomes/comboEligibility';
import { type UnifiedEvent, UnifiedEventRecord, type UnifiedMarket } from '@/core/predictions/unifiedRecords';
import type { SportsHotEvent } from '@/core/sports/data/sportsViews';
import type { SportsMarket } from '@/core/sports/hubGame';

/** Sports events in the form that the common market card takes. */

const PLATFORM = 'polymarket';
const toId = (id: string) => `${PLATFORM}:${id}`;

const toPlatformIds = ({ id, slug, gameId }: { id: string; slug?: string; gameId?: string }) => ({
  platform: PLATFORM,
  platformId: id,
  refs: { ...(slug && { slug }), ...(gameId && { gameId }) },
});

export function toUnifiedHotMarketEvent(event: SportsHotEvent): UnifiedEvent {
  const { id, slug, title, image, icon, volume = null, volume24h = null, markets, marketCount, live } = event;
  return {
    id: toId(id),
    slug: slug || id,
    platform: PLATFORM,
    platformIds: toPlatformIds(event),
    parentEventId: null,
    title,
    description: null,
    imageUrl: image || icon || null,
    category: 'Sports',
    tags: ['Sports'],
    variant: 'default',
    variantData: null,
    status: 'active',
    startDate: null,
    endDate: null,
    liquidity: null,
    volume,
    volume24h,
    markets: markets.map((market) => toUnifiedMarket(market, toId(id))),
    marketCount: marketCount ?? markets.length,
    live,
  };
}

function toUnifiedMarket(market: SportsMarket, eventId: string): UnifiedMarket {
  const { active, outcomePrices, clobTokenIds, volume = null } = market;
  return {
    id: toId(market.id),
    platform: PLATFORM,
    platformIds: toPlatformIds(market),
    eventId,
    slug: market.slug ?? '',
    question: market.question,
    description: null,
    imageUrl: market.image || market.icon || null,
    outcomes: market.outcomes.map((name, index) => ({
      index,
      name,
      price: outcomePrices[index] ?? null,
      tokenId: clobTokenIds[index] ?? '',
      status: null,
    })),
    status: active ? 'open' : 'closed',
    tradingActive: active,
    isNegRisk: market.negRisk,
    isYieldBearing: false,
    bestBid: market.bestBid ?? null,
    bestAsk: market.bestAsk ?? null,
    lastPrice: market.lastTradePrice ?? null,
    spread: null,
    liquidity: null,
    volume,
    volume24h: volume,
    chain: { chainId: 137, chainName: 'Polygon', currency: 'USDC', conditionId: market.conditionId },
    decimalPrecision: 2,
    feeRateBps: 0,
    sportsData: { marketType: market.sportsMarketType ?? '', line: market.line },
    groupItemTitle: market.groupItemTitle,
    oneDayPriceChange: market.oneDayPriceChange,
    comboEligibility: getComboEligibility(market),
    createdAt: new Date(0).toISOString(),
    endDate: null,
    resolvedAt: null,
  };
}

const cards = new WeakMap<SportsHotEvent, UnifiedEvent | null>();

/** The event for its card, the same object every time; null for one that no card could draw. */
export function getHotMarketCard(event: SportsHotEvent): UnifiedEvent | null {
  const known = cards.get(event);
  if (known !== undefined) return known;
  const read = v.safeParse(UnifiedEventRecord, toUnifiedHotMarketEvent(event));
  const card = read.success ? read.output : null;
  cards.set(event, card);
  return card;
}
