import type { RampPaymentMethod } from '../../catalog/rampTypes';
import { getOwnAddress, readFiatAmount } from './buySelection';
import {
  mapFiatCatalogToDisplayCurrencies,
  pickFiatCurrency,
  recommendFiatCurrencies,
} from './fiatCurrencies';
import {
  getPaymentMethodIconKind,
  getPaymentMethodOptionId,
  pickPaymentMethod,
} from './paymentMethodOptions';

test('people pay in their country’s currency where providers take it, else in dollars', () => {
  const supported = mapFiatCatalogToDisplayCurrencies([
    { symbol: 'eur ' },
    { symbol: 'XTS' },
    { symbol: 'GBP' },
  ]);
  expect(supported).toEqual([
    { code: 'EUR', symbol: '€', name: 'Euro', flag: '🇪🇺' },
    { code: 'GBP', symbol: '£', name: 'British pound', flag: '🇬🇧' },
  ]);
  expect(mapFiatCatalogToDisplayCurrencies([]).map(({ code }) => code)).toEqual(['EUR', 'USD']);
  const codeIn = (country?: string) => pickFiatCurrency(supported, country).code;
  expect(['at', 'GB', 'PL', 'ZZ', '', undefined].map(codeIn)).toEqual([
    'EUR',
    'GBP',
    'USD',
    'USD',
    'USD',
    'USD',
  ]);
  expect(['DE', 'PL', 'ZZ'].map(recommendFiatCurrencies)).toEqual([
    ['EUR', 'USD'],
    ['PLN', 'EUR', 'USD'],
    ['EUR', 'USD'],
  ]);
});

test.each<[Partial<RampPaymentMethod>, string | undefined]>([
  [{ id: 'APPLE_PAY' }, 'apple_pay'],
  [{ id: 'x', type: 'guest_checkout_google_pay' }, 'google_pay'],
  [{ id: 'x', name: 'Apple Pay' }, 'apple_pay'],
  [{ id: 'apple_pay', presentationKind: 'card' }, 'card'],
  [{ id: 'card', name: 'Apple Payment Card' }, undefined],
])('%j has the mark of %s', (method, kind) => {
  expect(getPaymentMethodIconKind({ id: '', ...method } as RampPaymentMethod)).toBe(kind);
});

test('a purchase begins with the method that was asked for, then with the last one', () => {
  const methods = [
    { id: 'card', provider: 'moonpay' },
    { id: 'card', provider: 'onramp' },
    { id: 'wire' },
  ] as RampPaymentMethod[];
  const pick = (wanted: { provider?: string; id?: string }, last: string | null) => {
    const method = pickPaymentMethod(methods, wanted, last);
    return method && getPaymentMethodOptionId(method);
  };
  expect(pick({ id: 'card', provider: 'onramp' }, 'transak:wire')).toBe('onramp:card');
  expect(pick({ id: 'paypal' }, 'transak:wire')).toBe('transak:wire');
  expect(pick({}, 'transak:card')).toBe('moonpay:card');
});

test('amounts and addresses that are none count as missing', () => {
  expect(['12.5', '0.', '', '-3', 'x', '1e999'].map(readFiatAmount)).toEqual([12.5, 0, 0, 0, 0, 0]);
  const wallet = { solanaAddress: 'So1', bnbAddress: '' };
  expect(['solana', 'base'].map((chain) => getOwnAddress(wallet, chain))).toEqual(['So1', undefined]);
});
