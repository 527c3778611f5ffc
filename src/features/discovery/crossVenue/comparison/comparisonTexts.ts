import type { Translate } from '@/ui/language';
import type { CrossVenueCluster, CrossVenueDifference, CrossVenueMarketLink } from '../clusterRecords';

export type ContractRelation = CrossVenueMarketLink['contractRelation'];

export const VENUE_NAMES = { polymarket: 'Polymarket', hyperliquid: 'Hyperliquid' } as const;
export type Venue = keyof typeof VENUE_NAMES;

export const getVerdictLabels = (t: Translate): Record<ContractRelation, string> => ({
  equivalent: t('prediction.crossVenue.verdict.equivalent', 'Same rules'),
  aligned_different_rules: t('prediction.crossVenue.verdict.different', 'Rules differ'),
  aligned_unknown_rules: t('prediction.crossVenue.verdict.unknown', 'Rules need checking'),
  partial_overlap: t('prediction.crossVenue.verdict.partial', 'Partial overlap'),
  same_event_only: t('prediction.crossVenue.verdict.sameEventOnly', 'Same event only'),
});

export const getRuleLabels = (t: Translate): Record<CrossVenueDifference['field'], string> => ({
  payoff_type: t('prediction.crossVenue.rule.payoffType', 'Payoff type'),
  deadline: t('prediction.crossVenue.rule.deadline', 'Deadline'),
  threshold: t('prediction.crossVenue.rule.threshold', 'Threshold'),
  resolution_source: t('prediction.crossVenue.rule.resolutionSource', 'Resolution source'),
  price_source: t('prediction.crossVenue.rule.priceSource', 'Price source'),
  twap_window: t('prediction.crossVenue.rule.twapWindow', 'TWAP window'),
  outcome_scope: t('prediction.crossVenue.rule.outcomeScope', 'Outcome scope'),
  cancellation: t('prediction.crossVenue.rule.cancellation', 'Cancellation'),
  postponement: t('prediction.crossVenue.rule.postponement', 'Postponement'),
  fallback: t('prediction.crossVenue.rule.fallback', 'Fallback'),
});

export const hasSameRules = ({ contractRelation }: CrossVenueMarketLink): boolean =>
  contractRelation === 'equivalent';

/** Unless every pair of markets is known to agree, the same bet may win on one venue and lose on the other. */
export const maySettleDifferently = ({ marketLinks }: CrossVenueCluster): boolean =>
  marketLinks.length === 0 || !marketLinks.every(hasSameRules);

/** A guess of the matcher is not called verified. */
export const isVerifiedMatch = ({ verification, confidence }: CrossVenueCluster): boolean =>
  verification === 'manual' || confidence === 'high';
