import { parseJson, type UnknownRecord } from '@/core/records';
import { RAMP_HOSTS } from '@/core/sdk/environment';
import { isOnTrustedHost } from '@/core/sdk/trustedHosts';
import { firstGiven } from '../web/rampMessages';

/** Whether an address is a page of Coinbase's payment buttons. */
export const isTrustedCoinbaseGuestCheckoutUrl = (url: string): boolean =>
  isOnTrustedHost(url, RAMP_HOSTS.coinbasePay);

interface CoinbaseMessage {
  eventName?: string;
  orderId?: string;
  errorMessage?: string;
}

/** A record, also when it comes as JSON, once or several times over. */
export function normalizeCoinbasePayload(value: unknown): UnknownRecord | null {
  if (typeof value === 'string') return value === '' ? null : normalizeCoinbasePayload(parseJson(value));
  return typeof value === 'object' ? (value as UnknownRecord | null) : null;
}

export function parseCoinbaseMessage(data: string): CoinbaseMessage | null {
  const outer = normalizeCoinbasePayload(data);
  if (!outer) return null;
  const inner = normalizeCoinbasePayload(outer.data) ?? outer;
  const names = ['eventName', 'event', 'type'];
  return {
    eventName: firstGiven(outer, names) ?? firstGiven(inner, names),
    orderId:
      firstGiven(inner, ['orderId', 'id', 'transactionId', 'partnerOrderId']) ??
      firstGiven(outer, ['orderId', 'id']),
    errorMessage:
      firstGiven(inner, ['errorMessage', 'error', 'message', 'errorCode']) ??
      firstGiven(outer, ['errorMessage', 'message']),
  };
}

/** Coinbase posts to its own window. This hands it on to the app; it may run several times in a page. */
export const coinbaseBridgeScript = (origin: string): string => `(function () {
  if (window.__nuvraCoinbaseGuestCheckoutBridgeInstalled) return;
  window.__nuvraCoinbaseGuestCheckoutBridgeInstalled = true;
  function forward(event) {
    try {
      if (event.origin && event.origin !== ${JSON.stringify(origin)}) return;
      var data = event.data || event;
      window.ReactNativeWebView.postMessage(typeof data === 'string' ? data : JSON.stringify(data));
    } catch (error) {}
  }
  window.addEventListener('message', forward);
  document.addEventListener('message', forward);
})(); true;`;
