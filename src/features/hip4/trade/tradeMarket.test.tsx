/*
 * Runs the market hook and the whole trade screen against a sandbox exchange. The first two tests
 * put live data and read data of different ages into the query cache and the store, and check
 * which one the hook shows. The other two open the screen through the fixture and follow a market
 * to its settlement and a purchase to its notice.
 */
import { setShareOfGaps } from '@sandbox/world/gaps.ts';
import { settleMarket } from '@sandbox/world/markets/world.ts';
import { part, type } from '@test/inputAction';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { backendHip4EventsQueryKey } from '@/core/hyperliquid/catalog/catalogQueries';
import { useHyperliquidStore } from '@/core/hyperliquid/marketData/marketStore';
import { hyperliquidKeys } from '@/core/hyperliquid/queryKeys';
import { queryClient } from '@/core/query';
import { usePurchaseStore } from '@/core/trading/purchases/purchaseStore';
import { arrangeTrade, eventually, footerSays, slide } from './trade.fixture';
import { useHip4TradeMarket } from './useHip4TradeMarket';

// Two sources are compared: each needs its price.
setShareOfGaps(0);

/**
 * Waits until loading has ended, so that the hook's first reads do not get mixed up with what a
 * test puts in afterwards.
 */
async function follow() {
  const view = await renderAppHook(() => useHip4TradeMarket(301, 'YES', undefined), { user: 'guest' });
  await waitFor(() => expect(view.result.current.isLoading).toBe(false));
  return view;
}

test('a book that the socket has stopped renewing gives way to the one that is read', async () => {
  const { result } = await follow();
  // Has to match the key that the hook reads. Outcome 301 with side YES is the coin '#3010'.
  const key = [...hyperliquidKeys.spotOrderBook('#3010'), 'mainnet'] as const;
  for (const [secondsAgo, hasTime, isShown] of [
    [-1, true, true],
    [14, true, false],
    // Without a time of its own, that of its answer counts.
    [-1, false, true],
    [14, false, false],
  ]) {
    // Minus one second puts the book slightly ahead of the clock, so it is fresh even on a slow
    // run. The same moment goes into the book and the cache entry; without `hasTime` the entry
    // alone carries it.
    const at = Date.now() - Number(secondsAgo) * 1000;
    const book = { levels: [[{ px: '0.9', sz: '133' }], []], ...(hasTime && { time: at }) };
    queryClient.setQueryData(key, book, { updatedAt: at });
    await waitFor(() => expect(result.current.book?.levels[0]?.[0]?.px === '0.9').toBe(isShown));
  }
});

test('so does a live price', async () => {
  const { result } = await follow();
  const price = () => result.current.getSidePrices({ yesPrice: 0, noPrice: 0 });
  act(() => useHyperliquidStore.getState().setSpotAssetContext('#3010', { markPx: 0.9 }));
  // NO follows from YES, although no live price was set for it. The match is exact, while 1 − 0.9
  // in floating point is 0.09999999999999998.
  expect(price()).toEqual({ YES: 0.9, NO: 0.1 });
  const updatedAt = Date.now() + 30_000;
  // The catalog stays as it is and just its time moves 30 seconds ahead, which makes the live
  // price the older of the two. `closeTo` with one digit allows a difference below 0.05.
  queryClient.setQueryData(backendHip4EventsQueryKey(), (catalog: unknown) => catalog, { updatedAt });
  await waitFor(() => expect(price()).toEqual({ YES: expect.closeTo(0.47, 1), NO: expect.closeTo(0.53, 1) }));
});

test('a market that settles while it is on screen is soon known to be settled', async () => {
  const trade = await arrangeTrade();
  await trade.open();
  await footerSays(/Slide to buy/);
  settleMarket(trade.sandbox, trade.market, 0);
  // The test refreshes no query itself; after the settlement it just sends a live price of 1.
  act(() => useHyperliquidStore.getState().setSpotAssetContext('#3011', { markPx: 1 }));
  await footerSays('Market settled');
});

test('a price range and its side are called the same on the screen and in the purchase’s notice', async () => {
  const trade = await arrangeTrade();
  await trade.open({ eventTitle: 'BTC price range', outcomeId: 242, side: 'YES', sideNames: ['In', 'Out'] });
  type('10');
  const label = /\$[\d,]+–\$[\d,]+/;
  await footerSays(new RegExp(`Slide to buy${label.source} · In`));
  // Read before the slide, because the screen closes after it. The range comes from the button, so
  // the test does not depend on the sandbox's prices.
  const [range] = label.exec(part('submit').textContent ?? '') ?? [];
  await slide();
  await trade.closed();
  // Matching against an array also checks its length, so a second attempt would fail the test.
  await eventually(() =>
    expect(Object.values(usePurchaseStore.getState().attempts)).toMatchObject([
      { display: { marketTitle: `BTC price range · ${range}`, outcomeLabel: 'In' } },
    ]),
  );
});
