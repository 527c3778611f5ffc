import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';

export function getMarketOutcomeImageUrl(market: Pick<UnifiedMarket, 'imageUrl'>): string | undefined {
  const { imageUrl } = market;
  return typeof imageUrl === 'string' && imageUrl.trim() !== '' ? imageUrl : undefined;
}

/** Gives outcomes without a picture that of their market. */
export function attachMarketOutcomeImages<Outcome extends Pick<ParsedOutcome, 'marketId' | 'imageUrl'>>(
  { markets = [] }: Pick<UnifiedEvent, 'markets'>,
  outcomes: readonly Outcome[],
): Outcome[] {
  const byId = new Map(markets.map((market) => [market.id, market]));
  return outcomes.map((outcome) => {
    const market = outcome.imageUrl ? undefined : byId.get(outcome.marketId ?? '');
    const imageUrl = market && getMarketOutcomeImageUrl(market);
    return imageUrl ? { ...outcome, imageUrl } : outcome;
  });
}

/** Pictures help only when each outcome has its own. */
export function hasDistinctOutcomeImages(outcomes: readonly Pick<ParsedOutcome, 'imageUrl'>[]): boolean {
  const urls = outcomes.map(({ imageUrl }) => imageUrl?.trim() ?? '');
  return urls.length > 0 && !urls.includes('') && new Set(urls).size === urls.length;
}
