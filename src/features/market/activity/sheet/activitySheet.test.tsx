import type { Sandbox } from '@sandbox/sandbox.ts';
import type { WorldMarket } from '@sandbox/world/markets/catalogue/worldModel.ts';
import { holdersOf, latestTrades, needMarket } from '@sandbox/world/markets/marketViews.ts';
import { bookOf } from '@sandbox/world/markets/quotes.ts';
import { startFastClock } from '@test/clock';
import { allowConsole } from '@test/console';
import { renderApp } from '@test/renderApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { formatExactCents, formatMarketPrice, formatShares, formatWholeUsd } from '@/core/figures';
import { queryClient } from '@/core/query';
import { type MarketActivitySheetPayload, openMarketActivity } from '../activitySheet';
import { marketActivityQueryKeys } from '../marketActivityQueries';

const MAYOR = 'who-will-be-the-next-mayor-of-port-halden';
const SLOW = { timeout: 15_000 };
const FIRST_SOURCE = /\/v1\/markets\/[^/]+\/trades$/;
const SECOND_SOURCE = /\/v1\/prediction-markets\/[^/]+\/trades$/;

afterEach(() => jest.restoreAllMocks());

const idOf = (name: string) => `prediction.activity.${name}`;
const find = (name: string) => screen.queryByTestId(idOf(name)) ?? undefined;
const spoken = (name: string) => find(name)?.getAttribute('aria-label');
const until = (name: string) => waitFor(() => expect(find(name)).toBeDefined(), SLOW);
const untilGone = (name: string) => waitFor(() => expect(find(name)).toBeUndefined(), SLOW);

async function press(name: string) {
  await until(name);
  fireEvent.click(find(name) as HTMLElement);
}

/** The third answer of an event of four, in a world whose prices stand still. */
async function start() {
  const stoppedAt = Date.now();
  const { sandbox } = await renderApp(null, { user: 'guest', now: () => stoppedAt });
  const market = needMarket(sandbox, `${MAYOR}-maren-oduya`).event.markets[2] as WorldMarket;
  const open = (more: Partial<MarketActivitySheetPayload> = {}) =>
    act(() =>
      openMarketActivity({
        marketTitle: market.event.title,
        outcomeLabel: market.groupItemTitle,
        platform: 'polymarket',
        conditionId: market.conditionId,
        yesTokenId: market.tokenIds[0],
        noTokenId: market.tokenIds[1],
        thesis: {},
        ...more,
      }),
    );
  return { sandbox, market, open };
}

/** Lets the 15 seconds between two polls, and the pauses between retries, pass in a moment. */
function hurry() {
  startFastClock();
  const { setInterval: real } = globalThis;
  const quick = (work: () => void, ms?: number) => real(work, ms === 15_000 ? 150 : ms);
  jest.spyOn(globalThis, 'setInterval').mockImplementation(quick as typeof setInterval);
}

const fail = (sandbox: Sandbox, path: RegExp) =>
  sandbox.faults.add({ kind: 'error', status: 503, path, times: Number.POSITIVE_INFINITY });

const levelText = (kind: string, { price, size }: { price: number; size: number }) =>
  `${kind} ${formatExactCents(price)}, ${formatShares(size)} shares, ${formatWholeUsd(price * size)}`;

function bestLevels(sandbox: Sandbox, market: WorldMarket, outcome: 0 | 1) {
  const { bids, asks } = bookOf(market, outcome, sandbox.now());
  const [bid] = [...bids].sort((a, b) => b.price - a.price);
  const [ask] = [...asks].sort((a, b) => a.price - b.price);
  if (!bid || !ask) throw new Error('The book has one side only');
  return { bid, ask };
}

test("book, trades and holders are those of the chosen outcome's market", async () => {
  const { sandbox, market, open } = await start();
  await open();
  await until('book.bid.0');
  expect(find('header')?.textContent).toContain(`${market.event.title} · ${market.groupItemTitle}`);
  const { bid, ask } = bestLevels(sandbox, market, 0);
  expect([spoken('book.ask.4'), spoken('book.bid.0')]).toEqual([
    levelText('Ask', ask),
    levelText('Bid', bid),
  ]);
  // Nothing can be traded from here.
  expect(find('book.bid.0')?.getAttribute('role')).not.toBe('button');

  await press('tab.trades');
  await until('trades.live');
  const trades = latestTrades(sandbox, market, 50);
  const deed = (side?: string) => {
    const trade = trades.find((one) => !side || one.side === side);
    return `${trade?.side === 'BUY' ? 'Bought' : 'Sold'} ${market.outcomes[trade?.outcome ?? 0]} · ${formatShares(trade?.shares)} shares at ${formatMarketPrice(trade?.price)}`;
  };
  expect(spoken('trades.row.0')).toContain(deed());
  for (const [filter, side] of [
    ['sells', 'SELL'],
    ['buys', 'BUY'],
  ]) {
    await press(`trades.filter.${filter}`);
    expect(spoken('trades.row.0')).toContain(deed(side));
    expect(find(`trades.row.${trades.filter((one) => one.side === side).length}`)).toBeUndefined();
  }

  await press('tab.holders');
  await until('holders.no.row.4');
  for (const [side, outcome] of [
    ['yes', 0],
    ['no', 1],
  ] as const) {
    const [top] = holdersOf(sandbox, market, outcome);
    expect(spoken(`holders.${side}.row.0`)).toContain(
      `#1, ${top?.displayName ?? top?.pseudonym}, ${formatShares(top?.shares)} shares`,
    );
  }
});

test('No is the Yes book mirrored once, and a row hands over its side and that side’s price', async () => {
  const { sandbox, market, open } = await start();
  const onSelectBookLevel = jest.fn();
  await open({ onSelectBookLevel });
  await press('book.ask.4');
  await press('book.side.no');
  await press('book.ask.4');
  await press('book.bid.0');

  const [yes, no] = [bestLevels(sandbox, market, 0), bestLevels(sandbox, market, 1)];
  expect(no.ask.price).not.toBeCloseTo(yes.ask.price, 1);
  expect([spoken('book.ask.4'), spoken('book.bid.0')]).toEqual([
    levelText('Ask', no.ask),
    levelText('Bid', no.bid),
  ]);
  expect(onSelectBookLevel.mock.calls).toEqual([
    ['YES', yes.ask.price],
    ['NO', no.ask.price],
    ['NO', no.bid.price],
  ]);
});

test('every opening starts on its own tab, and a closed sheet reads nothing', async () => {
  const { market, open } = await start();
  await open({ initialTab: 'holders' });
  await until('holders');
  // The sheet library remarks on a sheet that is shown once more.
  allowConsole(/sheet is already presented/);
  await open({ initialTab: 'trades' });
  await until('trades.row.0');
  expect(find('holders')).toBeUndefined();

  await press('header.close');
  const query = queryClient
    .getQueryCache()
    .find({ queryKey: marketActivityQueryKeys.trades(market.conditionId) });
  await waitFor(() => expect(query?.isActive()).toBe(false), SLOW);
});

test.each([
  ['book', /\/orderbook$|\/books\//, 'book.bid.0'],
  ['holders', /\/holders$/, 'holders.yes.row.0'],
] as const)('a failed read of the %s says so and can be tried again', async (tab, path, row) => {
  startFastClock();
  const { sandbox, open } = await start();
  const mend = fail(sandbox, path);
  await open({ initialTab: tab });
  await until(`${tab}.error`);
  mend();
  fireEvent.click(find(`${tab}.error.retry`) as HTMLElement);
  await until(row);
});

test('after a failed poll the list stays without "Live", and polling brings it back', async () => {
  hurry();
  const { sandbox, open } = await start();
  await open({ initialTab: 'trades' });
  await until('trades.live');
  const mend = fail(sandbox, FIRST_SOURCE);
  await untilGone('trades.live');
  expect(find('trades.row.49')).toBeDefined();
  mend();
  await until('trades.live');
});

test("the venue's list stands in, and stays while the first source is tried again", async () => {
  hurry();
  const { sandbox, market, open } = await start();
  fail(sandbox, FIRST_SOURCE);
  await open({ initialTab: 'trades' });
  await until('trades.live');
  const row = find('trades.row.0');
  expect(spoken('trades.row.0')).toContain(
    `${formatShares(latestTrades(sandbox, market, 1)[0]?.shares)} shares`,
  );

  // A try that takes its time must not bring the spinner back.
  const held: ((answer: Response) => void)[] = [];
  const { fetch: ask } = globalThis;
  const holding = jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation((input, init) =>
      FIRST_SOURCE.test(new URL(new Request(input).url).pathname)
        ? new Promise((resolve) => held.push(resolve))
        : ask(input, init),
    );
  await waitFor(() => expect(held).toHaveLength(1), SLOW);
  fail(sandbox, SECOND_SOURCE);
  await untilGone('trades.live');
  expect(find('trades.row.0')).toBe(row);
  holding.mockRestore();
  held[0]?.(Response.json({ items: [] }));
  await until('trades.empty');
});

test.each(['polymarket', 'hyperliquid'])('an unread list on %s is not "No trades yet"', async (platform) => {
  hurry();
  const { sandbox, open } = await start();
  const mend = fail(sandbox, FIRST_SOURCE);
  if (platform === 'polymarket') fail(sandbox, SECOND_SOURCE);
  await open({ initialTab: 'trades', platform });
  await until('trades.error');
  expect([find('trades.empty'), find('trades.live')]).toEqual([undefined, undefined]);

  sandbox.faults.add({
    kind: 'error',
    status: 200,
    body: { items: [] },
    path: FIRST_SOURCE,
    times: Number.POSITIVE_INFINITY,
  });
  mend();
  await until('trades.empty');
  expect(find('trades.empty')?.textContent).toBe('No trades yet. New fills show up here as they happen.');
  expect(find('trades.live')).toBeUndefined();
});
