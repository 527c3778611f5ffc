/*
 * Checks that quote and checkout requests carry the same normalised codes, and that the region
 * falls back to the device's locale when the backend gives no usable answer. A stub SDK with
 * nothing but `getRegion` plays the backend, and the mocked locale reads a variable that each case
 * sets first.
 */
import type { RampSdk } from './providerCatalog';
import { buildRampQuoteRequest, buildRampWidgetParams, resolveRampRegionParams } from './rampRequests';

/**
 * The name has to begin with `mock`: Jest lifts the factory above the imports and rejects ordinary
 * outer variables in it. The value is read at call time, so the loop below can change it.
 */
let mockRegion: string | undefined;
jest.mock('@/platform/locale', () => ({
  getDeviceLocale: () => ({ languageTag: 'en', regionCode: mockRegion }),
}));

const answering = (getRegion: () => Promise<object>) => ({ ramp: { getRegion } }) as unknown as RampSdk;

test('the device says where the person is when the backend cannot', async () => {
  const region = { countryCode: 'us', stateCode: 'ca', source: 'ip', requiresState: false };
  expect(await resolveRampRegionParams(answering(async () => region))).toEqual({
    ...region,
    countryCode: 'US',
    stateCode: 'CA',
  });
  const failing = answering(() => Promise.reject(new Error('offline')));
  for (const [device, requiresState] of [
    ['US', true],
    ['FR', false],
    [undefined, false],
  ] as const) {
    mockRegion = device;
    const expected = { countryCode: device, source: 'device_locale', requiresState };
    // Three ways to have no answer: a rejected call, an answer with neither country nor state, and
    // no SDK at all.
    for (const sdk of [failing, answering(async () => ({ source: 'ip' })), null]) {
      expect(await resolveRampRegionParams(sdk)).toEqual(expected);
    }
  }
});

const purchase = {
  fiatCurrency: 'usd',
  cryptoCurrency: 'usdc_sol',
  network: 'Solana',
  paymentMethod: 'card',
  countryCode: 'us',
};

test('quotes and checkouts speak in the same codes', () => {
  expect(buildRampQuoteRequest({ ...purchase, provider: 'moonpay', fiatAmount: 50 })).toEqual({
    provider: 'moonpay',
    direction: 'buy',
    fiatCurrency: 'USD',
    fiatAmount: 50,
    cryptoCurrency: 'USDC_SOL',
    network: 'solana',
    paymentMethod: 'card',
    countryCode: 'US',
  });
  const checkout = { ...purchase, fiatAmount: 50, walletAddress: 'W', partnerOrderId: 'P', quoteId: 'Q' };
  // The number 50 becomes the text '50', because the hosted page takes amounts as strings.
  const params = { isBuyOrSell: 'BUY', fiatAmount: '50', network: 'solana', walletAddress: 'W' };
  expect(buildRampWidgetParams(checkout)).toMatchObject(params);
  expect(
    buildRampWidgetParams({ ...checkout, direction: 'sell', cryptoAmount: '1.50', redirectUrl: 'R' }),
  ).toMatchObject({
    ...params,
    isBuyOrSell: 'SELL',
    cryptoAmount: '1.50',
    refundWalletAddress: 'W',
    redirectURL: 'R',
  });
});
