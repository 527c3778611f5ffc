/*
 * Exercises live prices from the sandbox's socket through the store to the hooks that rows use.
 * `showRows` mounts the subscription and two rows, and returns a clock that sets what the sandbox
 * charges. The first test follows ticks, a stale tick and a reconnect; the second follows a change
 * of the chain manifest.
 */
import { tokenPrice } from '@sandbox/world/tokens/catalogue.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, renderHook, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { nuvraTransport } from '@/core/realtime/NuvraTransport';
import { chainManifestKeys } from '../manifest/useChainManifest';
import { useChainPortfolioV2 } from '../sources/useChainPortfolioV2';
import { priceStoreApi } from './priceStore';
import { useTokenItemPrice } from './tokenItemPrice';
import { useTokenPriceSubscription } from './usePriceSubscription';

/**
 * BONK's price follows the clock while USDC is expected to stay at 1, so the USDC row shows
 * whether ticks redraw rows that did not change.
 */
const BONK = { chainID: 'solana', address: 'DezXAZ8z7PnrnRJjz3wXBoRgixCa6xjnB7YaB1pPB263', symbol: 'BONK' };
const USDC = { chainID: 'base', address: '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913', symbol: 'USDC' };
const PATIENT = { timeout: 8000 };

const store = () => priceStoreApi.getState();

/** Two rows in a world whose clock stands until the test moves it. */
async function showRows() {
  // An object, so that the sandbox's `now` callback sees later changes to the field.
  const clock = { now: Date.now() };
  const { sandbox } = await startTestApp({ sockets: true, now: () => clock.now });
  const list = await renderAppHook(() => {
    useTokenPriceSubscription([BONK, USDC]);
    return useChainPortfolioV2();
  });
  // The mock wraps the hook so that its calls count the renders of the USDC row.
  const drawUsdc = jest.fn(() => useTokenItemPrice(USDC));
  const usdc = renderHook(drawUsdc).result;
  const bonk = renderHook(() => useTokenItemPrice(BONK)).result;
  await waitFor(() => expect(usdc.current.price).toBe(1), PATIENT);
  return { sandbox, clock, list, bonk, drawUsdc };
}

test('ticks move one row, an older tick does not, and prices return after the socket is cut', async () => {
  const { sandbox, clock, bonk, drawUsdc } = await showRows();
  const showsCurrentPrice = () => expect(bonk.current.price).toBe(tokenPrice(BONK, clock.now));
  showsCurrentPrice();
  expect(bonk.current.change).toEqual(expect.any(Number));
  expect(store().getTokenPrice(BONK.address)).toBe(bonk.current.price);
  expect(store().prices['solana:native']).toBeUndefined();
  const first = bonk.current.price;
  // Drops the renders of the set-up; the last assertion counts from here.
  drawUsdc.mockClear();

  clock.now += 60_000;
  await waitFor(showsCurrentPrice, PATIENT);
  expect(bonk.current.price).not.toBe(first);

  // An ignored tick leaves no trace in the store. Without waiting for the message itself, the
  // check could pass before it arrived.
  const heard = jest.fn();
  const stopListening = nuvraTransport.onMessage(['PRICE_TICK_BATCH'], heard);
  await act(() => sandbox.fetch('http://localhost:8787/sandbox/prices/old-tick', { method: 'POST' }));
  await waitFor(() => expect(heard).toHaveBeenCalled());
  stopListening();
  // The stale value has to differ from the current price, or the next check could not tell an
  // ignored tick from an applied one.
  expect(heard.mock.calls[0][0].updates[1].value).not.toBe(tokenPrice(BONK, clock.now));
  showsCurrentPrice();

  sandbox.cutSockets();
  await waitFor(() => expect(store().isConnected).toBe(false));
  // Moved only after the disconnect was seen, so the new price has to arrive over the restored
  // connection.
  clock.now += 60_000;
  await waitFor(showsCurrentPrice, PATIENT);
  expect(store().isConnected).toBe(true);
  expect(drawUsdc).not.toHaveBeenCalled();
}, 20_000);

test('another set of chains clears the prices but not the status, and they come back without moving', async () => {
  const { sandbox, list } = await showRows();
  // Two markers: `other` must vanish with the prices, and `isInitialized` must outlive them.
  act(() => {
    store().setInitialized(true);
    store().updatePrices({ other: { value: 1, updateUnixTime: 0, updateHumanTime: '' } });
  });
  // The sandbox changes first; refetching before that would bring back the old manifest.
  await act(async () => {
    await sandbox.fetch('http://localhost:8787/sandbox/manifest/without-portfolio', { method: 'POST' });
    await queryClient.refetchQueries({ queryKey: chainManifestKeys.all });
  });
  await waitFor(() => expect(list.result.current.runtimeEnabled).toBe(false));
  expect(store().prices.other).toBeUndefined();
  expect(store()).toMatchObject({ isInitialized: true, isConnected: true });
  // The clock has stood still, so the price must return without a price move to prompt it.
  await waitFor(() => expect(store().getTokenPrice(USDC.address, 'base')).toBe(1));
}, 20_000);
