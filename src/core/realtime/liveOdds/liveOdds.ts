import { clamp } from '@/core/markets/numbers';
import { parseNumeric } from '@/core/records';
import { serverNow } from '@/core/serverClock';

/** How a live quote reads as a chance. Plain rules; the store and the hooks stand beside this file. */

/** The live quote of one outcome token; prices are chances from 0 to 1. */
export interface LiveOddsEntry {
  tokenId: string;
  bestBid?: number;
  bestAsk?: number;
  lastTradePrice?: number;
  lastTradeSize?: number;
  lastTradeSide?: string;
  tickSize?: number;
  /** The feed's time of the latest update, in milliseconds. */
  updatedAt: number;
}

/** A decided market. */
export interface LiveMarketResolution {
  /** The condition id. */
  market: string;
  assetIds: readonly string[];
  winningAssetId: string;
  winningOutcome: string;
  updatedAt: number;
}

const NUMBER_FIELDS = ['bestBid', 'bestAsk', 'lastTradePrice', 'lastTradeSize', 'tickSize'] as const;

/**
 * An update of one token as the feed writes it; what is missing or unreadable changes nothing. Null for a best price
 * says that nobody offers any more.
 */
export type PricePatch = Partial<Record<(typeof NUMBER_FIELDS)[number] | 'lastTradeSide', unknown>> & {
  tokenId: string;
  updatedAt?: number;
};

/** Which side of the market a price is wanted for. */
export type ProbabilityMode = 'mid' | 'buy' | 'sell' | 'last';

export const LIVE_ODDS_MAX_AGE_MS = 30_000;

export function mergePatch(entry: LiveOddsEntry | undefined, patch: PricePatch): LiveOddsEntry {
  const merged: LiveOddsEntry = {
    ...entry,
    tokenId: patch.tokenId,
    updatedAt: patch.updatedAt ?? serverNow(),
  };
  for (const field of NUMBER_FIELDS) {
    const number = parseNumeric(patch[field]);
    if (number !== undefined) merged[field] = number;
  }
  if (patch.bestBid === null) delete merged.bestBid;
  if (patch.bestAsk === null) delete merged.bestAsk;
  if (typeof patch.lastTradeSide === 'string' && patch.lastTradeSide) {
    merged.lastTradeSide = patch.lastTradeSide;
  }
  return merged;
}

export function isSameEntry(one: LiveOddsEntry | undefined, other: LiveOddsEntry): boolean {
  return (
    one !== undefined &&
    one.updatedAt === other.updatedAt &&
    one.lastTradeSide === other.lastTradeSide &&
    NUMBER_FIELDS.every((field) => one[field] === other[field])
  );
}

/** A price as a chance; above 1 it is a percentage. */
function toChance(value: unknown): number | undefined {
  if (typeof value !== 'number' || !Number.isFinite(value)) return undefined;
  return clamp(value > 1 ? value / 100 : value, 0, 1);
}

/**
 * The chance that an entry stands for, or the fallback. While `isConnected` the feed vouches for the entry,
 * however long ago it changed; otherwise it counts for `maxAgeMs`.
 */
export function selectLiveOddsProbability(
  entry: LiveOddsEntry | undefined,
  fallback: unknown,
  mode: ProbabilityMode = 'mid',
  maxAgeMs = LIVE_ODDS_MAX_AGE_MS,
  isConnected = false,
): number | undefined {
  const known = toChance(fallback);
  if (!entry || (!isConnected && serverNow() - entry.updatedAt > maxAgeMs)) return known;
  const [bid, ask, last] = [entry.bestBid, entry.bestAsk, entry.lastTradePrice].map(toChance);
  switch (mode) {
    case 'buy':
      return ask ?? last ?? bid ?? known;
    case 'sell':
      return bid ?? last ?? ask ?? known;
    case 'last':
      return last ?? ask ?? bid ?? known;
    default:
      if (bid !== undefined && ask !== undefined) return (bid + ask) / 2;
      return last ?? ask ?? bid ?? known;
  }
}

type Resolutions = ReadonlyMap<string, LiveMarketResolution>;

/** 1 for a token that won, 0 for one that lost; nothing while its market is open. */
export function selectResolvedProbability(
  resolutions: Resolutions,
  tokenId: string | null | undefined,
): 0 | 1 | undefined {
  const resolution = tokenId ? resolutions.get(tokenId) : undefined;
  return resolution && (resolution.winningAssetId === tokenId ? 1 : 0);
}

/** The resolution of the first of these tokens that has one. */
export function selectLiveMarketResolution(
  resolutions: Resolutions,
  tokenIds: readonly (string | null | undefined)[],
): LiveMarketResolution | undefined {
  const decided = tokenIds.find((tokenId) => tokenId && resolutions.has(tokenId));
  return decided ? resolutions.get(decided) : undefined;
}
