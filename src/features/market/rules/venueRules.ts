/*
 * Reads one market through the SDK and lays what it says over the payload that the sheet was
 * opened with. The query checks the reply against a schema and keeps the bare record, so the merge
 * can run again on a later render with a newer time. The merge works field by field: a gap in the
 * record leaves the opener's value in place.
 */
import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { formatEtDateTime } from '@/core/markets/texts/timeTexts';
import { retryOnce } from '@/core/query/queryClient';
import { maybe, validItems } from '@/core/schemas';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { serverNow } from '@/core/serverClock';
import { getClosesLabel, getMarketRules, getOfficialRulesUrl } from './marketRules';
import type { MarketRulesSheetPayload } from './rulesSheet';

const MaybeText = maybe(v.string());

const VenueMarket = v.object({
  conditionId: v.string(),
  question: MaybeText,
  resolutionCriteria: MaybeText,
  description: MaybeText,
  resolutionSource: MaybeText,
  endDate: MaybeText,
  slug: MaybeText,
});
type VenueMarket = v.InferOutput<typeof VenueMarket>;

/** The venue's own record of a market; null when it knows none. */
export function useVenueMarket(conditionId: string | undefined) {
  const { sdk } = useNuvraSDK();
  return useQuery({
    queryKey: ['prediction-market-rules', conditionId],
    async queryFn() {
      const listed = await sdk?.predictionMarkets.listMarkets({ condition_ids: conditionId, limit: 1 });
      const markets = v.parse(validItems(VenueMarket), listed);
      // Ids are compared without regard to case, and a reply with some other market counts as no
      // record. That gives null, since a query function must not resolve to undefined.
      return (
        markets.find((market) => market.conditionId.toLowerCase() === conditionId?.toLowerCase()) ?? null
      );
    },
    enabled: Boolean(sdk && conditionId),
    staleTime: 300_000,
    retry: retryOnce,
  });
}

/** What the opener knew, and over it whatever the venue's record says. */
export function mergeVenueRules(
  payload: MarketRulesSheetPayload,
  market: VenueMarket | null | undefined,
  now = serverNow(),
): MarketRulesSheetPayload {
  // A read that is still under way, one that failed with nothing cached and an unknown market all
  // end here.
  if (!market) return payload;
  const fetched = getMarketRules(market, payload.eventTitle ?? payload.marketTitle);
  // A source's name and link come from one record, or the name of one would open the other.
  const { sourceLabel, sourceUrl } = fetched.sourceLabel ? fetched : payload;
  // The title needs `||` because a blank question trims to an empty string. The rules can use
  // `??`, as getMarketRules has already turned blank ones into undefined.
  return {
    ...payload,
    marketTitle: market.question?.trim() || payload.marketTitle,
    rules: fetched.rules ?? payload.rules,
    answer: fetched.answer ?? payload.answer,
    sourceLabel,
    sourceUrl,
    closesAt: formatEtDateTime(market.endDate) ?? payload.closesAt,
    closesLabel: market.endDate ? getClosesLabel(market.endDate, now) : payload.closesLabel,
    venueUrl: getOfficialRulesUrl(payload.eventSlug, market.slug) ?? payload.venueUrl,
  };
}
