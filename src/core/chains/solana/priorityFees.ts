import { isRecord, parseNumeric, readRecord, type UnknownRecord } from '@/core/records';
import { askNode } from './askNode';

/** How much faster than others a transaction should be, with the fee when nobody can estimate one. */
const LEVELS = {
  Min: { usual: 1000, key: 'min' },
  Low: { usual: 10_000, key: 'low' },
  Medium: { usual: 25_000, key: 'medium' },
  High: { usual: 100_000, key: 'high' },
  VeryHigh: { usual: 500_000, key: 'veryHigh' },
  UnsafeMax: { usual: 1_000_000, key: 'unsafeMax' },
} as const;

type PriorityLevel = keyof typeof LEVELS;
/** Millionths of a lamport for each compute unit, for every level. */
type PriorityFeeLevels = Record<(typeof LEVELS)[PriorityLevel]['key'], number>;

/** A level that nobody can estimate costs what it usually does. */
const readLevels = (levels: UnknownRecord): PriorityFeeLevels => ({
  min: parseNumeric(levels.min) ?? LEVELS.Min.usual,
  low: parseNumeric(levels.low) ?? LEVELS.Low.usual,
  medium: parseNumeric(levels.medium) ?? LEVELS.Medium.usual,
  high: parseNumeric(levels.high) ?? LEVELS.High.usual,
  veryHigh: parseNumeric(levels.veryHigh) ?? LEVELS.VeryHigh.usual,
  unsafeMax: parseNumeric(levels.unsafeMax) ?? LEVELS.UnsafeMax.usual,
});

const FRESH_FOR = 10_000;

/** Asks the node of `getUrl` what it costs to be fast. Never fails: without an answer the usual fees count. */
export function createPriorityFees(getUrl: () => string) {
  let latest: { result: UnknownRecord; timestamp: number } | undefined;

  async function estimate(
    priorityLevel: PriorityLevel,
    accountKeys: readonly string[],
  ): Promise<UnknownRecord> {
    const options = { priorityLevel, includeAllPriorityFeeLevels: true };
    const request = accountKeys.length > 0 ? { accountKeys, options } : { options };
    const result = await askNode(getUrl(), 'getPriorityFeeEstimate', [request], 'priority-fee');
    if (!isRecord(result)) throw new Error('getPriorityFeeEstimate failed');
    if (accountKeys.length === 0) latest = { result, timestamp: Date.now() };
    return result;
  }

  return {
    async getPriorityFee(
      level: PriorityLevel = 'Medium',
      accountKeys: readonly string[] = [],
    ): Promise<number> {
      const { key, usual } = LEVELS[level];
      try {
        const isKnown = accountKeys.length === 0 && latest && Date.now() - latest.timestamp < FRESH_FOR;
        const result = isKnown && latest ? latest.result : await estimate(level, accountKeys);
        const levels = isRecord(result.priorityFeeLevels) ? result.priorityFeeLevels : {};
        return parseNumeric(levels[key]) ?? parseNumeric(result.priorityFeeEstimate) ?? usual;
      } catch {
        return usual;
      }
    },
    async getAllPriorityFeeLevels(accountKeys: readonly string[] = []): Promise<PriorityFeeLevels> {
      try {
        const { priorityFeeLevels } = await estimate('Medium', accountKeys);
        return readLevels(readRecord(priorityFeeLevels) ?? {});
      } catch {
        return readLevels({});
      }
    },
  };
}

/** How much work a token transfer may cause, with a fifth to spare. */
export function calculateComputeUnits(
  isToken2022: boolean,
  createsAccount: boolean,
  hasMore = false,
): number {
  const units = (isToken2022 ? 30_000 : 20_000) + (createsAccount ? 30_000 : 0) + (hasMore ? 20_000 : 0);
  return Math.ceil((units * 12) / 10);
}
