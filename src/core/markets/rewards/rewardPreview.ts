/*
 * Tells whether an order that is being entered could earn a market's rewards, and words the answer
 * for the trade screen. The hook picks the market's terms from the loaded list; previewReward
 * sorts out markets that pay nothing, has judge choose one status and derives tone, label and
 * texts from it. Neither of these two keeps state, so the answer depends only on the terms, the
 * order and the translation passed in.
 */
import { formatCompactCurrency } from '@/core/figures';
import { inEnglish, type Translate } from '@/core/translate';
import { type RewardQueryOptions, usePolymarketRewards } from './rewardQueries';
import { type PolymarketRewardConfig, selectPolymarketRewardConfig } from './rewardRecords';

/** The order as it stands on the trade screen. Prices are 0 to 1, of the outcome that is traded. */
export interface RewardedOrder {
  /**
   * Picks the offer the order could fill against: the best ask for BUY, the best bid for SELL.
   */
  side: 'BUY' | 'SELL';
  price?: number;
  /** Shares. */
  size?: number;
  /**
   * When an offer is null or absent, the checks that need it are skipped and do not fail the
   * order.
   */
  bestBid?: number | null;
  bestAsk?: number | null;
}

/**
 * After 'not_rewarded' these stand in the order in which judge tests them; the first that applies
 * is the answer.
 */
type RewardPreviewStatus =
  'not_rewarded' | 'needs_price' | 'needs_size' | 'would_cross' | 'outside_spread' | 'potentially_scoring';

/** Whether the order being entered can earn the market's rewards, and if not, why. */
export interface PolymarketRewardPreview {
  /**
   * Also set for terms that pay nothing, so its presence does not mean isRewardMarket.
   */
  config?: PolymarketRewardConfig;
  isLoading: boolean;
  isRewardMarket: boolean;
  status: RewardPreviewStatus;
  tone: 'success' | 'warning' | 'info';
  label?: string;
  detail?: string;
  /**
   * The same text as detail, but only when a size or price already entered, or still missing,
   * stands in the way; absent for 'needs_price' and for an order that may score.
   */
  notice?: string;
  /** "50 shares". */
  minSizeLabel?: string;
  /** "±3.5¢". */
  maxSpreadLabel?: string;
  /** "$25/day". */
  dailyRateLabel?: string;
  isPotentiallyScoring: boolean;
}

/** `t` comes from `@/ui/language`. */
export function usePolymarketRewardPreview(
  conditionId: string | null | undefined,
  order: RewardedOrder,
  { enabled = true, t }: RewardQueryOptions & { t?: Translate } = {},
): PolymarketRewardPreview {
  const { data, isLoading } = usePolymarketRewards({ enabled: enabled && Boolean(conditionId) });
  // Terms that are not found give 'not_rewarded', so isLoading must be read along with the status.
  return { ...previewReward(selectPolymarketRewardConfig(data, conditionId), order, t), isLoading };
}

export function previewReward(
  config: PolymarketRewardConfig | undefined,
  order: RewardedOrder,
  t: Translate = inEnglish,
): Omit<PolymarketRewardPreview, 'isLoading'> {
  // Only a known rate of 0 or less rules a market out; with an unknown rate it still counts, just
  // without a daily label.
  const paysNothing = config?.totalDailyRate !== undefined && config.totalDailyRate <= 0;
  if (!config || paysNothing) {
    return {
      config,
      isRewardMarket: false,
      status: 'not_rewarded',
      tone: 'info',
      isPotentiallyScoring: false,
    };
  }
  const { rewardsMinSize, rewardsMaxSpreadCents, totalDailyRate } = config;
  const minSizeLabel =
    rewardsMinSize === undefined
      ? undefined
      : t('prediction.rewards.shares', '{{size}} shares', { size: plain(rewardsMinSize) });
  const maxSpreadLabel =
    rewardsMaxSpreadCents === undefined ? undefined : `±${plain(rewardsMaxSpreadCents)}¢`;
  const status = judge(config, order);
  const isPotentiallyScoring = status === 'potentially_scoring';
  // All five texts are built and the status picks one, so a new status from judge needs an entry
  // here. The empty spread is never shown, because judge gives 'outside_spread' only when a
  // maximum is known.
  const detail = {
    needs_price: t(
      'prediction.rewards.needsPrice',
      'Resting limit orders near the middle of the book earn rewards',
    ),
    needs_size: minSizeLabel
      ? t('prediction.rewards.tooSmall', 'Rewards start at {{size}}', { size: minSizeLabel })
      : t('prediction.rewards.needsSize', 'Enter a size to see whether it earns rewards'),
    would_cross: t('prediction.rewards.wouldCross', 'An order that fills at once earns no rewards'),
    outside_spread: t(
      'prediction.rewards.outsideSpread',
      'Rewards need a price within {{spread}} of the middle of the book',
      { spread: maxSpreadLabel ?? '' },
    ),
    potentially_scoring: t(
      'prediction.rewards.mayScore',
      'This order may earn rewards while it rests in the book',
    ),
  }[status];
  return {
    config,
    isRewardMarket: true,
    status,
    tone: isPotentiallyScoring ? 'success' : status === 'needs_price' ? 'info' : 'warning',
    label: isPotentiallyScoring
      ? t('prediction.rewards.mayEarn', 'May earn rewards')
      : t('prediction.rewards.market', 'Reward market'),
    detail,
    notice: status === 'needs_price' || isPotentiallyScoring ? undefined : detail,
    minSizeLabel,
    maxSpreadLabel,
    dailyRateLabel:
      totalDailyRate === undefined
        ? undefined
        : t('prediction.rewards.daily', '{{amount}}/day', { amount: formatCompactCurrency(totalDailyRate) }),
    isPotentiallyScoring,
  };
}

/**
 * Gives one reason at a time. With a bid of 0.40, an ask of 0.44 and a maximum of 3 cents, the
 * middle is 0.42: a BUY at 0.38 is 4 cents away and falls outside, at 0.40 it is 2 cents away and
 * may score, at 0.44 it would cross.
 */
function judge(
  { rewardsMinSize = 0, rewardsMaxSpreadCents }: PolymarketRewardConfig,
  { side, price, size = 0, bestBid, bestAsk }: RewardedOrder,
): Exclude<RewardPreviewStatus, 'not_rewarded'> {
  // Both ends are excluded: 0, 1 and NaN count as no price.
  if (!price || !(price > 0 && price < 1)) return 'needs_price';
  // Written as a negation so that NaN fails too. Without a minimum, any size above 0 passes.
  if (!(size > 0) || size < rewardsMinSize) return 'needs_size';
  const opposite = side === 'BUY' ? bestAsk : bestBid;
  // Equality counts as crossing, since an order at the opposite offer's own price can fill at
  // once.
  if (opposite != null && (side === 'BUY' ? price >= opposite : price <= opposite)) return 'would_cross';
  // A middle needs both offers. With a one-sided book the distance is not judged and the order
  // passes.
  if (rewardsMaxSpreadCents !== undefined && bestBid != null && bestAsk != null) {
    const centsAway = Math.abs(price - (bestBid + bestAsk) / 2) * 100;
    // A hundredth of a cent is less than any tick: it only forgives what binary fractions lose.
    if (centsAway > rewardsMaxSpreadCents + 0.01) return 'outside_spread';
  }
  return 'potentially_scoring';
}

/**
 * Rounds to two decimals and drops trailing zeros: 3.5 stays '3.5' and 50 does not become '50.00'.
 */
const plain = (value: number): string => String(Number(value.toFixed(2)));
