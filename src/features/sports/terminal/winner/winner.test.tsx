import { fireEvent, screen } from '@testing-library/react';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { hubGame, soccerGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { useSportsMarketPriceStore } from '@/core/sports/live/sportsPrices';
import { renderSettled } from '@/ui/controls/renderSettled';
import { GameWinnerMarkets } from './GameWinnerMarkets';
import { WinnerSplitBar } from './WinnerSplitBar';
import { formatWinnerPriceChange } from './winnerOutcomes';

const t = (_key: string, english: unknown, values?: object) =>
  String(english).replace('{{amount}}', String(Object.values(values ?? {})[0]));

async function show(game: HubGame) {
  const onSelectMarket = jest.fn();
  await renderSettled(<GameWinnerMarkets game={game} selectedSide="YES" onSelectMarket={onSelectMarket} />);
  const tiles = screen.queryAllByTestId(/^sports\.winner\./);
  for (const tile of tiles) fireEvent.click(tile);
  const bought = onSelectMarket.mock.calls.map(([{ id }, side]: [SportsMarket, string]) => `${id} ${side}`);
  return { texts: tiles.map((tile) => tile.textContent), bought };
}

test('two teams share one market: its move is up for one and down for the other', async () => {
  const market = sportsMarket('m', { bestAsk: 0.55, bestBid: 0.6, oneDayPriceChange: 0.034 });
  expect(await show(hubGame({ markets: [market] }))).toEqual({
    texts: ['Los Angeles Lakers55¢▲ 3¢ today', 'Boston Celtics40¢▼ 3¢ today'],
    bought: ['m YES', 'm NO'],
  });
  expect(screen.getByTestId('sports.game.winner.split')).toHaveTextContent(
    'Los Angeles Lakers 58%Boston Celtics 42%',
  );
});

test('the day’s move goes along with a live price', async () => {
  useSportsMarketPriceStore.getState().batchUpdatePrices({ 'm-yes': 0.6, 'm-no': 0.41 });
  const market = sportsMarket('m', { bestAsk: 0.55, bestBid: 0.54, oneDayPriceChange: 0.034 });
  expect((await show(hubGame({ markets: [market] }))).texts).toEqual([
    'Los Angeles Lakers60¢▲ 8¢ today',
    'Boston Celtics41¢▼ 8¢ today',
  ]);
  useSportsMarketPriceStore.getState().reset();
});

test('three results are three markets, each called by its own team', async () => {
  const { texts, bought } = await show(soccerGame('Dundee', 'Dundee United'));
  expect(texts).toEqual(['Dundee60¢— flat', 'Draw60¢— flat', 'Dundee United60¢— flat']);
  expect(bought).toEqual(['m0 YES', 'm1 YES', 'm2 YES']);
});

test('what has no price or no token cannot be bought', async () => {
  const market = sportsMarket('m', { bestAsk: null, bestBid: 0.6, clobTokenIds: ['m-yes'] });
  expect((await show(hubGame({ markets: [market] }))).bought).toEqual([]);
  // The other team does not win for sure.
  expect(screen.queryByTestId('sports.game.winner.split')).toBeNull();
});

test.each([
  [[0.33, 0.33, 0.33], 'a 33%b 33%c 33%'],
  // Nothing is certain before it is decided.
  [[0.998, 0.001, 0.001], 'a >99%b <1%c <1%'],
  [[0, 1, null], undefined],
])('prices of %j are shown as shares', async (prices, text) => {
  const outcomes = prices.map((price, index) => {
    const name = 'abc'.charAt(index);
    return { key: name, label: name, code: name, color: 'red', price };
  });
  await renderSettled(<WinnerSplitBar outcomes={outcomes} compact={false} />);
  expect(screen.queryByTestId('sports.game.winner.split')?.textContent).toBe(text);
});

test.each([
  [0.035, '▲ 4¢ today', 'up'],
  [-0.035, '▼ 3¢ today', 'down'],
  [0.004, '— flat', 'flat'],
  [null, '— flat', 'flat'],
])('a move of %p reads "%s"', (change, label, tone) => {
  expect(formatWinnerPriceChange(change, t)).toEqual({ label, tone });
});
