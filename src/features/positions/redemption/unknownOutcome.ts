import { queryClient } from '@/core/query';
import { showPredictionToast } from '@/core/trading/notices/predictionToasts';
import { LAST_REDEMPTION_REFETCH_MS, triggerRedemptionRefetch } from '@/core/trading/tradeRefetch';
import { usePolymarketTradingStore } from '@/core/trading/tradingStore';
import { t } from '@/ui/language';
import { PREDICTION_POSITIONS_QUERY_KEY } from '../snapshot/fetchPredictionPositions';
import type { RedemptionKind } from './redemptionParams';

/** The redemption was sent and no answer came. It has not failed: the positions will tell. */
export class RedemptionOutcomeUnknownError extends Error {
  override name = 'RedemptionOutcomeUnknownError';
  constructor(options?: ErrorOptions) {
    super('The outcome of this redemption is not known yet', options);
  }
}

/** Lets the positions decide. If they still hold it after the last refetch, the button is freed; the key is kept. */
export function followUnansweredRedemption(key: string, kind: RedemptionKind): void {
  const store = usePolymarketTradingStore;
  store.getState().setRedemptionPhase(key, 'confirming');
  const entry = store.getState().pendingRedemptions.get(key);
  const isPending = () => store.getState().pendingRedemptions.get(key) === entry;
  triggerRedemptionRefetch(key);
  showPredictionToast({
    type: 'info',
    message: t('prediction.redemption.checking', 'Checking your position'),
    description: t('prediction.redemption.checkingDetail', 'No answer came. It may have gone through.'),
  });

  const timer = setTimeout(async () => {
    // Joins the last refetch, which has just begun.
    await queryClient.refetchQueries(
      { queryKey: [PREDICTION_POSITIONS_QUERY_KEY], type: 'active' },
      { cancelRefetch: false },
    );
    if (!isPending()) return;
    store.getState().failRedemption(key);
    showOutcomeUnknownToast(kind);
  }, LAST_REDEMPTION_REFETCH_MS);
  const unsubscribe = store.subscribe(() => {
    if (isPending()) return;
    clearTimeout(timer);
    unsubscribe();
  });
}

export function showOutcomeUnknownToast(kind: RedemptionKind): void {
  showPredictionToast({
    type: 'info',
    message: t('prediction.redemption.unknown', 'The outcome is not known yet'),
    description:
      kind === 'claim'
        ? t('prediction.redemption.unknownClaim', 'Your winnings may still arrive. Trying again is safe.')
        : t('prediction.redemption.unknownClear', 'The position may still clear. Trying again is safe.'),
  });
}
