import * as v from 'valibot';
import { AnyText, anyItems, Flag, IdText, KnownFigure, maybe, orNull, validItems } from '@/core/schemas';

export const HYPERLIQUID_PREFIX = 'hyperliquid:';

const HyperliquidId = v.pipe(v.string(), v.startsWith(HYPERLIQUID_PREFIX));
const TextOrNull = v.nullable(v.string());

const Difference = v.object({
  field: v.picklist([
    'payoff_type',
    'deadline',
    'threshold',
    'resolution_source',
    'price_source',
    'twap_window',
    'outcome_scope',
    'cancellation',
    'postponement',
    'fallback',
  ]),
  state: v.picklist(['different', 'unknown']),
  hyperliquid: TextOrNull,
  polymarket: TextOrNull,
});

const Evidence = v.object({
  field: v.string(),
  hyperliquid: v.string(),
  polymarket: v.string(),
  comparison: v.picklist(['exact', 'alias', 'within_tolerance']),
});

const MarketLink = v.object({
  label: v.string(),
  hyperliquidMarketId: HyperliquidId,
  polymarketMarketId: v.nullable(IdText),
  polymarketConditionId: TextOrNull,
  contractRelation: v.picklist([
    'equivalent',
    'aligned_different_rules',
    'aligned_unknown_rules',
    'partial_overlap',
    'same_event_only',
  ]),
  differences: v.array(Difference),
});

const Cluster = v.object({
  id: v.pipe(v.string(), v.regex(/^xv_[0-9a-f]{24}$/)),
  relation: v.picklist(['same_event', 'related']),
  confidence: v.picklist(['high', 'medium']),
  verification: v.picklist(['automatic', 'manual']),
  evidenceRevision: v.pipe(v.string(), v.regex(/^[0-9a-f]{24}$/)),
  reviewRevision: v.pipe(KnownFigure, v.integer(), v.minValue(0)),
  family: v.picklist(['sports_fixture', 'sports_tournament', 'policy_rate', 'crypto_price']),
  title: v.string(),
  hyperliquid: v.object({ eventId: HyperliquidId, title: v.string(), marketIds: v.array(HyperliquidId) }),
  polymarket: v.object({
    eventId: IdText,
    slug: TextOrNull,
    title: v.string(),
    marketIds: v.array(v.string()),
    conditionIds: v.array(v.string()),
  }),
  evidence: anyItems(Evidence),
  marketLinks: v.array(MarketLink),
});

const Meta = v.object({
  matcherVersion: v.literal('deterministic-v1'),
  generatedAt: AnyText,
  revision: AnyText,
  cacheState: maybe(v.picklist(['fresh', 'stale'])),
  sourceState: v.literal('complete'),
});

/** A cluster that is half understood could call rules the same: it is left out whole. */
export const ClusterPageSchema = v.object({
  version: v.literal('cross-venue-clusters-v1'),
  data: validItems(Cluster),
  cursor: orNull(IdText),
  hasMore: Flag,
  meta: Meta,
});

export const ClusterDetailSchema = v.object({ data: Cluster, meta: Meta });

/** An event that both Polymarket and Hyperliquid list. */
export type CrossVenueCluster = v.InferOutput<typeof Cluster>;
/** A Hyperliquid market and its counterpart, with how far their contracts agree. */
export type CrossVenueMarketLink = v.InferOutput<typeof MarketLink>;
export type CrossVenueDifference = v.InferOutput<typeof Difference>;
export type CrossVenueEvidence = v.InferOutput<typeof Evidence>;
export type CrossVenueMeta = v.InferOutput<typeof Meta>;
export type CrossVenueClusterPage = v.InferOutput<typeof ClusterPageSchema>;
export type CrossVenueClusterDetail = v.InferOutput<typeof ClusterDetailSchema>;
