import { bookSides } from '@sandbox/world/markets/marketViews.ts';
import { tellNews } from '@sandbox/world/markets/quotes.ts';
import { allEvents, isTrading, quoteOf } from '@sandbox/world/markets/world.ts';
import { alterAnswers } from '@test/alterAnswers';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { type TradeBook, useTradeBook } from './useTradeBook';

test.each([
  ['its own', undefined],
  ['none, while that can’t be read', { kind: 'error', path: /\/books\//, times: Infinity } as const],
])('an answer with a single book gives "No" %s', async (_, fault) => {
  const openedAt = Date.now();
  const { sandbox } = await startTestApp({ now: () => openedAt });
  const market = allEvents(sandbox)
    .filter(({ platform }) => platform === 'polymarket')
    .flatMap(({ markets }) => markets)
    .find((one) => isTrading(sandbox, one) && quoteOf(sandbox, one).price < 0.4);
  if (!market) throw new Error('No market is open');
  if (fault) sandbox.faults.add(fault);
  const answered = jest.fn(({ outcomes: _outcomes, timestamp: _timestamp, ...single }) => single);
  alterAnswers(/\/orderbook$/, answered);

  const token = { conditionId: market.conditionId, tokenId: market.tokenIds[1] };
  const { result } = await renderAppHook(() => useTradeBook(token));
  await waitFor(
    () => expect([answered.mock.calls.length > 0, result.current.isLoading]).toEqual([true, false]),
    {
      timeout: 10_000,
    },
  );
  const asks = bookSides(sandbox, market, 1).asks.map(({ price }) => Number(price));
  expect(result.current.bestAsk).toBe(fault ? undefined : Math.min(...asks));
  expect(result.current.tickSize).toBe(quoteOf(sandbox, market).tick);
});

test('after a goal nothing can be traded at the old prices, while the new ones are shown at once', async () => {
  const { sandbox } = await startTestApp({ sockets: true });
  const market = allEvents(sandbox)
    .filter(({ platform, endsAt }) => platform === 'polymarket' && endsAt > sandbox.now() + 86_400_000)
    .flatMap(({ markets }) => (markets.length === 1 ? markets : []))
    .find((one) => isTrading(sandbox, one) && Math.abs(quoteOf(sandbox, one).price - 0.5) < 0.15);
  if (!market) throw new Error('No market is open');
  const seen: TradeBook[] = [];
  const token = { conditionId: market.conditionId, tokenId: market.tokenIds[0] };
  const { result } = await renderAppHook(() => {
    const book = useTradeBook(token);
    seen.push(book);
    return book;
  });
  const slow = { timeout: 15_000 };
  await waitFor(() => expect(result.current).toMatchObject({ isLoading: false, hasOrderBook: true }), slow);
  const before = result.current.bestAsk ?? 1;
  tellNews(market.event, 0.95, sandbox.now());
  const isNew = (price = 0) => Math.abs(price - before) > 0.2;
  await waitFor(() => expect(isNew(result.current.bestAsk)).toBe(true), slow);
  const shown = seen.map(({ top, bestAsk, isLoading }) =>
    isLoading ? isNew(top.bestAsk) && 'new' : isNew(bestAsk) === isNew(top.bestAsk),
  );
  expect(shown).toContain('new');
  expect(seen.filter(({ hasJumped, bids, asks }) => hasJumped && bids.length + asks.length > 0)).toEqual([]);
  expect(shown.slice(shown.indexOf('new'))).not.toContain(false);
});
