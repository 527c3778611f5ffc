import { latestTrades, needMarket } from '@sandbox/world/markets/marketViews.ts';
import { bookOf } from '@sandbox/world/markets/quotes.ts';
import { startFastClock } from '@test/clock';
import { renderApp } from '@test/renderApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { formatDepthCents, formatDepthSize, getTopDepthLevels } from './depthLevels';
import type { SportsMarketDepthPayload } from './depthSheet';

const SLOW = { timeout: 15_000 };

const find = (name: string) => screen.queryAllByTestId(`sports.${name}`)[0];
const until = (name: string) => waitFor(() => expect(find(name)).toBeDefined(), SLOW);
async function press(name: string) {
  await until(name);
  fireEvent.click(find(name) as HTMLElement);
}

/** In a world whose prices stand still. */
async function start() {
  const stoppedAt = Date.now();
  const { sandbox } = await renderApp(null, { user: 'guest', now: () => stoppedAt });
  const market = needMarket(sandbox, 'will-turnout-in-the-norlund-election-exceed-70');
  const { conditionId, tokenIds } = market;
  const open = (more?: SportsMarketDepthPayload) =>
    act(() =>
      presentSheet(SHEET_IDS.SPORTS_MARKET_DEPTH, {
        tokenId: tokenIds[1],
        conditionId,
        marketLabel: 'Turnout · No',
        ...more,
      }),
    );
  return { sandbox, market, open };
}

test('book and trades are those of the token and market that were asked for', async () => {
  const { sandbox, market, open } = await start();
  const onPriceSelect = jest.fn();
  await open({ onPriceSelect });
  await until('depth.bid.0');
  expect(find('depth.header')).toHaveTextContent('Turnout · No');
  const { bids, asks } = bookOf(market, 1, sandbox.now());
  const best = { bid: getTopDepthLevels(bids, 'bid')[0], ask: getTopDepthLevels(asks, 'ask')[0] };
  for (const side of ['bid', 'ask'] as const) {
    const { price = 0, size = 0 } = best[side] ?? {};
    expect(find(`depth.${side}.0`)).toHaveTextContent(`${formatDepthCents(price)}${formatDepthSize(size)}`);
    expect(find(`depth.${side}.0`)).toHaveAccessibleName(`Prepare limit at ${formatDepthCents(price)}`);
    await press(`depth.${side}.0`);
  }
  expect(onPriceSelect.mock.calls).toEqual([[best.bid?.price], [best.ask?.price]]);

  await press('depth.tab.trades');
  await until('trades.row');
  const trades = latestTrades(sandbox, market, 50);
  const buys = trades.filter(({ side }) => side === 'BUY').length;
  expect(find('trades.count.BUY')).toHaveTextContent(`${buys}Buy`);
  expect(find('trades.count.SELL')).toHaveTextContent(`${trades.length - buys}Sell`);
  const value = (trades[0]?.shares ?? 0) * (trades[0]?.price ?? 0);
  expect(screen.getAllByTestId('sports.trades.row')[0]).toHaveTextContent(`$${formatDepthSize(value)}`);
});

test('without a taker of prices the book is only read', async () => {
  const { open } = await start();
  await open();
  await until('depth.bid.0');
  expect(find('depth.bid.0')).toHaveAttribute('aria-disabled', 'true');
});

test('a book that cannot be read says so, and comes back by itself', async () => {
  startFastClock();
  const { sandbox, open } = await start();
  const mend = sandbox.faults.add({
    kind: 'error',
    status: 503,
    path: /\/orderbook$|\/books\//,
    times: Number.POSITIVE_INFINITY,
  });
  await open();
  await until('depth.book.error');
  mend();
  await until('depth.bid.0');
});

test('an outcome without a book says so', async () => {
  const { open } = await start();
  await open({ tokenId: undefined });
  await until('depth.book.missing');
});
