import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { formatCompactCurrency } from '@/core/figures';
import type { UnknownRecord } from '@/core/records';
import { anyRecord, Figure, Flag, IdText, KnownFigure, validItems } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { t } from '@/ui/language';
import { readInsights } from '../insights/readInsights';
import { Name, openRecord } from '../insights/traderRecords';

type ActivitySeverity = 'HIGH' | 'MEDIUM' | 'LOW';
type ActivityType =
  'LARGE_TRADE' | 'PRICE_MOVE' | 'VOLUME_SPIKE' | 'CLOSING_SOON' | 'WHALE_ENTRY' | 'LARGE_ORDER';

export const ActivityStreamItem = openRecord({
  id: IdText,
  type: v.string(),
  marketId: Name,
  severity: Name,
  /** The larger, the newer. */
  timestamp: KnownFigure,
});
/** Something notable that happened on a market. */
export type ActivityStreamItem = v.InferOutput<typeof ActivityStreamItem>;

const ActivityStreamResponse = openRecord({ activities: validItems(ActivityStreamItem), hasMore: Flag });
export type ActivityStreamResponse = v.InferOutput<typeof ActivityStreamResponse>;

export interface ActivityFilters {
  types?: readonly ActivityType[];
  marketIds?: readonly string[];
  /** The lowest that counts. */
  minSeverity?: ActivitySeverity;
}

/** What a whale did, and who it is: as the server sends it. */
export type EnrichedActivity = UnknownRecord;
export type EnrichedActivityType =
  | 'WHALE_TRADE'
  | 'MEGA_WHALE'
  | 'GIGAWHALE'
  | 'WHALE_ACCUMULATION'
  | 'WHALE_DISTRIBUTION'
  | 'WHALE_REVERSAL'
  | 'CONTRARIAN_WHALE';
export type AlphaSignal =
  'VETERAN_ENTRY' | 'HOT_HAND' | 'CONTRARIAN' | 'CONVICTION_SPIKE' | 'EARLY_MOVER' | 'COORDINATED';
export type WalletTier = 'veteran' | 'active' | 'casual' | 'new';

export interface EnrichedActivityFilters {
  types?: readonly EnrichedActivityType[];
  marketIds?: readonly string[];
  minSeverity?: ActivitySeverity;
  /** From 0 to 100. */
  minAlphaScore?: number;
  limit: number;
  traderTiers?: readonly WalletTier[];
  timeRange?: string;
  /** In dollars. */
  minPositionSize?: number;
  alphaSignals?: readonly AlphaSignal[];
  /** In percent. */
  minWinRate?: number;
}

const EnrichedActivityPage = openRecord({
  activities: validItems(anyRecord()),
  hasMore: Flag,
  /** Null ends the list, whatever `hasMore` says. */
  nextOffset: v.union([v.null(), Figure]),
});
export type EnrichedActivityPage = v.InferOutput<typeof EnrichedActivityPage>;

type QueryValue = string | number | readonly string[] | undefined;

/** Lists travel as their members joined by ","; what is missing or empty is left out. */
function queryOf(values: Record<string, QueryValue>): string {
  const given = Object.entries(values)
    .map(([name, value]) => [name, String(value ?? '')])
    .filter(([, text]) => text !== '');
  return given.length > 0 ? `?${new URLSearchParams(given)}` : '';
}

export const fetchActivityStream = (filters: ActivityFilters, limit: number, signal?: AbortSignal) =>
  readInsights(
    ActivityStreamResponse,
    `/v1/activity-stream${queryOf({
      limit: limit || undefined,
      types: filters.types,
      marketIds: filters.marketIds,
      minSeverity: filters.minSeverity,
    })}`,
    'Failed to fetch activity stream',
    { signal },
  );

export async function fetchMarketActivityStream(marketId: string, limit: number, signal?: AbortSignal) {
  if (!marketId) throw new Error('Market ID is required');
  return readInsights(
    anyRecord(),
    `/v1/activity-stream/market/${segment(marketId)}${queryOf({ limit })}`,
    'Failed to fetch market activity stream',
    { signal },
  );
}

export const fetchActivityStreamStats = (signal?: AbortSignal) =>
  readInsights(anyRecord(), '/v1/activity-stream/stats', 'Failed to fetch activity stream stats', { signal });

export const fetchEnrichedPage = (filters: EnrichedActivityFilters, offset: number, signal?: AbortSignal) =>
  readInsights(
    EnrichedActivityPage,
    `/v1/enriched-activities${queryOf({
      limit: filters.limit,
      offset: offset > 0 ? offset : undefined,
      types: filters.types,
      marketIds: filters.marketIds,
      minSeverity: filters.minSeverity,
      minAlphaScore: filters.minAlphaScore,
      traderTiers: filters.traderTiers,
      timeRange: filters.timeRange,
      minPositionSize: filters.minPositionSize,
      alphaSignals: filters.alphaSignals,
      minWinRate: filters.minWinRate,
    })}`,
    'Failed to fetch enriched activity stream',
    { signal },
  );

/** "5m ago", from seconds, milliseconds or microseconds. */
export function formatRelativeTime(timestamp: number, now = serverNow()): string {
  const seconds = Math.floor((now - inMilliseconds(timestamp)) / 1000);
  const minutes = Math.floor(seconds / 60);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (days > 0) return t('trader.time.daysAgo', '{{days}}d ago', { days });
  if (hours > 0) return t('trader.time.hoursAgo', '{{hours}}h ago', { hours });
  if (minutes > 0) return t('trader.time.minutesAgo', '{{minutes}}m ago', { minutes });
  if (seconds < 5) return t('trader.time.justNow', 'just now');
  return t('trader.time.secondsAgo', '{{seconds}}s ago', { seconds });
}

function inMilliseconds(timestamp: number): number {
  if (timestamp > 1e14) return Math.floor(timestamp / 1000);
  return timestamp < 1e12 ? timestamp * 1000 : timestamp;
}

/** "$1.2M", "$950". */
export const formatCompactUSD = formatCompactCurrency;
