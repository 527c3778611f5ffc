import { leaveBreadcrumb } from '@/core/analytics/errors/crashReporter';
import type { RampOrder } from '@/core/sdk/funding/rampRecords';
import { resolveMoonPayPaymentDisclosures } from './disclosures/paymentDisclosures';
import { formatFiatAmount, getErrorMessage } from './moonPayTexts';
import { hashBreadcrumbValue, trackMoonPayEvent } from './moonPayTrail';
import { getPaymentKind } from './paymentKind';
import { readPaymentResult } from './paymentResult';

jest.mock('@/core/analytics/errors/crashReporter');

test.each([
  [{ id: 'apple_pay_card' }, 'apple_pay'],
  [{ id: 'other', type: 'GOOGLE_PAY' }, 'google_pay'],
  [{ id: 'credit_debit_card' }, 'card'],
  [{ id: 'sepa_bank_transfer', type: 'bank' }, undefined],
])('the kind of %j is %s', (method, kind) => {
  expect(getPaymentKind(method)?.type).toBe(kind);
});

test.each([
  [new Error('Refused'), 'Refused'],
  [' as it is ', ' as it is '],
  [{ message: ' ', code: 'no_funds' }, 'no_funds'],
  [new Error(''), 'fallback'],
  [{ message: 12 }, 'fallback'],
  [undefined, 'fallback'],
])('%j says "%s"', (error, text) => {
  expect(getErrorMessage(error, 'fallback')).toBe(text);
});

test('amounts have one text', () => {
  expect([50, 25.5, 1_000_000_000_000_000_000_000, 0.1].map(formatFiatAmount)).toEqual([
    '50',
    '25.5',
    '1000000000000000000000',
    '0.1',
  ]);
});

const UNKNOWN = 'We couldn’t confirm your payment';
const FAILED = 'Your payment wasn’t completed';
test.each<[RampOrder | undefined, string, string]>([
  [undefined, 'unknown', UNKNOWN],
  [{}, 'unknown', UNKNOWN],
  [{ id: '1' }, 'pending', 'Your payment is processing'],
  [{ status: 'processing' }, 'unknown', UNKNOWN],
  [{ id: '1', status: 'waitingPayment' }, 'pending', 'Your payment is processing'],
  [{ id: '1', status: 'COMPLETED' }, 'pending', 'Payment confirmed'],
  [{ id: '1', status: 'Expired' }, 'confirmed', FAILED],
  [{ id: '1', status: 'refunded' }, 'confirmed', FAILED],
  [{ status: 'failed', failureReason: 'CARD_DECLINED' }, 'confirmed', 'Your payment was declined'],
])('the order %j is %s', (order, kind, title) => {
  expect(readPaymentResult(order)).toMatchObject({ kind, title });
});

test('a notice is shown once, and one in another version not at all', () => {
  const finality = { id: 'us-transaction-finality', version: '1' };
  const { supported, unsupported } = resolveMoonPayPaymentDisclosures([
    finality,
    { id: 'eea-crypto-asset-risk', version: '1' },
    { ...finality, version: '2' },
    { ...finality },
  ]);
  expect(supported.map(({ title }) => title)).toEqual(['Transaction finality', 'Crypto-asset risk']);
  expect(unsupported).toEqual([{ ...finality, version: '2' }]);
});

test('the trail names purchase and wallet by their hash alone, and only plain values', () => {
  expect(['', 'a', 'foobar'].map(hashBreadcrumbValue)).toEqual(['811c9dc5', 'e40c292c', 'bf9cf968']);
  const payload = {
    paymentMethod: { id: 'card' },
    ...{ fiatCurrency: 'USD', fiatAmount: 50, cryptoCurrency: 'usdc_sol', network: 'solana' },
    walletAddress: 'a',
    partnerOrderId: 'foobar',
  };
  trackMoonPayEvent('moonpay_quote_succeeded', payload, { fiatAmount: 60, reason: null, more: {} });
  expect(leaveBreadcrumb).toHaveBeenCalledWith({
    category: 'moonpay.headless_buy',
    message: 'moonpay_quote_succeeded',
    level: 'info',
    data: {
      provider: 'moonpay',
      checkoutKind: 'headless',
      paymentMethodId: 'card',
      partnerOrderIdHash: 'bf9cf968',
      fiatCurrency: 'USD',
      fiatAmount: 60,
      cryptoCurrency: 'usdc_sol',
      network: 'solana',
      walletAddressHash: 'e40c292c',
    },
  });
});
