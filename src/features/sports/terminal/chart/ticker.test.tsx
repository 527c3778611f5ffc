import { act, render, renderHook, screen } from '@testing-library/react';
import { hubGame } from '@/core/sports/hubGame.fixture';
import { useSportsMarketPriceStore } from '@/core/sports/live/sportsPrices';
import { ChartTradeTicker } from './ChartTradeTicker';
import { SportsTradeTickerOverlay } from './SportsTradeTickerOverlay';
import type { TradeTickerItem } from './tradeTicker';
import { useLiveMidpoints } from './useLiveMidpoints';

const store = useSportsMarketPriceStore.getState;
beforeEach(() => {
  jest.useFakeTimers();
  store().reset();
});
afterEach(() => jest.useRealTimers());

const item = (amount: number): TradeTickerItem => ({
  id: String(amount),
  amount,
  color: '#ff0000',
  isLarge: false,
});
const items = (...amounts: number[]) => amounts.map(item);
const column = () => screen.queryByTestId('sports.chart.trades');
const lines = () => [...(column()?.children ?? [])].map((line) => line.textContent?.slice(3)).join(' ');
const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

test('the newest trade stands at the bottom, and the older ones fade', async () => {
  const { rerender } = render(<ChartTradeTicker trades={items(1, 2, 3, 4, 5, 6)} animate={false} />);
  await pass(0);
  expect(lines()).toBe('4 3 2 1');
  const opacities = [...(column()?.children ?? [])].map((line) =>
    Number(getComputedStyle(line.firstElementChild as Element).opacity).toFixed(2),
  );
  expect(opacities).toEqual(['0.34', '0.56', '0.78', '1.00']);
  rerender(<ChartTradeTicker trades={[]} />);
  expect(column()).toBeNull();
});

const overlay = (tickerKey: string, seededTrades: readonly TradeTickerItem[] = []) => (
  <SportsTradeTickerOverlay
    tickerKey={tickerKey}
    seededTrades={seededTrades}
    tradeTokenIdsKey="a,b"
    tradeColorByAssetId={new Map()}
    game={hubGame()}
    palette={{ homeColor: '#00ff00', awayColor: '#ff0000', drawColor: '#888888' }}
  />
);
const trade = (tokenId: string, size: number, timestamp = size) =>
  act(() => store().recordTrade(tokenId, { size: String(size), price: '0.5', side: 'BUY', timestamp }));

test('trades that come at once appear one after the other, each once', async () => {
  const { rerender } = render(overlay('game'));
  await pass(0);
  trade('a', 20);
  trade('b', 40);
  trade('c', 60);
  act(() => store().setConnected(false));
  trade('a', 20);
  expect(lines()).toBe('');
  await pass(260);
  expect(lines()).toBe('10');
  await pass(260);
  expect(lines()).toBe('10 20');
  await pass(2000);
  expect(lines()).toBe('10 20');

  trade('a', 80);
  rerender(overlay('another game'));
  await pass(1000);
  expect(lines()).toBe('');
});

test('only a list that is too long goes round', async () => {
  const { rerender } = render(overlay('game', items(1, 2, 3, 4)));
  await pass(4000);
  expect(lines()).toBe('4 3 2 1');
  rerender(overlay('game', items(1, 2, 3, 4, 5, 6)));
  await pass(1800);
  expect(lines()).toBe('5 4 3 2');
  await pass(3 * 1800);
  expect(lines()).toBe('2 1 6 5');
});

test('the chart hears of new chances every three seconds, and never of another market’s', async () => {
  const move = (midpoints: Record<string, number | null>) =>
    act(() => store().batchUpdateMidpoints(midpoints));
  move({ a: 0.5, b: 0.4 });
  const { result, rerender } = renderHook(useLiveMidpoints, { initialProps: ['a', 'b'] });
  const shown = () => [...result.current].join();
  expect(shown()).toBe('a,0.5,b,0.4');
  move({ a: 0.6 });
  await pass(1000);
  move({ a: 0.7, b: null });
  await pass(1999);
  expect(shown()).toBe('a,0.5,b,0.4');
  await pass(1);
  expect(shown()).toBe('a,0.7');

  move({ a: 0.1, c: 0.9 });
  rerender(['c']);
  expect(shown()).toBe('c,0.9');
  await pass(5000);
  expect(shown()).toBe('c,0.9');
});
