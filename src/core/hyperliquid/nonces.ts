import { serverNow } from '@/core/serverClock';

let lastNonce = 0;

/** For every action that the app signs: the exchange refuses a nonce that was used before, or is days away from its time. */
export function nextNonce(): number {
  lastNonce = Math.max(serverNow(), lastNonce + 1);
  return lastNonce;
}
