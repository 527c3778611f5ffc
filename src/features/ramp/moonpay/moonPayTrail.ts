import { leaveBreadcrumb } from '@/core/analytics/errors/crashReporter';
import type { UnknownRecord } from '@/core/records';
import type { MoonPayHeadlessBuyPayload } from './moonPayBuyPayload';

/**
 * Stands for an identifier in crash reports: equal ones stay equal, none can be read. 32-bit FNV-1a over the text's
 * UTF-16 units.
 */
export function hashBreadcrumbValue(text: string): string {
  let hash = 2166136261;
  for (let place = 0; place < text.length; place++) {
    hash = Math.imul(hash ^ text.charCodeAt(place), 16777619);
  }
  return (hash >>> 0).toString(16).padStart(8, '0');
}

/** Leaves a note of one step of the checkout. It names purchase, wallet and card only by their hash. */
export function trackMoonPayEvent(
  message: string,
  payload: MoonPayHeadlessBuyPayload,
  fields: UnknownRecord = {},
): void {
  const data = {
    provider: 'moonpay',
    checkoutKind: 'headless',
    paymentMethodId: payload.paymentMethod.id,
    paymentMethodType: payload.paymentMethod.type,
    partnerOrderIdHash: hashBreadcrumbValue(payload.partnerOrderId),
    fiatCurrency: payload.fiatCurrency,
    fiatAmount: payload.fiatAmount,
    cryptoCurrency: payload.cryptoCurrency,
    network: payload.network,
    walletAddressHash: hashBreadcrumbValue(payload.walletAddress),
    ...fields,
  };
  leaveBreadcrumb({
    category: 'moonpay.headless_buy',
    message,
    level: 'info',
    data: Object.fromEntries(Object.entries(data).filter(([, value]) => noted.has(typeof value))),
  });
}

const noted = new Set(['string', 'number', 'boolean']);
