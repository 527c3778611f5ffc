/*
 * Runs the ramp store against the app's sandbox backend and checks what its loads leave behind.
 * Most cases are about overlap: an answer is held back while a state is chosen, a newer load
 * begins or another person signs in, and then let go to show that it no longer writes. Others make
 * requests fail, to see which lists survive. The last case covers the plain helpers for
 * configurations and context keys.
 */
import { renderAppHook } from '@test/renderAppHook';
import { waitFor } from '@testing-library/react';
import type { ListedToken } from '@/core/sdk/listedTokens';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { getEnabledRampProviders, getProviderCatalogChains } from './providerCatalog';
import { getRampPaymentMethodsContextKey, useRampStore } from './rampStore';

/**
 * Reads the state afresh at every call, since an object kept from before a load would not show its
 * changes.
 */
const ramp = () => useRampStore.getState();

async function openCatalog() {
  const app = await renderAppHook(() => useNuvraSDK().sdk);
  const sdk = app.result.current;
  if (!sdk) throw new Error('No SDK');
  const listedTokens = (await sdk.tokens.getListedTokens()) as ListedToken[];
  /** Holds the next answer back, and returns how to let it go. */
  const hold = (call: 'getCryptoCurrencies' | 'getPaymentMethods' | 'getConfig') => {
    const { promise, resolve } = Promise.withResolvers<void>();
    // Bound before the spy takes its place; otherwise the mock would call itself.
    const ask = sdk.ramp[call].bind(sdk.ramp) as (...args: unknown[]) => Promise<never>;
    // The real question is asked at once and only its answer waits, so the answer belongs to the
    // moment of the call.
    const spy = jest.spyOn(sdk.ramp, call).mockImplementation(async (...args: unknown[]) => {
      const answer = await ask(...args);
      await promise;
      return answer;
    });
    // The spy goes first, so later calls reach the real method, while those already waiting get
    // their own answers.
    return () => {
      spy.mockRestore();
      resolve();
    };
  };
  return { ...app, sdk, hold, load: { sdk, listedTokens } };
}

test('the first load brings everything that the region offers', async () => {
  const { load } = await openCatalog();
  const loading = ramp().initialize(load);
  // The flags are set before the load first waits, so they can be checked without awaiting it.
  expect(ramp()).toMatchObject({
    isInitializing: true,
    isLoadingTokens: true,
    isLoadingPaymentMethods: true,
  });
  await loading;
  const { tokens, paymentMethods, fiatCurrencies, coinbaseAvailability } = ramp();
  expect(ramp()).toMatchObject({
    isInitializing: false,
    isLoadingTokens: false,
    isLoadingPaymentMethods: false,
    initError: null,
    region: { countryCode: 'US', requiresState: true },
    allRampCurrenciesRegionKey: 'US:all',
    paymentMethodsContextKey: 'buy:USD:US::android::',
  });
  expect(tokens.some(({ chainID, symbol }) => chainID === 'solana' && symbol === 'USDC')).toBe(true);
  expect(paymentMethods.map(({ id }) => id)).toContain('guest_checkout_google_pay');
  // Its provider lists it, but offers it for euros only.
  expect(paymentMethods.map(({ id }) => id)).not.toContain('sepa_bank_transfer');
  expect(fiatCurrencies.map(({ symbol }) => symbol)).toEqual(['EUR', 'GBP', 'USD']);
  expect(coinbaseAvailability?.currencies.length).toBeGreaterThan(0);
});

test('the state is asked for until one is chosen', async () => {
  const { sdk, load } = await openCatalog();
  await ramp().initialize(load);
  // A country without a state doesn't settle the question, so `requiresState` stays true. The key
  // shows the asset in upper case and the network in lower case.
  await ramp().loadPaymentMethods({ sdk, countryCode: 'US', asset: 'usdc_sol', network: 'Solana' });
  expect(ramp()).toMatchObject({
    region: { countryCode: 'US', requiresState: true },
    paymentMethodsContextKey: 'buy:USD:US::android:USDC_SOL:solana',
  });
  // The space is trimmed and the state stored as 'CA'. The lists go at once, because they were
  // loaded for 'US:all'.
  ramp().setRegionStateCode('ca ');
  expect(ramp()).toMatchObject({
    region: { countryCode: 'US', stateCode: 'CA', requiresState: false },
    tokens: [],
    paymentMethods: [],
    paymentMethodsContextKey: null,
    coinbaseAvailability: { regionKey: 'US:CA', currencies: [] },
  });
  await Promise.all([
    ramp().loadTokens(load),
    ramp().loadPaymentMethods({ sdk, countryCode: 'US', stateCode: 'CA' }),
  ]);
  expect(ramp()).toMatchObject({
    region: { stateCode: 'CA', requiresState: false },
    allRampCurrenciesRegionKey: 'US:CA',
    paymentMethodsRegionKey: 'US:CA',
  });
  // Whichever list came last, Coinbase's offer is made of both.
  const { currencies, paymentMethods } = ramp().coinbaseAvailability ?? {};
  expect([currencies?.length, paymentMethods?.length].every(Boolean)).toBe(true);
});

test('a slow load does not bring back what was chosen before', async () => {
  const { sdk, load, hold } = await openCatalog();
  const releaseAll = hold('getCryptoCurrencies');
  const first = ramp().initialize(load);
  // The currencies are asked for only after the region is known, so by now the first load has
  // settled on a region without a state.
  await waitFor(() => expect(sdk.ramp.getCryptoCurrencies).toHaveBeenCalled());
  // This outdates the first load's two lists but not the load itself, which still has to end and
  // clear `isInitializing`.
  ramp().setRegionStateCode('NY');
  const release = hold('getPaymentMethods');
  const methods = ramp().loadPaymentMethods({ sdk, stateCode: 'NY', countryCode: 'US', fiatCurrency: 'EUR' });
  releaseAll();
  await first;
  // The first load has ended without its tokens or region being written. `isLoadingPaymentMethods`
  // stays true because it now belongs to the load for euros.
  expect(ramp()).toMatchObject({
    region: { stateCode: 'NY' },
    tokens: [],
    isInitializing: false,
    isLoadingPaymentMethods: true,
    paymentMethodsContextKey: 'buy:EUR:US:NY:android::',
  });
  // Two loads of methods now overlap. Whichever answer arrives last, only the one for pounds may
  // write, as it began later.
  const newest = ramp().loadPaymentMethods({ sdk, stateCode: 'NY', countryCode: 'US', fiatCurrency: 'GBP' });
  release();
  await Promise.all([methods, newest, ramp().loadTokens(load)]);
  expect(ramp()).toMatchObject({
    region: { stateCode: 'NY' },
    isLoadingPaymentMethods: false,
    paymentMethodsContextKey: 'buy:GBP:US:NY:android::',
    allRampCurrenciesRegionKey: 'US:NY',
  });
});

test('what was loading for one person is nothing to the next', async () => {
  const { load, hold, signOut, signIn } = await openCatalog();
  const release = hold('getConfig');
  // The three overlap on purpose: the later two take over the lists from `initialize`, and all of
  // them wait for the configuration.
  const loads = [ramp().initialize(load), ramp().loadTokens(load), ramp().loadPaymentMethods(load)];
  ramp().setUserAccessToken('hers');
  await signOut();
  await signIn('grace@example.com');
  expect(ramp()).toMatchObject({ userAccessToken: null, isInitializing: false, isLoadingTokens: false });
  // Asks for euros, so that the key tells the two people apart: a late write by one of the earlier
  // loads would leave USD in it.
  const own = ramp().initialize({ ...load, fiatCurrency: 'EUR' });
  release();
  await Promise.all([...loads, own]);
  expect(ramp().paymentMethodsContextKey).toBe('buy:EUR:US::android::');
});

test('one provider that fails costs its own offers; when all fail, the load has failed', async () => {
  const { sandbox, sdk, load } = await openCatalog();
  const failure = { kind: 'error', path: '/api/ramp/payment-methods', status: 500 } as const;
  // Counts the distinct providers among the methods, which shows whether one of them is missing.
  const providers = () => new Set(ramp().paymentMethods.map(({ provider }) => provider)).size;
  // A refusal stays the same however often one asks.
  sandbox.faults.add({ ...failure, status: 403 });
  await ramp().initialize(load);
  expect(ramp()).toMatchObject({ initError: null, gaps: { paymentMethods: true, currencies: false } });
  expect(providers()).toBe(4);
  // With status 500 the load comes out complete, with five providers and no gap, where the refusal
  // above left four.
  sandbox.faults.add(failure);
  await ramp().initialize(load);
  expect(ramp().gaps.paymentMethods).toBe(false);
  expect(providers()).toBe(5);

  // Now every request for methods fails, also when asked again, so no provider is left to make a
  // list from.
  sandbox.faults.add({ ...failure, times: Number.POSITIVE_INFINITY });
  await ramp().loadPaymentMethods({ sdk, countryCode: 'US' });
  expect(ramp()).toMatchObject({
    initError: 'Failed to load ramp payment methods',
    paymentMethods: [],
    paymentMethodsRegionKey: null,
    isLoadingPaymentMethods: false,
  });
  // The tokens come from a load of their own and outlast the failure of the methods.
  expect(ramp().tokens.length).toBeGreaterThan(0);
  sandbox.faults.clear();
  await ramp().loadPaymentMethods({ sdk, countryCode: 'US' });
  const loaded = { initError: null, paymentMethodsRegionKey: 'US:all' };
  expect(ramp()).toMatchObject(loaded);

  // What was loaded still holds when it can't be loaded again.
  sandbox.faults.add({ kind: 'unreachable', path: '/api/ramp', times: Number.POSITIVE_INFINITY });
  // `initialize` fails here, but currencies from an earlier load are there, so it clears its flags
  // and reports no error.
  await ramp().initialize(load);
  expect(ramp()).toMatchObject({ ...loaded, isInitializing: false, region: { countryCode: 'US' } });
  expect(ramp().tokens.length).toBeGreaterThan(0);
});

test('a configuration without a list is that of its one provider', () => {
  const config = { provider: 'moonpay', supportedChains: ['base', 'arbitrum'] } as const;
  // An empty list of chains has no bearing on which providers are enabled.
  expect(getEnabledRampProviders({ ...config, supportedChains: [] })).toEqual(['moonpay']);
  // The only entry in the list is disabled, so the answer falls back to the single `provider`.
  expect(
    getEnabledRampProviders({ provider: 'moonpay', providers: [{ provider: 'coinbase', enabled: false }] }),
  ).toEqual(['moonpay']);
  expect(getEnabledRampProviders(null)).toEqual(['transak']);
  // 'arbitrum' is dropped, as it is not among the chains of the catalog.
  expect(getProviderCatalogChains({ provider: 'moonpay', supportedChains: ['base', 'arbitrum'] })).toEqual([
    'base',
  ]);
  expect(getProviderCatalogChains(undefined)).toEqual(['solana', 'bsc', 'base', 'polygon']);
  // Missing parts keep their place as empty text, hence the two colons at the end for asset and
  // network.
  expect(getRampPaymentMethodsContextKey({ countryCode: 'us', stateCode: ' ca' })).toBe(
    'buy:USD:US:CA:android::',
  );
});
