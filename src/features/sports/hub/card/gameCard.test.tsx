import { act, fireEvent, renderHook, screen } from '@testing-library/react';
import { getSportsGameState } from '@/core/sports/gameState';
import type { HubGame } from '@/core/sports/hubGame';
import { hubGame, soccerGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { useSportsMarketPriceStore } from '@/core/sports/live/sportsPrices';
import { renderSettled } from '@/ui/controls/renderSettled';
import { useKickoffCountdown } from '../useKickoffCountdown';
import { LiveGameCard } from './GameCard';

const prices = useSportsMarketPriceStore.getState;
beforeEach(() => act(() => prices().reset()));
afterEach(() => jest.useRealTimers());

const presses = { onPress: jest.fn(), onQuickBet: jest.fn(), onToggleBookmark: jest.fn() };
beforeEach(() => jest.clearAllMocks());
const showCard = (game: HubGame) =>
  renderSettled(<LiveGameCard game={game} isBookmarked={false} {...presses} />);
const result = (side: string) => screen.getByTestId(`sports.gameCard.${side}`);

test('a card sells each result at its own token’s best ask, and opens the game everywhere else', async () => {
  const markets = [sportsMarket('m', { bestAsk: 0.62, bestBid: 0.57 })];
  const game = hubGame({ live: true, period: 'q3 - 5:32', score: { home: 71, away: 68 }, markets });
  act(() => prices().batchUpdatePrices({ 'm-no': 0.44 }));
  const { container } = await showCard(game);
  expect(container).toHaveTextContent('3rd Quarter · 5:32');
  expect(screen.getByTestId('sports.gameCard.home.score')).toHaveTextContent('71');
  // Not what the home side leaves of a dollar.
  expect([result('home'), result('away')].map(({ textContent }) => textContent)).toEqual([
    'LAL62¢',
    'BOS44¢',
  ]);

  fireEvent.click(result('away'));
  expect(presses.onQuickBet).toHaveBeenCalledWith(game, 'away');
  fireEvent.click(screen.getByRole('button', { name: 'Save to watchlist' }));
  expect(presses.onToggleBookmark).toHaveBeenCalledWith(game);
  expect(presses.onPress).not.toHaveBeenCalled();
  fireEvent.click(screen.getByRole('link'));
  expect(presses.onPress).toHaveBeenCalledWith(game);
});

test('a button bears no team’s name or crest where the market does not tell whose outcome it is', async () => {
  const crests = (side: string) => result(side).querySelectorAll('img').length;
  const { unmount } = await showCard(hubGame({ markets: [sportsMarket('m')] }));
  expect([crests('home'), crests('away')]).toEqual([1, 1]);
  unmount();
  await showCard(hubGame({ markets: [sportsMarket('m', { outcomes: ['Green', 'Gold'] })] }));
  expect([result('home'), result('away')].map(({ textContent }) => textContent)).toEqual([
    'Green60¢',
    'Gold40¢',
  ]);
  expect([crests('home'), crests('away')]).toEqual([0, 0]);
});

test('a soccer game has its draw in the middle, and a closed market takes no bet', async () => {
  const game = soccerGame('Saint-Étienne', 'Lyon');
  const [home, draw, away] = game.markets.map((market) => ({ ...market, volume: 1 }));
  if (!home || !draw || !away) throw new Error('A soccer game has three markets');
  const markets = [home, { ...draw, closed: true, bestAsk: null }, away];
  const closed = { ...game, markets, marketsByType: { moneyline: markets } };
  await showCard(closed);
  expect(screen.getAllByTestId(/^sports\.gameCard\.(home|draw|away)$/)).toEqual(
    ['home', 'draw', 'away'].map(result),
  );
  expect(result('draw')).toHaveTextContent('Draw--');
  fireEvent.click(result('draw'));
  expect(presses.onQuickBet).not.toHaveBeenCalled();
  fireEvent.click(result('home'));
  expect(presses.onQuickBet).toHaveBeenCalledWith(closed, 'home');
});

test('a market that has just been decided takes no bet, though the game’s record knows nothing of it', async () => {
  await showCard(hubGame({ live: true, markets: [sportsMarket('m')] }));
  jest.useFakeTimers();
  act(() => prices().resolveTokens({ 'm-yes': 0, 'm-no': 1 }));
  act(() => jest.advanceTimersByTime(1000));
  for (const side of ['home', 'away']) fireEvent.click(result(side));
  expect(presses.onQuickBet).not.toHaveBeenCalled();
});

test('a tennis match shows its sets, or the feed’s own text', async () => {
  const sets = [
    { home: 6, away: 7, homeTiebreak: 5, awayTiebreak: 7 },
    { home: 4, away: 2 },
  ];
  const match = hubGame({ league: 'atp', live: true, period: 'S2', score: { home: 0, away: 1, sets } });
  const { unmount } = await showCard(match);
  expect(screen.getByTestId('sports.gameCard.away.score')).toHaveTextContent('72');
  unmount();
  const score = { raw: '6-4, 3-2' } as unknown as HubGame['score'];
  const { container } = await showCard({ ...match, score });
  expect(container).toHaveTextContent('6-4, 3-2');
  expect(container).not.toHaveTextContent('undefined');
});

test('a short card has the score between the sides: of tennis the sets won and the one in play', async () => {
  const sets = [
    { home: 6, away: 4 },
    { home: 3, away: 6 },
    { home: 5, away: 3 },
  ];
  const match = hubGame({ league: 'atp', live: true, score: { home: 1, away: 1, sets } });
  const { container } = await renderSettled(
    <LiveGameCard isShort game={match} isBookmarked={false} {...presses} />,
  );
  expect(screen.getByTestId('sports.gameCard.score')).toHaveTextContent('1-1');
  expect(container).toHaveTextContent('1-15-3');
});

test.each([
  ['FT', true, 'finished'],
  ['Final/OT', false, 'finished'],
  [' Full Time', true, 'finished'],
  ['fth', true, 'live'],
  ['Halftime', true, 'live'],
  ['PPD', false, 'postponed'],
  ['Canceled', true, 'cancelled'],
  [undefined, false, 'scheduled'],
])('a game in period "%s" with the live flag %s is %s', (period, live, state) => {
  expect(getSportsGameState({ period, live })).toBe(state);
});

test('the time until a game counts down while it is wanted', () => {
  jest.useFakeTimers();
  const start = new Date(Date.now() + 5 * 60_000 + 1000).toISOString();
  const { result: shown, rerender } = renderHook(({ isWanted }) => useKickoffCountdown(start, isWanted), {
    initialProps: { isWanted: false },
  });
  expect([shown.current, jest.getTimerCount()]).toEqual(['', 0]);
  rerender({ isWanted: true });
  expect(shown.current).toBe('5m');
  act(() => void jest.advanceTimersByTime(30_000));
  expect(shown.current).toBe('4m');
  act(() => void jest.advanceTimersByTime(270_000));
  expect(shown.current).toBe('1m');
  rerender({ isWanted: false });
  expect([shown.current, jest.getTimerCount()]).toEqual(['', 0]);
});
