/*
 * Joins two answers, the person's reward markets and their share percentages, into one status for
 * a single market. The hook runs both queries and passes their data to `describeUserReward`, which
 * works without React and can be tested alone. There a single flag, whether any share or earning
 * is above zero, decides label, detail and tone together. The two formatters return undefined when
 * there is nothing to tell.
 */
import { isFiniteNumber, parseNumeric, readList, readRecord, type UnknownRecord } from '@/core/records';
import { inEnglish, type Translate } from '@/core/translate';
import {
  type RewardDate,
  type RewardQueryOptions,
  usePolymarketRewardPercentages,
  usePolymarketUserRewardMarkets,
} from './rewardQueries';
import { readConditionId, readNumber } from './rewardRecords';

/** What the person earns in one market by the orders they have resting there. */
export interface PolymarketUserRewardStatus {
  /**
   * As the caller wrote it, not lower-cased; empty when none was given.
   */
  conditionId: string;
  earningPercentage?: number;
  earningsToday?: number;
  market?: UnknownRecord;
  /**
   * True while either query is loading, so one half of the figures may already be there.
   */
  isLoading: boolean;
  hasRewardActivity: boolean;
  /** "$0.1234 today - 12% share". */
  label?: string;
  detail: string;
  tone: 'success' | 'info';
}

/** `t` comes from `@/ui/language`. */
export function usePolymarketUserRewardStatus(
  conditionId: string | null | undefined,
  { enabled = true, date, t }: RewardQueryOptions & RewardDate & { t?: Translate } = {},
): PolymarketUserRewardStatus {
  // Without a market to look for, neither query is sent.
  const options = { enabled: enabled && Boolean(conditionId) };
  const markets = usePolymarketUserRewardMarkets({ date }, options);
  const percentages = usePolymarketRewardPercentages(options);
  return {
    ...describeUserReward(conditionId ?? '', markets.data, percentages.data, t),
    isLoading: markets.isLoading || percentages.isLoading,
  };
}

export function describeUserReward(
  conditionId: string,
  markets: readonly unknown[] | undefined,
  percentages: unknown,
  t: Translate = inEnglish,
): Omit<PolymarketUserRewardStatus, 'isLoading'> {
  const wanted = conditionId.toLowerCase();
  const market = wanted
    ? markets?.map(readRecord).find((record) => readConditionId(record)?.toLowerCase() === wanted)
    : undefined;
  const answer = readRecord(percentages);
  // The shares come bare or wrapped in `percentages`. The test is for the key, not its value: a
  // wrapper holding null means no shares and is not itself read as the table.
  const shares = readRecord(answer && 'percentages' in answer ? answer.percentages : answer);
  // The market's own figure wins, even a zero; the table, looked up by the lower-cased id, only
  // fills a gap.
  const earningPercentage =
    readNumber(market, ['earning_percentage', 'earningPercentage']) ?? parseNumeric(shares?.[wanted]);
  // Undefined when the market was not found, 0 when it was found without earnings.
  const earningsToday = market && sumEarnings(market);
  const hasRewardActivity = (earningPercentage ?? 0) > 0 || (earningsToday ?? 0) > 0;
  // Either fact can be undefined. Filtering before the join keeps a lone one free of a stray ' -
  // '.
  const facts = [formatRewardEarnings(earningsToday, t), formatRewardShare(earningPercentage, t)];
  return {
    conditionId,
    earningPercentage,
    earningsToday,
    market,
    hasRewardActivity,
    label: hasRewardActivity ? facts.filter(Boolean).join(' - ') : undefined,
    detail: hasRewardActivity
      ? t('prediction.rewards.liveShare', 'Your live reward share on this market')
      : t('prediction.rewards.noShare', 'No live reward share yet'),
    tone: hasRewardActivity ? 'success' : 'info',
  };
}

/**
 * An entry names its sum `earnings` or `amount`; one with neither counts as zero and does not
 * spoil the total.
 */
const sumEarnings = ({ earnings }: UnknownRecord): number =>
  readList(earnings).reduce<number>(
    (sum, entry) => sum + (readNumber(readRecord(entry), ['earnings', 'amount']) ?? 0),
    0,
  );

export function formatRewardShare(percent: number | undefined, t: Translate = inEnglish): string | undefined {
  if (!isFiniteNumber(percent) || percent <= 0) return undefined;
  // 12 is written "12" and 12.5 "12.50". A share such as 0.004 would come out as "0.00", so the
  // next line writes "<0.01" for it.
  const written = Number.isInteger(percent) ? String(percent) : percent.toFixed(2);
  return t('prediction.rewards.share', '{{percent}}% share', { percent: percent < 0.01 ? '<0.01' : written });
}

/** Four decimals below ten dollars: rewards are often fractions of a cent. */
export function formatRewardEarnings(
  amount: number | undefined,
  t: Translate = inEnglish,
): string | undefined {
  // Zero and negative amounts give no text, so the label leaves them out.
  if (!isFiniteNumber(amount) || amount <= 0) return undefined;
  const written = `$${amount.toFixed(amount >= 10 ? 2 : 4)}`;
  return t('prediction.rewards.today', '{{amount}} today', { amount: written });
}
