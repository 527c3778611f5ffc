import * as v from 'valibot';
import { readFeedTime } from '@/core/realtime/feedTime';
import { isRecord, parseNumeric, readText, type UnknownRecord } from '@/core/records';
import { readServerSeconds } from '@/core/serverClock';
import {
  placeInSeries,
  readUpOrDownMarket,
  type UpOrDownAssetGroup,
  type UpOrDownCatalog,
  type UpOrDownMarket,
  type UpOrDownTimeframe,
} from './round';

/** The backend's live list as a catalogue, and what screens look up in one. */

/** Each timeframe with the end of its fields ("current5m") and of its series' name. */
const TIMEFRAMES = [
  ['5m', '5m', '5m'],
  ['15m', '15m', '15m'],
  ['1h', '1h', 'hourly'],
  ['4h', '4h', '4h'],
  ['daily', 'Daily', 'daily'],
] as const;

export const ROUND_TIMEFRAMES = TIMEFRAMES.map(([timeframe]) => timeframe);

const LiveList = v.object({
  data: v.array(v.unknown()),
  timestamp: v.optional(v.unknown()),
  serverTimeMs: v.optional(v.unknown()),
  serverTime: v.optional(v.unknown()),
});

/** Throws when the answer is no list. */
export function transformToGroupedFormat(liveList: unknown): UpOrDownCatalog {
  const { data, timestamp, serverTimeMs, serverTime } = v.parse(LiveList, liveList);
  return {
    data: data.flatMap((entry) => (isRecord(entry) && readText(entry.asset) ? toGroup(entry) : [])),
    timestamp,
    serverTimeMs: parseNumeric(serverTimeMs) ?? readFeedTime(parseNumeric(serverTime) || undefined),
  };
}

function toGroup(entry: UnknownRecord): UpOrDownAssetGroup {
  const asset = String(entry.asset);
  const timeframes: Record<string, UpOrDownTimeframe> = {};
  for (const [timeframe, fieldEnd, seriesEnd] of TIMEFRAMES) {
    const seriesSlug = `${asset.toLowerCase()}-up-or-down-${seriesEnd}`;
    const current = toRound(entry[`current${fieldEnd}`], entry, { timeframe, seriesSlug });
    const next = toRound(entry[`next${fieldEnd}`], entry, { timeframe, seriesSlug });
    // Not every asset has daily rounds.
    if (timeframe === 'daily' && !current && !next) continue;
    timeframes[timeframe] = { seriesSlug, current, upcoming: next ? [next] : [], past: [] };
  }
  return {
    asset,
    assetName: readText(entry.assetName) ?? asset,
    icon: readText(entry.icon),
    binancePair: readText(entry.binancePair),
    timeframes,
  };
}

function toRound(
  value: unknown,
  entry: UnknownRecord,
  { timeframe, seriesSlug }: { timeframe: string; seriesSlug: string },
): UpOrDownMarket | null {
  const read = readUpOrDownMarket(value);
  if (!read || !isRecord(value)) return null;
  const round = placeInSeries(read, timeframe);
  const { resolution, lifecycle, candleEndTime, openPrice } = round;
  const assetName = readText(value.assetName) ?? readText(entry.assetName) ?? round.asset;
  // The reader leaves out what is missing.
  const converted = readUpOrDownMarket({
    slug: round.slug,
    conditionId: round.conditionId,
    tokenIds: round.tokenIds,
    asset: round.asset,
    candleInterval: round.candleInterval,
    candleStartTime: round.candleStartTime,
    candleEndTime,
    lifecycle,
    resolution,
    upPrice: round.upPrice,
    downPrice: round.downPrice,
    openPrice,
    currentPrice: round.currentPrice,
    hasLiquidity: round.hasLiquidity,
    quotes: round.quotes,
    tradable: round.tradable,
    tradableReason: round.tradableReason,
    question: `Will ${assetName} go up or down?`,
    description: '',
    marketType: 'UP_OR_DOWN',
    assetFullName: assetName,
    // Without any, a round would count as over.
    timeRemaining: round.timeRemaining ?? Math.max((candleEndTime ?? 0) - readServerSeconds(), 0),
    resolutionSource: round.resolutionSource ?? resolution?.resolutionSource ?? '',
    resolverWindowSeconds: round.resolverWindowSeconds ?? resolution?.resolverWindowSeconds,
    isResolved: lifecycle === 'RESOLVED' || resolution !== undefined,
    resolvedOutcome: resolution?.outcome,
    targetPrice: round.targetPrice ?? openPrice,
    ...getPriceMove(round),
    volume24h: 0,
    liquidity: 0,
    endDate: toIsoDate(candleEndTime),
    active: value.lifecycle === undefined || lifecycle === 'OPEN',
    icon: entry.icon,
    binancePair: entry.binancePair,
    seriesSlug,
  });
  return converted ?? null;
}

function toIsoDate(seconds = Number.NaN): string | undefined {
  const date = new Date(seconds * 1000);
  return Number.isNaN(date.getTime()) ? undefined : date.toISOString();
}

function getPriceMove({ openPrice, currentPrice }: UpOrDownMarket) {
  if (!openPrice || !currentPrice) return {};
  const priceChangeAbsolute = currentPrice - openPrice;
  return {
    priceChangeAbsolute,
    priceChange: (priceChangeAbsolute / openPrice) * 100,
    direction: priceChangeAbsolute > 0 ? 'UP' : priceChangeAbsolute < 0 ? 'DOWN' : 'FLAT',
  };
}

type Groups = readonly UpOrDownAssetGroup[];

export const getAssetData = (groups: Groups, asset: string): UpOrDownAssetGroup | undefined =>
  groups.find((group) => group.asset === asset);

export const getCurrentMarket = (groups: Groups, asset: string, timeframe: string): UpOrDownMarket | null =>
  getAssetData(groups, asset)?.timeframes[timeframe]?.current ?? null;

export const getUpcomingMarkets = (groups: Groups, asset: string, timeframe: string): UpOrDownMarket[] =>
  getAssetData(groups, asset)?.timeframes[timeframe]?.upcoming ?? [];

/** What the list of rounds shows. Old data beats an error. */
export function getUpOrDownListPresentationState({
  hasData,
  isError,
  marketCount,
}: {
  hasData: boolean;
  isError: boolean;
  marketCount: number;
}): 'error' | 'loading' | 'empty' | 'ready' {
  if (!hasData) return isError ? 'error' : 'loading';
  return marketCount === 0 ? 'empty' : 'ready';
}
