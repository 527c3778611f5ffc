import { getPlatformDisplayName } from '@/core/markets/texts/nameTexts';
import { formatEtDateTime } from '@/core/markets/texts/timeTexts';
import type { TraderTalkContext } from '@/features/chat/chatRecords';
import type { MarketActivitySheetPayload } from '../activity/activitySheet';
import type { PredictionDetail } from '../model/usePredictionDetail';
import {
  getClosesLabel,
  getMarketRules,
  getOfficialRulesUrl,
  getRulesTags,
  selectRulesMarket,
} from '../rules/marketRules';
import type { MarketRulesSheetPayload } from '../rules/rulesSheet';
import type { MarketResult } from './chances/marketResult';

/** What the talk about the focused outcome's market is asked for with. */
export const getTalkCandidate = (
  conditionId: string | undefined,
  slug: string,
): TraderTalkContext | undefined =>
  conditionId ? { kind: 'market', providerId: conditionId, slug: slug || undefined } : undefined;

/** What the activity sheet is told of the focused outcome. */
export function buildActivityPayload(
  { event, platform, slug, focusedOutcome: outcome, hasBinaryYesNo, buyPrices }: PredictionDetail,
  linkedAccountId: string | undefined,
): Omit<MarketActivitySheetPayload, 'openedAt'> {
  const { conditionId, probability } = outcome ?? {};
  return {
    marketTitle: event?.title ?? '',
    outcomeLabel: hasBinaryYesNo ? undefined : outcome?.label,
    platform,
    conditionId,
    yesTokenId: outcome?.tokenId,
    noTokenId: outcome?.noTokenId,
    yesMid: probability,
    yesPrice: hasBinaryYesNo ? buyPrices.yes : probability,
    noPrice: hasBinaryYesNo ? buyPrices.no : outcome && 1 - outcome.probability,
    thesis: { conditionId, slug, accountId: linkedAccountId },
    traderTalkCandidate: getTalkCandidate(conditionId, slug),
  };
}

/** All that the page knows of the focused market's rules, so that their sheet opens drawn. */
export function buildRulesPayload(
  { event, platform, slug, focusedOutcome, hasBinaryYesNo, tags, now }: PredictionDetail,
  result: MarketResult,
): MarketRulesSheetPayload {
  const market = selectRulesMarket(event?.markets ?? [], focusedOutcome?.tokenId);
  const eventTitle = event?.title ?? '';
  const eventSlug = event?.slug || slug;
  return {
    marketTitle: market?.question.trim() || eventTitle,
    eventTitle,
    eventSlug,
    ...getMarketRules(market, eventTitle),
    closesLabel: getClosesLabel(market?.endDate, now),
    closesAt: formatEtDateTime(market?.endDate),
    venueLabel: getPlatformDisplayName(platform),
    ...(platform === 'polymarket' && {
      conditionId: market?.chain.conditionId,
      venueUrl: getOfficialRulesUrl(eventSlug, market?.slug),
    }),
    resolutionStatus: hasBinaryYesNo ? result.statusText : undefined,
    resolved: hasBinaryYesNo && result.phase === 'resolved',
    tags: getRulesTags(tags ?? []),
  };
}
