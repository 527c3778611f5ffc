import { useEffect, useEffectEvent } from 'react';
import { isRelayQuoteFresh } from './checkRelayQuote';
import type { RelayQuote } from './relayRecords';

/** Asks again when the quote that somebody is looking at gets old. */
export function useQuoteRenewal(quote: RelayQuote | undefined, renew: () => unknown): void {
  const renewOld = useEffectEvent(() => {
    if (quote && !isRelayQuoteFresh(quote)) renew();
  });
  const isShown = quote !== undefined;
  useEffect(() => {
    if (!isShown) return;
    const clock = setInterval(() => renewOld(), 1000);
    return () => clearInterval(clock);
  }, [isShown]);
}
