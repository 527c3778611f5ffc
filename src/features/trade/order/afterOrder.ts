import type { PolymarketRewardPreview } from '@/core/markets/rewards/rewardPreview';
import { checkPolymarketOrderScoring } from '@/core/markets/rewards/rewardQueries';
import { queryClient } from '@/core/query';
import { isOwnChannelConnected } from '@/core/realtime/userChannel/ownChannel';
import type { WorkOwner } from '@/core/session/owner';
import { runLater } from '@/core/session/owner';
import { showPredictionInfoToast } from '@/core/trading/notices/predictionToasts';
import { triggerPostTradeRefetch } from '@/core/trading/tradeRefetch';
import { t } from '@/ui/language';

/** What follows an order by itself, when its modal has long closed. */

const REFETCH_DELAY_MS = 1500;
const SCORING_DELAY_MS = 5000;
const SENT_NOTICE_MS = 4000;

export function refetchAfterOrder(owner: WorkOwner): void {
  if (!owner.isCurrent()) return;
  triggerPostTradeRefetch(REFETCH_DELAY_MS, !isOwnChannelConnected());
  void queryClient.invalidateQueries({ queryKey: ['prediction-cash'] });
}

/** For a limit order that was accepted: whether it earns the market's rewards, or why not. */
export function tellOrderRewards(
  owner: WorkOwner,
  orderId: string | undefined,
  preview: PolymarketRewardPreview,
  userRewardLabel?: string,
): void {
  if (!preview.isRewardMarket) return;
  // At once, it would take the place of the news that the order has been placed.
  const tell = (message?: string) => runLater(owner, SENT_NOTICE_MS, () => showPredictionInfoToast(message));
  if (preview.isPotentiallyScoring && orderId) {
    runLater(owner, SCORING_DELAY_MS, async () => {
      const answer = await checkPolymarketOrderScoring(orderId).catch(() => undefined);
      if (owner.isCurrent()) showPredictionInfoToast(scoringText(answer?.scoring === true, userRewardLabel));
    });
  } else if (preview.status === 'needs_size') {
    tell(preview.detail ?? t('trade.rewards.belowMinimum', 'Order is below the reward minimum'));
  } else if (preview.status === 'would_cross' || preview.status === 'outside_spread') {
    tell(preview.detail);
  }
}

function scoringText(isScoring: boolean, label: string | undefined): string {
  if (!isScoring) return t('trade.rewards.submitted', 'Reward market order submitted');
  return label
    ? t('trade.rewards.scoringWith', 'Reward scoring active - {{label}}', { label })
    : t('trade.rewards.scoring', 'Reward scoring active');
}
