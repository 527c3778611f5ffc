import {
  filterRampPaymentMethodsForFundingIntent,
  formatRampPaymentMethodName,
  getRampBuyCheckoutKind,
  mergeRampFiatCurrencies,
} from './rampMethods';
import type { RampPaymentMethod } from './rampTypes';

const moonPay: RampPaymentMethod = { provider: 'moonpay', id: 'google_pay', supportsHeadless: true };

test.each<[string, RampPaymentMethod | undefined, string]>([
  ['MoonPay inside the app', moonPay, 'moonpay-headless'],
  ['by its type', { ...moonPay, id: 'x', type: 'Credit_Debit_Card' }, 'moonpay-headless'],
  ['MoonPay, not said to work inside', { ...moonPay, supportsHeadless: undefined }, 'widget'],
  ['MoonPay, better on its page', { ...moonPay, recommendedCheckoutKind: 'Widget' }, 'widget'],
  [
    'MoonPay, whose own record says so',
    { ...moonPay, raw: { capabilities: { requiresWidget: true } } },
    'widget',
  ],
  ['a bank transfer of MoonPay', { ...moonPay, id: 'sepa_bank_transfer' }, 'widget'],
  ["Coinbase's guests", { provider: 'coinbase', id: 'GUEST_CHECKOUT_GOOGLE_PAY' }, 'direct'],
  ['Coinbase otherwise', { provider: 'coinbase', id: 'card' }, 'widget'],
  ['Transak without a wish', { provider: 'transak', id: 'credit_debit_card' }, 'direct'],
  ['Transak with one', { provider: 'transak', id: 'card', requiresWidget: true }, 'widget'],
  ['a bank without a provider', { id: 'pix' }, 'widget'],
  ['Mercuryo', { provider: 'mercuryo', id: 'card' }, 'widget'],
  ['none', undefined, 'direct'],
])('the checkout of %s', (_, method, kind) => {
  expect(getRampBuyCheckoutKind(method)).toBe(kind);
  expect(getRampBuyCheckoutKind(method, { requireWidget: true })).toBe('widget');
});

test("elsewhere than in the sandbox, MoonPay's own page comes at once until a build names the kit's hosts", () => {
  const { env } = process;
  const kindWith = (settings: object) => {
    jest.resetModules();
    process.env = { ...env, ...settings };
    const { getRampBuyCheckoutKind: getKind }: typeof import('./rampMethods') = require('./rampMethods');
    process.env = env;
    return getKind(moonPay);
  };
  const real = { EXPO_PUBLIC_API_URL: 'https://api.nuvra.example/api' };
  expect(kindWith({})).toBe('moonpay-headless');
  expect(kindWith(real)).toBe('widget');
  expect(kindWith({ ...real, EXPO_PUBLIC_MOONPAY_KIT_HOSTS: 'kit.example' })).toBe('moonpay-headless');
});

test("Coinbase's hosted button goes only when its form inside the app is there", () => {
  const ids = (names: string[], hasIntent = true) =>
    filterRampPaymentMethodsForFundingIntent(
      [...names.map((id) => ({ id, provider: 'coinbase' }) as const), moonPay],
      hasIntent,
    ).map(({ id }) => id);
  const both = ['apple_pay', 'GUEST_CHECKOUT_APPLE_PAY', 'google_pay'];
  expect(ids(both)).toEqual(['GUEST_CHECKOUT_APPLE_PAY', 'google_pay', 'google_pay']);
  expect(ids(['apple_pay'])).toEqual(['apple_pay', 'google_pay']);
  expect(ids(both, false)).toHaveLength(4);
});

test.each([
  [{ id: 'x', name: 'card' }, 'Debit or credit card'],
  [{ id: 'guest_checkout_apple_pay', presentationKind: 'apple_pay' }, 'Apple Pay'],
  [{ id: 'google-pay', name: ' ' }, 'Google Pay'],
  [{ id: 'instant_bank_transfer' }, 'Instant Bank Transfer'],
  [{ id: 'uk_BANK--transfer' }, 'UK Bank Transfer'],
  [{ id: 'gcash' }, 'GCash'],
])('%p is called %p', (method, name) => {
  expect(formatRampPaymentMethodName(method)).toBe(name);
});

test('a currency that several providers take is one, with all its countries', () => {
  expect(
    mergeRampFiatCurrencies([
      [{ symbol: 'usd', name: 'Dollar', supportedCountries: ['US', 'EC'] }, { symbol: ' ' }],
      [{ symbol: 'EUR' }, { symbol: 'USD ', supportedCountries: ['US', 'PR'] }],
    ]),
  ).toEqual([{ symbol: 'EUR' }, { symbol: 'USD', name: 'Dollar', supportedCountries: ['EC', 'PR', 'US'] }]);
});
