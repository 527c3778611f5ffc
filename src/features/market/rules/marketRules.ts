import { POLYMARKET_WEB_URL } from '@/core/chains/venue/polymarket';
import { findPredictionDiscoveryCategory } from '@/core/markets/categories/discoveryCategories';
import { getFirstSentence, getSourceLabel, getSourceUrl } from '@/core/markets/texts/nameTexts';
import type { UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { t } from '@/ui/language';

/** A market of an event, or the venue's own record of it, which says more. */
interface RulesMarket {
  question?: string | null;
  description?: string | null;
  resolutionCriteria?: string | null;
  resolutionSource?: string | null;
}

export interface MarketRules {
  rules?: string;
  /** The rules in one sentence: their first. */
  answer?: string;
  sourceLabel?: string;
  sourceUrl?: string;
}

const normalize = (text: string | null | undefined) => (text ?? '').replace(/\s+/g, ' ').trim().toLowerCase();

/** A description that only repeats the question or the title is no rule. */
export function getMarketRules(market: RulesMarket | null | undefined, title?: string): MarketRules {
  const saysNothing = ['', normalize(title), normalize(market?.question)];
  const rules = [market?.resolutionCriteria, market?.description]
    .find((text) => !saysNothing.includes(normalize(text)))
    ?.trim();
  return {
    rules,
    answer: getFirstSentence(rules),
    sourceLabel: getSourceLabel(market?.resolutionSource),
    sourceUrl: getSourceUrl(market?.resolutionSource),
  };
}

export function getOfficialRulesUrl(
  eventSlug?: string | null,
  marketSlug?: string | null,
): string | undefined {
  if (!eventSlug || !marketSlug) return undefined;
  return `${POLYMARKET_WEB_URL}/event/${encodeURIComponent(eventSlug)}?marketSlug=${encodeURIComponent(marketSlug)}`;
}

/** The tags that are categories of the app, by their labels. */
export function getRulesTags(tags: readonly string[] | null | undefined): string[] {
  const labels = (tags ?? []).flatMap((tag) => {
    const category = findPredictionDiscoveryCategory(tag);
    return category && category.source.type !== 'system' ? category.label : [];
  });
  return [...new Set(labels)];
}

/** Each market of an event has rules of its own, so without a token only a single one is certain. */
export function selectRulesMarket(
  markets: readonly UnifiedMarket[] | null | undefined,
  tokenId?: string | null,
): UnifiedMarket | undefined {
  if (!tokenId) return markets?.length === 1 ? markets[0] : undefined;
  return markets?.find(({ outcomes }) => outcomes.some((outcome) => outcome.tokenId === tokenId));
}

export const getClosesLabel = (endDate: string | null | undefined, now: number): string =>
  Date.parse(endDate ?? '') <= now
    ? t('market.trade.closed', 'Trading closed')
    : t('market.rules.closes', 'Trading closes');
