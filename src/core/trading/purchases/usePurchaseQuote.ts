import { useEffect, useEffectEvent, useState } from 'react';
import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import { LEAST_TIME_TO_SIGN_MS, type PurchaseWish, preparePurchase } from './preparePurchase';
import { timeLeftOf } from './purchaseChecks';

/** An amount that is still being typed is not worth a quote. */
const TYPING_PAUSE_MS = 250;
/** The next quote is asked for this long before the last one expires, so that there is always one to buy. */
const RENEWAL_LEAD_MS = 6000;
const SHORTEST_RENEWAL_MS = 2000;
/** A renewal that fails is tried once more, while the last quote can still be bought. */
const RETRY_PAUSE_MS = 1500;

interface Answer {
  key: string;
  quote?: PredictionPurchasePreparation;
  error?: unknown;
}

/**
 * Keeps a quote ready for the wish. `key` names the wish: an answer is served only under the key that it was asked
 * with, and without a key nothing is asked. Quotes are not cached, because each can be bought only once.
 */
export function usePurchaseQuote(key: string | undefined, wish: PurchaseWish, owner: string) {
  const [answer, setAnswer] = useState<Answer>();
  const prepare = useEffectEvent((signal: AbortSignal) => preparePurchase(wish, owner, signal));

  useEffect(() => {
    if (key === undefined) return;
    const request = new AbortController();
    let next: ReturnType<typeof setTimeout>;
    let lapse: ReturnType<typeof setTimeout> | undefined;
    let hasQuote = false;
    let canRetry = false;
    /** Why there will be no further quote. It is told once the last one has lapsed. */
    let failure: Answer | undefined;
    const keep = (quote: PredictionPurchasePreparation) => {
      if (request.signal.aborted) return;
      clearTimeout(lapse);
      hasQuote = true;
      canRetry = true;
      setAnswer({ key, quote });
      const timeLeft = timeLeftOf(quote);
      next = setTimeout(ask, Math.max(timeLeft - RENEWAL_LEAD_MS, SHORTEST_RENEWAL_MS));
      lapse = setTimeout(() => {
        hasQuote = false;
        setAnswer(failure);
      }, timeLeft - LEAST_TIME_TO_SIGN_MS);
    };
    const fail = (error: unknown) => {
      if (request.signal.aborted) return;
      if (canRetry) {
        canRetry = false;
        next = setTimeout(ask, RETRY_PAUSE_MS);
        return;
      }
      failure = { key, error };
      if (!hasQuote) setAnswer(failure);
    };
    const ask = () => prepare(request.signal).then(keep, fail);
    next = setTimeout(ask, TYPING_PAUSE_MS);
    return () => {
      request.abort();
      clearTimeout(next);
      clearTimeout(lapse);
      setAnswer(undefined);
    };
  }, [key]);

  const current = answer?.key === key ? answer : undefined;
  return { quote: current?.quote, error: current?.error, isQuoting: key !== undefined && !current };
}
