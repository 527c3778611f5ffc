import { signingNow } from '@/core/serverClock';

let lastNonce = 0;

/** For every action that the app signs: the exchange refuses a nonce that was used before, or is days away from its time. */
export function nextNonce(): number {
  lastNonce = Math.max(signingNow(), lastNonce + 1);
  return lastNonce;
}

const HOUR_MS = 3_600_000;

/**
 * Of what somebody else has prepared. The exchange takes an action within days of its nonce, which is a time: one with a
 * later nonce could still be sent when its signer has long tried again.
 */
export const compareNonce = (nonce: unknown): string | false =>
  !(Number(nonce) <= signingNow() + HOUR_MS) && `nonce ${nonce}`;
