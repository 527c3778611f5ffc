import type { RampProviderId, RampWidgetSession } from '@/core/sdk/funding/rampRecords';
import {
  isTrustedRampMessageSource,
  parseRampNavigationEvent,
  resolveRampTrustedRedirectUrl,
  resolveRampTrustedWidgetOrigin,
} from './rampNavigation';

const BACK = 'https://nuvra.example/ramp/return';
const session = (fields: Partial<RampWidgetSession>) => ({ widgetUrl: 'https://page.example/', ...fields });

test.each([
  [`${BACK}?status=COMPLETED&orderId=%20&id=7#end`, { orderId: '7', status: 'completed' }],
  [`${BACK}?orderStatus=paid&orderId=1&id=2`, { orderId: '1', status: 'paid' }],
  [BACK, {}],
  [`${BACK}/`, null],
  ['https://nuvra.example/ramp/other?id=7', null],
  ['https://evil.example/ramp/return?id=7', null],
  ['http://nuvra.example/ramp/return', null],
  ['not an address', null],
])('%s means %j', (url, event) => {
  expect(parseRampNavigationEvent(url, BACK)).toEqual(event);
});

test.each<[RampProviderId, string | undefined, string | undefined]>([
  ['onramp', ' HTTPS://nuvra.example/back?x=1 ', 'https://nuvra.example/back?x=1'],
  ['onramp', 'http://localhost:8787/ramp/onramp/return', 'http://localhost:8787/ramp/onramp/return'],
  [
    'mercuryo',
    'https://nuvra.example/app/ramp/mercuryo/return',
    'https://nuvra.example/app/ramp/mercuryo/return',
  ],
  ['transak', 'nonsense', undefined],
  ['moonpay', undefined, undefined],
])('the checkout of %s may end at %p', (provider, redirectUrl, trusted) => {
  expect(resolveRampTrustedRedirectUrl(provider, session({ redirectUrl }))).toBe(trusted);
});

test.each<[RampProviderId, string | undefined]>([
  ['onramp', undefined],
  ['onramp', ' '],
  ['onramp', 'nonsense'],
  ['onramp', 'http://nuvra.example/back'],
  ['onramp', 'https://ada:secret@nuvra.example/back'],
  ['mercuryo', 'https://nuvra.example/back'],
  ['mercuryo', 'https://nuvra.example/ramp/mercuryo/return?x=1'],
  ['mercuryo', 'https://nuvra.example/ramp/mercuryo/return#x'],
])('the checkout of %s never ends at %p', (provider, redirectUrl) => {
  expect(() => resolveRampTrustedRedirectUrl(provider, session({ redirectUrl }))).toThrow(
    'Onramp checkout is temporarily unavailable',
  );
});

test('a payment inside the app is held to the origin of Coinbase’s own page', () => {
  const paid = session({
    checkoutKind: 'coinbase_headless',
    paymentMethod: 'guest_checkout_google_pay',
    widgetUrl: 'http://coinbase.localhost:8787/checkout/1',
  });
  expect(resolveRampTrustedWidgetOrigin('coinbase', paid)).toBe('http://coinbase.localhost:8787');
  expect(resolveRampTrustedWidgetOrigin('coinbase', { ...paid, checkoutKind: 'hosted' })).toBeUndefined();

  const refused: [RampProviderId, Partial<RampWidgetSession>][] = [
    ['transak', {}],
    ['coinbase', { paymentMethod: 'APPLE_PAY' }],
    ['coinbase', { paymentMethod: undefined }],
    ['coinbase', { widgetUrl: 'https://coinbase.example/checkout/1' }],
    ['coinbase', { widgetUrl: 'http://ada@coinbase.localhost:8787/checkout/1' }],
  ];
  for (const [provider, fields] of refused) {
    expect(() => resolveRampTrustedWidgetOrigin(provider, { ...paid, ...fields })).toThrow(
      'Coinbase checkout is temporarily unavailable',
    );
  }
});

test.each([
  ['https://pay.example/a', 'https://pay.example/b', true],
  ['https://pay.example', 'https://pay.example/b', true],
  ['https://pay.example:444/', 'https://pay.example/', false],
  [undefined, 'https://pay.example/', false],
  ['null', 'https://pay.example/', false],
  ['about:blank', 'about:srcdoc', false],
])('a message from %p is believed where %s is expected: %p', (source, expected, isTrusted) => {
  expect(isTrustedRampMessageSource(source, expected)).toBe(isTrusted);
});
