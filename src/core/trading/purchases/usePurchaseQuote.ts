import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { PredictionPurchasePreparation } from '@/core/predictions/purchases/purchaseRecords';
import type { OrderbookLevel } from '@/core/realtime/orderBook/usePolymarketOrderBook';
import { getPredictionExecutionErrorCode } from '../notices/executionErrors';
import { hasLeftQuote, isOutOfReach } from './liveOffers';
import {
  LEAST_TIME_TO_SIGN_MS,
  type PurchaseQuote,
  type PurchaseWish,
  preparePurchase,
} from './preparePurchase';
import { timeLeftOf } from './purchaseChecks';

/** An amount that is still being typed is not worth a quote. */
const TYPING_PAUSE_MS = 250;
/** The next quote is asked for this long before the last one expires, so that there is always one to buy. */
const RENEWAL_LEAD_MS = 6000;
/** What a signature of the wallet takes on a slow network. A first purchase on Hyperliquid needs up to four. */
const SIGNATURE_MS = 2500;
const SHORTEST_RENEWAL_MS = 2000;
/** A renewal that fails is tried once more, while the last quote can still be bought. */
const RETRY_PAUSE_MS = 1500;
/** Between two quotes of a market that moves: a little, and so far that the last one can't be bought any more. */
const DRIFT_PAUSE_MS = 4000;
const LEAP_PAUSE_MS = 1000;
/** Book and backend hear of a goal within seconds. If they go on to disagree, the person decides what to do. */
const MOST_MISFITS = 10;

class QuoteMisfitError extends Error {
  readonly code = 'PREDICTION_PRICE_BOUND_INVALID';
}

/** Nobody sells within the price limit, which follows the book: with other offers there may be a quote. */
const isAboutPrice = (error: unknown): boolean =>
  ['PREDICTION_LIQUIDITY_UNAVAILABLE', 'PREDICTION_PRICE_BOUND_INVALID'].includes(
    getPredictionExecutionErrorCode(error) ?? '',
  );

/** Whoever slides just before the next quote comes has the time to sign this one. The order on Hyperliquid takes none. */
function renewalLeadOf({ authorizations }: PurchaseQuote): number {
  const signatures = authorizations.filter(({ kind }) => kind !== 'hip4_target_order').length;
  return Math.max(RENEWAL_LEAD_MS, signatures * SIGNATURE_MS + LEAST_TIME_TO_SIGN_MS);
}

interface Answer {
  key: string;
  quote?: PurchaseQuote;
  error?: unknown;
  /** The best offer when it was asked for. */
  bestPrice?: number;
  /** The best offer of a market that the quotes still fitted. */
  priceBefore?: number;
}

/**
 * Keeps a quote ready for the wish. `key` names the wish: an answer is served only under the key that it was asked
 * with, and without a key nothing is asked. Quotes are not cached, because each can be bought only once.
 *
 * `asks` are the live offers, best first, while they are known. A quote that they have left is not served, whichever
 * came first, and another one is asked for.
 */
export function usePurchaseQuote(
  key: string | undefined,
  wish: PurchaseWish,
  owner: string,
  asks: readonly OrderbookLevel[] = [],
) {
  const [answer, setAnswer] = useState<Answer>();
  const bestPrice = asks[0]?.price;
  const prepare = useEffectEvent((signal: AbortSignal) => preparePurchase(wish, owner, signal));
  const readBestPrice = useEffectEvent(() => bestPrice);
  const hasLeft = useEffectEvent(({ terms }: PredictionPurchasePreparation, priceBefore?: number) =>
    hasLeftQuote(terms, asks, priceBefore),
  );
  const isBeyondReach = useEffectEvent(({ terms }: PredictionPurchasePreparation) =>
    isOutOfReach(terms, asks),
  );
  /** Asks for another quote, this long after the last one was asked for. */
  const renew = useRef<(pause: number) => void>(undefined);

  useEffect(() => {
    if (key === undefined) return;
    const request = new AbortController();
    let next: ReturnType<typeof setTimeout>;
    let lapse: ReturnType<typeof setTimeout> | undefined;
    let last: PurchaseQuote | undefined;
    let isAsking = false;
    let askedAt = 0;
    let canRetry = false;
    let misfits = 0;
    let priceBefore: number | undefined;
    /** Why there will be no further quote. It is told once the last one has lapsed. */
    let failure: Answer | undefined;
    const renewInTime = (quote: PurchaseQuote) => {
      next = setTimeout(ask, Math.max(timeLeftOf(quote) - renewalLeadOf(quote), SHORTEST_RENEWAL_MS));
    };
    const keep = (quote: PurchaseQuote, bestPrice: number | undefined) => {
      if (priceBefore === undefined) priceBefore = bestPrice;
      misfits = hasLeft(quote, priceBefore) ? misfits + 1 : 0;
      if (misfits > MOST_MISFITS && isBeyondReach(quote)) {
        canRetry = false;
        fail(new QuoteMisfitError('The live price does not fit the quote.'), bestPrice);
        return;
      }
      if (misfits === 0 || misfits > MOST_MISFITS) priceBefore = bestPrice;
      clearTimeout(lapse);
      last = quote;
      canRetry = true;
      failure = undefined;
      setAnswer({ key, quote, bestPrice, priceBefore });
      renewInTime(quote);
      lapse = setTimeout(() => {
        last = undefined;
        setAnswer(failure);
      }, timeLeftOf(quote) - LEAST_TIME_TO_SIGN_MS);
    };
    const fail = (error: unknown, bestPrice: number | undefined) => {
      const isLeft = last !== undefined && hasLeft(last, priceBefore);
      // The first time, the book may only have been a moment behind.
      if (isAboutPrice(error) && misfits < (isLeft ? MOST_MISFITS : 1)) {
        misfits += 1;
        next = setTimeout(ask, LEAP_PAUSE_MS);
        return;
      }
      if (canRetry) {
        canRetry = false;
        next = setTimeout(ask, RETRY_PAUSE_MS);
        return;
      }
      failure = { key, error, bestPrice };
      if (last && !isLeft) {
        // Most likely the network was away for a moment.
        if (timeLeftOf(last) > renewalLeadOf(last)) renewInTime(last);
        return;
      }
      clearTimeout(lapse);
      last = undefined;
      setAnswer(failure);
    };
    async function ask(): Promise<void> {
      isAsking = true;
      askedAt = Date.now();
      const bestPrice = readBestPrice();
      try {
        const quote = await prepare(request.signal);
        if (!request.signal.aborted) keep(quote, bestPrice);
      } catch (error) {
        if (!request.signal.aborted) fail(error, bestPrice);
      }
      isAsking = false;
    }
    next = setTimeout(ask, TYPING_PAUSE_MS);
    renew.current = (pause) => {
      if (isAsking) return;
      clearTimeout(next);
      next = setTimeout(ask, Math.min(pause, Math.max(0, askedAt + pause - Date.now())));
    };
    return () => {
      request.abort();
      renew.current = undefined;
      clearTimeout(next);
      clearTimeout(lapse);
      setAnswer(undefined);
    };
  }, [key]);

  const current = answer?.key === key ? answer : undefined;
  const isLeft = current?.quote !== undefined && hasLeftQuote(current.quote.terms, asks, current.priceBefore);
  const followsBook = current?.quote !== undefined || isAboutPrice(current?.error);
  const hasMoved = followsBook && bestPrice !== undefined && bestPrice !== current?.bestPrice;
  const pause = isLeft ? LEAP_PAUSE_MS : hasMoved ? DRIFT_PAUSE_MS : undefined;
  useEffect(() => {
    if (answer && pause !== undefined) renew.current?.(pause);
  }, [answer, pause]);

  const isServed = current !== undefined && !isLeft;
  return {
    quote: isServed ? current.quote : undefined,
    error: current?.error,
    isQuoting: key !== undefined && !isServed,
  };
}
