/*
 * Turns loosely shaped reward answers into typed records. Each field is looked up under a list of
 * possible names, in order, and the first usable value wins; the list of markets is found the same
 * way among several places. A config without a condition id is dropped, because the id is what
 * `selectPolymarketRewardConfig` later finds it by. Nothing here keeps state.
 */
import { isRecord, parseNumeric, readList, readRecord, type UnknownRecord } from '@/core/records';

/**
 * Reward answers come in many shapes. These readers take what they know and never fail: an unknown shape is
 * an empty list or a missing field.
 */

export interface PolymarketRewardAsset {
  assetAddress?: string;
  ratePerDay?: number;
  totalRewards?: number;
  startDate?: string;
  endDate?: string;
}

/** The terms under which a market pays for resting orders. */
export interface PolymarketRewardConfig {
  conditionId: string;
  /** Shares. */
  rewardsMinSize?: number;
  /** How far from the middle of the book an order still counts. */
  rewardsMaxSpreadCents?: number;
  /**
   * As stated by the answer, else the sum of the assets' daily rates.
   */
  totalDailyRate?: number;
  nativeDailyRate?: number;
  sponsoredDailyRate?: number;
  sponsorsCount?: number;
  assets: PolymarketRewardAsset[];
  raw: UnknownRecord;
}

/** What code outside the app knows it as. */
export const toNumber = parseNumeric;

type Keys = readonly string[];

/**
 * A blank string or a value of another type does not end the search, so a `condition_id` of ' '
 * still lets `conditionId` be tried.
 */
export function readString(record: UnknownRecord | undefined, keys: Keys): string | undefined {
  for (const key of keys) {
    const value = record?.[key];
    if (typeof value === 'string' && value.trim() !== '') return value.trim();
  }
  return undefined;
}

/**
 * Only an unreadable value moves on to the next key; a zero is an answer and stops the search.
 */
export function readNumber(record: UnknownRecord | undefined, keys: Keys): number | undefined {
  for (const key of keys) {
    const value = parseNumeric(record?.[key]);
    if (value !== undefined) return value;
  }
  return undefined;
}

export const readConditionId = (record: UnknownRecord | undefined): string | undefined =>
  readString(record, ['condition_id', 'conditionId', 'market', 'market_id']);

/** Up to 1 it is dollars, above already cents: 0.035 and 3.5 are both 3.5 cents. */
export function normalizeSpreadCents(spread: number | undefined): number | undefined {
  // The limit itself belongs to dollars: 1 becomes 100 cents, while 1.5 stays 1.5.
  return spread !== undefined && spread <= 1 ? spread * 100 : spread;
}

export function normalizeRewardConfig(value: unknown): PolymarketRewardConfig | undefined {
  const raw = readRecord(value);
  // `market` may be the id itself or a record that holds it. `readConditionId` skips a record, and
  // the second reading looks inside.
  const conditionId =
    readConditionId(raw) ?? readString(readRecord(raw?.market), ['condition_id', 'conditionId', 'id']);
  if (!raw || !conditionId) return undefined;
  // `rewards` may be the list of assets or a record with the list under `config`. Both readings
  // are tried, and what they find is joined to `rewards_config`.
  const rewards = readRecord(raw.rewards);
  const assets = [...readList(raw.rewards_config), ...readList(raw.rewards), ...readList(rewards?.config)]
    .filter(isRecord)
    .map(readRewardAsset);
  // An asset without a rate adds nothing. A sum of zero is later given as undefined, so that an
  // unknown rate does not pass for a rate of $0.
  const assetsRate = assets.reduce((sum, { ratePerDay = 0 }) => sum + ratePerDay, 0);
  // Fields of the market itself win over those nested in `rewards`, here and for the minimum size.
  const spread =
    readNumber(raw, ['rewards_max_spread', 'max_spread', 'max_incentive_spread', 'maxIncentiveSpread']) ??
    readNumber(rewards, ['max_spread', 'max_incentive_spread']);
  return {
    conditionId,
    rewardsMinSize:
      readNumber(raw, ['rewards_min_size', 'min_size', 'min_incentive_size', 'minIncentiveSize']) ??
      readNumber(rewards, ['min_size', 'min_incentive_size']),
    rewardsMaxSpreadCents: normalizeSpreadCents(spread),
    totalDailyRate:
      readNumber(raw, ['total_daily_rate', 'totalDailyRate']) ?? (assetsRate > 0 ? assetsRate : undefined),
    nativeDailyRate: readNumber(raw, ['native_daily_rate', 'nativeDailyRate']),
    sponsoredDailyRate: readNumber(raw, ['sponsored_daily_rate', 'sponsoredDailyRate']),
    sponsorsCount: readNumber(raw, ['sponsors_count', 'sponsorsCount']),
    assets,
    raw,
  };
}

/**
 * A record with no known field still yields an asset, with every field undefined.
 */
const readRewardAsset = (record: UnknownRecord): PolymarketRewardAsset => ({
  assetAddress: readString(record, ['asset_address', 'assetAddress']),
  ratePerDay: readNumber(record, ['rate_per_day', 'ratePerDay']),
  totalRewards: readNumber(record, ['total_rewards', 'totalRewards']),
  startDate: readString(record, ['start_date', 'startDate']),
  endDate: readString(record, ['end_date', 'endDate']),
});

export function normalizeRewardsResponse(answer: unknown): PolymarketRewardConfig[] {
  // The list may be the answer itself or sit under `markets` or `data`.
  const record = readRecord(answer);
  return firstList(answer, record?.markets, record?.data)
    .map(normalizeRewardConfig)
    .filter((config) => config !== undefined);
}

/** The markets in which the person earns rewards, as they were received. */
export function normalizeUserRewardMarketsResponse(answer: unknown): unknown[] {
  const record = readRecord(answer);
  // The nested list comes first: `{ markets: { data: [1] }, data: [2] }` gives [1]. Entries are
  // not checked here, so whoever reads them must expect null and other odd values.
  return firstList(answer, readRecord(record?.markets)?.data, record?.markets, record?.data);
}

/**
 * An empty array counts as found and ends the search; with no array at all the result is empty.
 */
const firstList = (...values: unknown[]): unknown[] => readList(values.find(Array.isArray));

export function selectPolymarketRewardConfig(
  configs: readonly PolymarketRewardConfig[] | null | undefined,
  conditionId: string | null | undefined,
): PolymarketRewardConfig | undefined {
  const wanted = conditionId?.toLowerCase();
  // Ids are compared without regard to case, and the first match wins. An empty id selects
  // nothing.
  return wanted ? configs?.find((config) => config.conditionId.toLowerCase() === wanted) : undefined;
}
