import '@shopify/flash-list/jestSetup';
import { seenInfo } from '@sandbox/world/hyperliquid/traffic.ts';
import { assetPrice } from '@sandbox/world/tokens/assets.ts';
import { startFastClock } from '@test/clock';
import { renderApp } from '@test/renderApp';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { backendHip4EventsQueryKey } from '@/core/hyperliquid/catalog/catalogQueries';
import { useHyperliquidStore } from '@/core/hyperliquid/marketData/marketStore';
import { queryClient } from '@/core/query';
import * as platformHaptics from '@/platform/haptics';
import { Hip4ChoiceRail } from './Hip4ChoiceRail';
import { Hip4PriceMarketsScreen } from './Hip4PriceMarketsScreen';
import { useHip4ReferenceMark } from './useHip4ReferenceMark';
import { useLivePriceMarkets } from './useLivePriceMarkets';

const GOLD = /^Gold above/;
const titles = () => screen.queryAllByRole('link').map((link) => link.getAttribute('aria-label'));

async function choose(menu: string, option: string) {
  fireEvent.click(screen.getByRole('button', { name: new RegExp(`^${menu}: `), hidden: true }));
  fireEvent.click(await screen.findByRole('menuitem', { name: option }));
}

test('price markets are narrowed by asset and type, and all come back at once', async () => {
  await renderApp(<Hip4PriceMarketsScreen isActive />, { user: 'guest' });
  await screen.findByRole('link', { name: GOLD });
  const all = titles();
  expect(all.length).toBeGreaterThan(5);

  await choose('Asset', 'Commodities');
  await waitFor(() => expect(titles().length).toBe(2));
  expect(titles()).toEqual([expect.stringMatching(GOLD), expect.stringMatching(/^Silver/)]);

  await choose('Market type', 'Touch targets');
  expect(await screen.findByText('No markets match these filters')).toBeVisible();
  fireEvent.click(screen.getByText('Clear filters'));
  await waitFor(() => expect(titles()).toEqual(all));
  expect(screen.getByRole('button', { name: 'Asset: All assets', hidden: true })).toBeVisible();
});

test('a card in view shows what gold costs now, and how it came there', async () => {
  await renderApp(<Hip4PriceMarketsScreen isActive />, { user: 'guest' });
  await screen.findByRole('link', { name: GOLD });
  await choose('Asset', 'GOLD');
  expect(await screen.findByText(/^\$3,\d{3}\.\d\d$/)).toBeVisible();
  expect(await screen.findByRole('img', { name: 'GOLD in the last hour' })).toBeVisible();
});

const noCatalogue = { kind: 'error', path: '/api/v1/hip4/events', times: Number.POSITIVE_INFINITY } as const;

test('without an answer the screen says so and asks again; what it has, it keeps', async () => {
  startFastClock();
  const { sandbox } = await startTestApp({ user: 'guest' });
  sandbox.faults.add(noCatalogue);
  await renderApp(<Hip4PriceMarketsScreen isActive />);
  expect(await screen.findByText('Unable to load Hyperliquid markets')).toBeVisible();
  sandbox.faults.clear();
  fireEvent.click(screen.getByText('Retry'));
  await screen.findByRole('link', { name: GOLD });
  await choose('Asset', 'GOLD');

  sandbox.faults.add(noCatalogue);
  await act(() => queryClient.refetchQueries({ queryKey: backendHip4EventsQueryKey() }));
  expect(await screen.findByText('Could not refresh. Showing the last catalog.')).toBeVisible();
  expect(titles()).toEqual([expect.stringMatching(GOLD)]);
});

test('the markets are read anew twice a minute, but only while somebody looks', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const asked = jest.spyOn(sandbox, 'fetch');
  const reads = () =>
    asked.mock.calls.filter(([request]) => (request as Request).url.includes('/hip4/events')).length;
  const visibility = jest.spyOn(document, 'visibilityState', 'get').mockReturnValue('visible');
  const turn = (state: DocumentVisibilityState) =>
    act(async () => {
      visibility.mockReturnValue(state);
      document.dispatchEvent(new Event('visibilitychange'));
    });
  jest.useFakeTimers({ doNotFake: ['queueMicrotask', 'nextTick', 'setImmediate'] });
  const wait = () => act(() => jest.advanceTimersByTimeAsync(30_000));
  const { result, rerender } = await renderAppHook(useLivePriceMarkets, { initialProps: true });
  await waitFor(() => expect(result.current.markets.length).toBeGreaterThan(0));
  expect(reads()).toBe(1);
  await wait();
  expect(reads()).toBe(2);
  await turn('hidden');
  await wait();
  expect(reads()).toBe(2);
  await turn('visible');
  expect(reads()).toBe(3);
  rerender(false);
  await wait();
  expect(reads()).toBe(3);

  // Nothing new is needed to see that a market has ended.
  const last = result.current.markets.at(-1);
  jest.setSystemTime((last?.endTime ?? 0) + 1);
  rerender(true);
  expect(result.current.markets).toEqual([]);
});

test('one answer prices all of a dex, and a live price goes before it', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const { result } = await renderAppHook(() =>
    ['xyz:GOLD', 'xyz:SILVER', 'kPEPE', 'xyz:NOTHING'].map((symbol) => useHip4ReferenceMark(symbol, true)),
  );
  await waitFor(() =>
    expect(result.current).toEqual([
      expect.closeTo(assetPrice('xyz:GOLD', sandbox.now()), -1),
      expect.closeTo(assetPrice('xyz:SILVER', sandbox.now()), 0),
      expect.any(Number),
      null,
    ]),
  );
  expect(seenInfo(sandbox, 'metaAndAssetCtxs').map(({ dex }) => dex)).toEqual(['xyz', undefined]);
  act(() => useHyperliquidStore.getState().setAssetContext('xyz:GOLD', { markPx: 4321 }));
  expect(result.current[0]).toBe(4321);
});

test('a live price that nobody renews gives way to the next one that is read', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const setLivePrice = (markPx: number) =>
    act(() => useHyperliquidStore.getState().setAssetContext('BTC', { markPx }));
  // From a visit to a market some time ago.
  const visitedAt = Date.now() - 3_600_000;
  const clock = jest.spyOn(Date, 'now').mockReturnValue(visitedAt);
  setLivePrice(1);
  clock.mockRestore();
  const { result, firstResult } = await renderAppHook(() => useHip4ReferenceMark('BTC', true));
  expect(firstResult).toBeNull();
  await waitFor(() => expect(result.current).toBeCloseTo(assetPrice('BTC', sandbox.now()), -3));

  // The socket falls silent after this one, and the price is read twice a minute.
  setLivePrice(2);
  expect(result.current).toBe(2);
  const key = ['hip4', 'referenceMarks', ''] as const;
  queryClient.setQueryData(key, (marks: unknown) => marks, { updatedAt: Date.now() + 30_000 });
  await waitFor(() => expect(result.current).toBeGreaterThan(2));
});

test('a choice that is made already can be made again', async () => {
  const select = jest.spyOn(platformHaptics, 'selection');
  const onChange = jest.fn();
  const options = [
    { value: 'all', label: 'All' },
    { value: '1d', label: 'Daily' },
  ];
  await renderApp(<Hip4ChoiceRail quiet label="Period" options={options} value="1d" onChange={onChange} />, {
    user: 'guest',
  });
  const daily = screen.getByRole('button', { name: 'Period: Daily' });
  expect(daily).toHaveAttribute('aria-pressed', 'true');
  fireEvent.click(daily);
  expect(onChange).toHaveBeenCalledWith('1d');
  expect(select).toHaveBeenCalledTimes(1);
});

afterEach(() => jest.restoreAllMocks());
