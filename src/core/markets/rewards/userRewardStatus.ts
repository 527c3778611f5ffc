import type { UnknownRecord } from '@/core/records';
import {
  type RewardDate,
  type RewardQueryOptions,
  usePolymarketRewardPercentages,
  usePolymarketUserRewardMarkets,
} from './rewardQueries';
import { asRecord, readArray, readConditionId, readNumber, toNumber } from './rewardRecords';

/** What the person earns in one market by the orders they have resting there. */
export interface PolymarketUserRewardStatus {
  conditionId: string;
  earningPercentage?: number;
  earningsToday?: number;
  market?: UnknownRecord;
  isLoading: boolean;
  hasRewardActivity: boolean;
  /** "$0.1234 today - 12% share". */
  label?: string;
  detail: string;
  tone: 'success' | 'info';
}

export function usePolymarketUserRewardStatus(
  conditionId: string | null | undefined,
  { enabled = true, date }: RewardQueryOptions & RewardDate = {},
): PolymarketUserRewardStatus {
  const options = { enabled: enabled && Boolean(conditionId) };
  const markets = usePolymarketUserRewardMarkets({ date }, options);
  const percentages = usePolymarketRewardPercentages(options);
  return {
    ...describeUserReward(conditionId ?? '', markets.data, percentages.data),
    isLoading: markets.isLoading || percentages.isLoading,
  };
}

export function describeUserReward(
  conditionId: string,
  markets: readonly unknown[] | undefined,
  percentages: unknown,
): Omit<PolymarketUserRewardStatus, 'isLoading'> {
  const wanted = conditionId.toLowerCase();
  const market = wanted
    ? markets?.map(asRecord).find((record) => readConditionId(record)?.toLowerCase() === wanted)
    : undefined;
  const answer = asRecord(percentages);
  const shares = asRecord(answer && 'percentages' in answer ? answer.percentages : answer);
  const earningPercentage =
    readNumber(market, ['earning_percentage', 'earningPercentage']) ?? toNumber(shares?.[wanted]);
  const earningsToday = market && sumEarnings(market);
  const hasRewardActivity = (earningPercentage ?? 0) > 0 || (earningsToday ?? 0) > 0;
  const facts = [formatRewardEarnings(earningsToday), formatRewardShare(earningPercentage)];
  return {
    conditionId,
    earningPercentage,
    earningsToday,
    market,
    hasRewardActivity,
    label: hasRewardActivity ? facts.filter(Boolean).join(' - ') : undefined,
    detail: hasRewardActivity ? 'Your live reward share on this market' : 'No live reward share yet',
    tone: hasRewardActivity ? 'success' : 'info',
  };
}

const sumEarnings = ({ earnings }: UnknownRecord): number =>
  readArray(earnings).reduce<number>(
    (sum, entry) => sum + (readNumber(asRecord(entry), ['earnings', 'amount']) ?? 0),
    0,
  );

export function formatRewardShare(percent: number | undefined): string | undefined {
  if (percent === undefined || percent <= 0) return undefined;
  if (percent < 0.01) return '<0.01% share';
  return `${Number.isInteger(percent) ? percent : percent.toFixed(2)}% share`;
}

/** Four decimals below ten dollars: rewards are often fractions of a cent. */
export function formatRewardEarnings(amount: number | undefined): string | undefined {
  if (amount === undefined || amount <= 0) return undefined;
  return `$${amount.toFixed(amount >= 10 ? 2 : 4)} today`;
}
