import { useLayoutEffect, useRef, useState } from 'react';
import { showErrorToast } from '@/ui/feedback/showToast';
import { isCheckoutOpen } from '../../payments/openCheckouts';
import { isPaymentUnsettled } from '../../payments/paymentSearches';
import { useRampUserAccessToken } from '../../useRampUserAccessToken';
import type { TrackBuyStep } from '../buyAnalytics';
import type { BuyFlowOptions } from '../buyFlowTypes';
import type { usePurchase } from '../usePurchase';
import type { useReview } from '../useReview';
import { createCheckout } from './createCheckout';
import { describeCheckoutFailure, openCheckout } from './openCheckout';

/** Opens the checkout of what is wanted now. One press opens one. */
export function useCheckoutStart(
  host: BuyFlowOptions,
  wanted: ReturnType<typeof usePurchase>,
  review: ReturnType<typeof useReview>,
  track: TrackBuyStep,
) {
  const { sdk, accountId, purchase, fingerprint, tokenSymbol = '', payment } = wanted;
  const getUserAccessToken = useRampUserAccessToken();
  const [isBuying, setBuying] = useState(false);
  /** The checkout that is being opened; none once the purchase has changed or the person has turned back. */
  const running = useRef<object>(undefined);
  const cancel = () => {
    running.current = undefined;
    setBuying(false);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the purchase changes, and when the screen goes
  useLayoutEffect(() => cancel, [fingerprint]);

  async function handleBuy(): Promise<void> {
    if (!sdk || !purchase || running.current || review.isLoading) return;
    // What may have been paid already is not paid again.
    if (isCheckoutOpen() || isPaymentUnsettled()) return;
    const started = {};
    running.current = started;
    setBuying(true);
    review.fail(undefined);
    const checkout = createCheckout({
      ramp: sdk.ramp,
      purchase,
      review: review.review,
      tokenSymbol,
      accountId,
      host,
      track,
      getUserAccessToken,
      isWanted: () => running.current === started,
      onOrdered: review.drop,
      onCompleted: payment.remember,
    });
    try {
      await openCheckout(checkout);
    } catch (error) {
      if (checkout.isWanted()) {
        const message = describeCheckoutFailure(error);
        review.fail(message);
        showErrorToast(message);
      }
    }
    if (running.current === started) cancel();
  }

  return { handleBuy, isBuying, cancel };
}
