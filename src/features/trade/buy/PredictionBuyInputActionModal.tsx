import { PredictionBuyInputActionReview } from './review/PredictionBuyInputActionReview';
import { type PredictionBuyProps, usePredictionBuySheet } from './usePredictionBuySheet';

/** The purchase of one outcome, wherever it was pressed. */
export function PredictionBuyInputActionModal(props: PredictionBuyProps) {
  // Somebody who copies a trade chooses their own stake.
  const isStakeOpen = props.socialAttribution?.action === 'tail' && !props.isOpenedAgain;
  const initialAmount = isStakeOpen ? '' : props.initialAmount;
  const buy = usePredictionBuySheet({ ...props, initialAmount });
  return <PredictionBuyInputActionReview {...props} buy={buy} />;
}
