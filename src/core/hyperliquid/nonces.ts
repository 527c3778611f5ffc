import { serverNow, signingNow } from '@/core/serverClock';

const HOUR_MS = 3_600_000;

let lastNonce = 0;

/** For every action that the app signs: the exchange refuses a nonce that was used before, or is days away from its time. */
export function nextNonce(): number {
  const now = serverNow();
  // A false time that was told once is over by now.
  lastNonce = lastNonce > now + HOUR_MS ? now : Math.max(now, lastNonce + 1);
  return lastNonce;
}

/**
 * Of what somebody else has prepared. The exchange takes an action within days of its nonce, which is a time: one with a
 * later nonce could still be sent when its signer has long tried again.
 */
export const compareNonce = (nonce: unknown): string | false =>
  !(Number(nonce) <= signingNow() + HOUR_MS) && `nonce ${nonce}`;
