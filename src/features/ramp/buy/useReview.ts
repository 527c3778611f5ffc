import { useLayoutEffect, useRef, useState } from 'react';
import { messageOf } from '@/core/errorMessage';
import type { RampService } from '@/core/sdk/funding/RampService';
import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { getRampQuoteAmountAdjustment } from '../quotes/rampQuote';
import type { TrackBuyStep } from './buyAnalytics';
import type { BuyFlowReview } from './buyFlowTypes';
import type { Purchase } from './purchase';
import { requestReview } from './requestReview';

interface ReviewState {
  isLoading: boolean;
  review?: BuyFlowReview;
  errorMessage?: string;
}

const NOTHING: ReviewState = { isLoading: false };

/** The offer for what the fingerprint stands for. With any change of that, the offer, its error and its request end. */
export function useReview(fingerprint: string | undefined, onMinimumLearned: (minimum: number) => void) {
  const [state, setState] = useState(NOTHING);
  /** The request whose answer still counts. */
  const running = useRef<object>(undefined);

  const drop = () => {
    running.current = undefined;
    setState(NOTHING);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the inputs change, and when the screen goes
  useLayoutEffect(() => drop, [fingerprint]);

  async function request(ramp: RampService, purchase: Purchase, track: TrackBuyStep, purpose?: string) {
    if (running.current) return;
    const started = {};
    running.current = started;
    const isCurrent = () => running.current === started;
    // A refreshed offer takes the place of the old one when it is there.
    setState(({ review }) => ({ isLoading: true, review }));
    track('viewed', 'quote_review_requested');
    try {
      const review = await requestReview(ramp, purchase, purpose);
      if (!isCurrent()) return;
      running.current = undefined;
      setState({ isLoading: false, review });
      track('completed', 'quote_review_loaded', { quote_id: review.quote.quoteId });
    } catch (error) {
      if (!isCurrent()) return;
      running.current = undefined;
      const adjustment = getRampQuoteAmountAdjustment(error);
      if (adjustment && (!adjustment.currency || adjustment.currency === purchase.fiatCurrency)) {
        onMinimumLearned(adjustment.minimumAmount);
      }
      const errorMessage =
        messageOf(error) ?? t('ramp.review.failed', 'We couldn’t load a quote. Please try again.');
      setState(({ review }) => ({ isLoading: false, review, errorMessage }));
      showErrorToast(errorMessage);
      track('failed', 'quote_review', { reason: errorMessage });
    }
  }

  return {
    ...state,
    request,
    drop,
    fail: (errorMessage: string | undefined) => setState((now) => ({ ...now, errorMessage })),
  };
}
