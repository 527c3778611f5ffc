import { showPredictionInfoToast } from '@/core/trading/notices/predictionToasts';
import { describeNothingTraded } from '@/core/trading/orders/placed/tellOrderEnd';
import type { TradeVisit } from './useTradeSurface';

export interface GivenUpOrder {
  /** Says, once, that nothing was traded. */
  tell(): void;
  isTold(): boolean;
  /** For the moment in which the order leaves, and for the end of the work. */
  dismiss(): void;
}

/**
 * Whoever closes the modal before the order has left hears at once that nothing was traded. Later the same words would
 * seem to be about their next order.
 */
export function watchForGivingUp(
  { owner, gone }: Pick<TradeVisit, 'owner' | 'gone'>,
  hasLeft = () => false,
): GivenUpOrder {
  let isTold = false;
  function tell(): void {
    if (isTold || hasLeft() || !owner.isCurrent()) return;
    isTold = true;
    showPredictionInfoToast(describeNothingTraded());
  }
  gone.addEventListener('abort', tell);
  return { tell, isTold: () => isTold, dismiss: () => gone.removeEventListener('abort', tell) };
}
