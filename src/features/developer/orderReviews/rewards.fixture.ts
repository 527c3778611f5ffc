import type { PolymarketRewardPreview } from '@/core/markets/rewards/rewardPreview';
import type { PolymarketUserRewardStatus } from '@/core/markets/rewards/userRewardStatus';

/** A market that pays no rewards. */

export const noRewardPreview: PolymarketRewardPreview = {
  isLoading: false,
  isRewardMarket: false,
  status: 'not_rewarded',
  tone: 'info',
  label: 'No active rewards',
  detail: 'Illustrative market',
  isPotentiallyScoring: false,
};

export const noUserRewards: PolymarketUserRewardStatus = {
  conditionId: 'preview',
  isLoading: false,
  hasRewardActivity: false,
  detail: '',
  tone: 'info',
};
