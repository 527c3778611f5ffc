import { useEffect } from 'react';
import { serverNow } from '@/core/serverClock';
import type { CheckoutState } from './checkoutRun';
import type { MoonPayCheckout } from './moonPayCheckout';

/** How long before its end an offer is replaced. */
const AHEAD_MS = 15_000;
const SHORTEST_WAIT_MS = 5_000;

/**
 * Keeps the offer on screen fresh. Once the payment button has been pressed, the provider asks for a new one itself when
 * it needs it: amounts must not change under an open payment.
 */
export function useOfferUpdates(
  { updateOffer }: MoonPayCheckout,
  { step, quote, end, isExecuting, failedUpdates }: CheckoutState,
): void {
  const expiresAt = step === 'quote' && !end ? quote?.expiresAt : undefined;
  useEffect(() => {
    const hasFailed = failedUpdates > 0;
    if (expiresAt === undefined || (isExecuting && !hasFailed)) return;
    const left = Date.parse(expiresAt) - serverNow() - AHEAD_MS;
    const wait = hasFailed ? SHORTEST_WAIT_MS : Math.max(left || 0, SHORTEST_WAIT_MS);
    const timer = setTimeout(updateOffer, wait);
    return () => clearTimeout(timer);
  }, [updateOffer, expiresAt, isExecuting, failedUpdates]);
}
