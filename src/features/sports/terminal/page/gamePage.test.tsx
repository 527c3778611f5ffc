import { allGames, isUpcoming } from '@sandbox/world/markets/scoreboard.ts';
import { endGame, startGame } from '@sandbox/world/markets/steerGames.ts';
import { startFastClock } from '@test/clock';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, renderHook, screen, waitFor } from '@testing-library/react';
import { createRef, type Ref, useState } from 'react';
import { parse } from 'valibot';
import type { ComboEligibility } from '@/core/predictions/unifiedRecords';
import { HubGame, type SportsMarket } from '@/core/sports/hubGame';
import { hubGame, soccerGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { useSportsMarketPriceStore } from '@/core/sports/live/sportsPrices';
import { sortGameOutcomes } from '@/features/share/draw/sports/gameOutcomes';
import { Button } from '@/ui/controls/Button';
import { setAppLanguage, t } from '@/ui/language';
import { GameDetailLinks, type GameLinksController } from '../GameDetailLinks';
import { useGameTerminalStore } from '../terminalStore';
import { getGameOptions } from './GameOptionsMenu';
import { GamePage } from './GamePage';
import { getGamePageState } from './GamePageState';
import { getListedMarkets, getShownTokenIds } from './pageMarkets';
import { describeSharedGame } from './shareGame';
import { useSteadyGame } from './useSteadyGame';

const SLOW = { timeout: 15_000 };
jest.setTimeout(60_000);

test.each([
  ['7', { isPending: true }, 'loading'],
  ['7', { error: { status: 503 } }, 'failed'],
  ['7', { error: { status: 404 } }, 'unknown'],
  ['', { isPending: true }, 'unknown'],
])('without a record the page of "%s" with %j is %s', (gameId, query, state) => {
  expect(getGamePageState(gameId, { error: null, isPending: false, ...query } as never)).toBe(state);
});

test('the winner block has the winner markets, and only what is on show is followed', () => {
  const total = sportsMarket('t', { sportsMarketType: 'totals' });
  const half = sportsMarket('h', { sportsMarketType: 'first_half_totals' });
  const { markets } = soccerGame('Arsenal', 'Chelsea');
  const game = hubGame({ markets: [...markets, total, half] });
  const listed = getListedMarkets(game, { types: ['moneyline', 'totals'] });
  expect(listed).toEqual([total]);
  expect(getShownTokenIds(game, listed)).toEqual(['m0-yes', 'm1-yes', 'm2-yes', 't-yes', 't-no']);
  expect(getShownTokenIds({ ...game, esports: {} }, [])).toContain('h-no');
});

test('the markets follow a goal, not the clock', () => {
  const first = hubGame({ live: true, score: { home: 0, away: 0 }, period: 'q1 - 5:32' });
  const { result, rerender } = renderHook(useSteadyGame, { initialProps: first });
  rerender({ ...first, score: { home: 0, away: 0 }, period: 'q1 - 5:31' });
  expect(result.current).toBe(first);
  const scored = { ...first, score: { home: 2, away: 0 } };
  rerender(scored);
  expect(result.current).toBe(scored);
});

test('the options offer only what there is, and say what a press does to each team', () => {
  const read = (canAsk: boolean, hasBook: boolean) =>
    getGameOptions(hubGame(), { canAsk, hasBook }, ['2'], t)
      .flatMap(({ title, subactions = [] }) => [title, ...subactions])
      .map((entry) =>
        typeof entry === 'string' ? entry : [entry.title, entry.subactions?.map(({ title }) => title)],
      );
  const teams = ['Follow teams', ['Follow Los Angeles Lakers', 'Unfollow Boston Celtics']];
  expect(read(false, false)).toEqual(['Share game', 'Orders', 'More options', teams]);
  const more = [['Ask about this game', undefined], ['Order book', undefined], teams];
  expect(read(true, true)).toEqual(['Share game', 'Orders', 'More options', ...more]);
});

test('a shared game has each result at its price of now', () => {
  const read = (game: HubGame) => {
    const { outcomes, status } = describeSharedGame(game);
    return [status, ...outcomes.map(({ label, probability, tokenId }) => [label, probability, tokenId])];
  };
  useSportsMarketPriceStore.getState().batchUpdatePrices({ 'm-yes': 0.71, 'm1-yes': null });
  expect(read(soccerGame('Arsenal', 'Chelsea'))).toEqual([
    'open',
    ['Arsenal', 0.6, 'm0-yes'],
    ['Draw', null, 'm1-yes'],
    ['Chelsea', 0.6, 'm2-yes'],
  ]);
  // A market that has closed has no prices any more, but a payout.
  const readClosed = (...outcomePrices: number[]) =>
    read(hubGame({ markets: [sportsMarket('m', { closed: true, bestAsk: null, outcomePrices })] }));
  const lakers = (price: number) => ['Los Angeles Lakers', price, 'm-yes'];
  const celtics = (price: number) => ['Boston Celtics', price, 'm-no'];
  expect(readClosed(0.6, 0.4)).toEqual(['closed', lakers(0.6), celtics(0.4)]);
  expect(readClosed(0, 1)).toEqual(['resolved', lakers(0), celtics(1)]);
  useSportsMarketPriceStore.getState().reset();
});

test('a shared game has the draw in the middle in every language', async () => {
  const game = soccerGame('Arsenal', 'Chelsea');
  await setAppLanguage('fr');
  const outcomes = describeSharedGame(game).outcomes.map(({ label }) => ({
    label: String(label),
    probability: 0.3,
  }));
  await setAppLanguage('en');
  expect(sortGameOutcomes(outcomes, game).map(({ label }) => label)).toEqual(['Arsenal', 'Draw', 'Chelsea']);
});

interface FootProps {
  market: SportsMarket;
  gameId: string;
  controller: Ref<GameLinksController>;
}

/** Knows its market only once "Pick" is pressed. */
function PageFoot({ market, gameId, controller }: FootProps) {
  const [isPicked, setPicked] = useState(false);
  return (
    <>
      <Button onPress={() => setPicked(true)}>Pick</Button>
      <GameDetailLinks
        market={isPicked ? market : undefined}
        candidate={{ kind: 'sports_game', providerId: gameId }}
        controllerRef={controller}
      />
    </>
  );
}

const find = (id: string) => screen.queryByTestId(id) ?? undefined;

test('the sheet shows rules, after a failed read again, and what else it is asked for', async () => {
  startFastClock();
  const { sandbox } = await startTestApp({ user: 'guest' });
  const [game] = allGames(sandbox);
  const [market] = game?.events[0]?.markets ?? [];
  if (!game || !market) throw new Error('There is no game');
  sandbox.faults.add({
    kind: 'error',
    status: 503,
    path: /\/prediction-markets(\/markets)?$/,
    times: Number.POSITIVE_INFINITY,
  });
  const controller = createRef<GameLinksController>();
  const conditionId = market.conditionId.toUpperCase().replace('0X', '0x');
  const known = sportsMarket('m', { conditionId, question: 'Who?' });
  const { pathname } = await renderApp(
    <PageFoot market={known} gameId={game.plan.gameId} controller={controller} />,
  );

  // Without a market nothing is asked, so nothing loads.
  act(() => controller.current?.open('rules'));
  await waitFor(() => expect(find('sports.game.rules.text')).toHaveTextContent(/^Rules are unavailable/));
  expect(find('sports.game.rules.question')).toBeUndefined();
  expect(find('sports.game.rules.retry')).toBeUndefined();

  fireEvent.click(screen.getByText('Pick'));
  await waitFor(() => expect(find('sports.game.rules.retry')).toBeDefined(), SLOW);
  expect(find('sports.game.rules.question')).toHaveTextContent('Who?');
  sandbox.faults.clear();
  fireEvent.click(find('sports.game.rules.retry') as HTMLElement);
  await waitFor(
    () => expect(find('sports.game.rules.text')).toHaveTextContent(market.event.description),
    SLOW,
  );

  act(() => controller.current?.open('talk'));
  await waitFor(() => expect(find('sports.game.links.header')).toHaveTextContent('Trader talk'));
  expect(find('sports.game.rules.text')).toBeUndefined();
  // The room opens once the sheet no longer covers it.
  await waitFor(() => expect(find('social.traderTalk.viewAll')).toBeDefined(), SLOW);
  fireEvent.click(find('social.traderTalk.viewAll') as HTMLElement);
  await waitFor(() => expect(decodeURIComponent(pathname())).toMatch(/^\/chat\/market:polymarket:/), SLOW);
  expect(find('sports.game.links.header')).toBeUndefined();
});

test('a press picks a side and opens its bet slip; a closed market says so; another game starts with nothing', async () => {
  const { sandbox } = await startTestApp();
  const found = allGames(sandbox).find((one) => one.league.id === 'nba' && isUpcoming(one, sandbox.now()));
  if (!found) throw new Error('No game is to come');
  const read = async () =>
    parse(HubGame, await (await fetch(`http://localhost/api/sports/games/${found.plan.gameId}`)).json());
  const game = await read();
  const [winner] = game.markets;
  const { pathname, rerender } = await renderApp(<GamePage game={game} isInFront />);
  const selected = () => {
    const { selectedMarket, selectedSide } = useGameTerminalStore.getState();
    return [selectedMarket?.id, selectedSide];
  };
  fireEvent.click(screen.getByTestId('sports.winner.away'));
  // The feed begins with the away team.
  expect([winner?.outcomes[0], selected()]).toEqual([game.awayTeam.name, [winner?.id, 'YES']]);
  await waitFor(() => expect(pathname()).toMatch(/^\/input-action\/prediction-buy\//));

  startGame(sandbox, game.gameId);
  endGame(sandbox, game.gameId);
  const ended = await read();
  rerender(<GamePage key="next" game={ended} isInFront />);
  expect(selected()).toEqual([undefined, 'YES']);
  fireEvent.click(screen.getByTestId('sports.winner.home'));
  expect(await screen.findByText('This market is closed.')).toBeInTheDocument();
});

test('a market that is decided while somebody looks on says that it is closed', async () => {
  const market = sportsMarket('late');
  const { pathname } = await renderApp(<GamePage game={hubGame({ markets: [market] })} isInFront />);
  const before = pathname();
  act(() => useSportsMarketPriceStore.getState().resolveTokens({ 'late-yes': 0, 'late-no': 1 }));
  const tile = screen.getByTestId('sports.winner.away');
  await waitFor(() => expect(tile).toHaveTextContent('100¢'));
  fireEvent.click(tile);
  expect(await screen.findByText('This market is closed.')).toBeInTheDocument();
  expect(pathname()).toBe(before);
});

test('once it is over, no combo takes a game, whatever its markets say', async () => {
  const comboEligibility: ComboEligibility = {
    state: 'eligible',
    catalogStatus: 'fresh',
    comboPositionIds: ['1', '2'],
    revision: '1',
    checkedAt: new Date().toISOString(),
  };
  const playing = hubGame({ live: true, markets: [sportsMarket('m', { comboEligibility })] });
  const { rerender } = await renderApp(<GamePage game={playing} isInFront />);
  expect(screen.getByText('Can go into a combo')).toBeVisible();
  rerender(<GamePage game={{ ...playing, live: false, period: 'Final' }} isInFront />);
  expect(screen.queryByText('Can go into a combo')).toBeNull();
  expect(screen.getByTestId('sports.winner.home')).not.toHaveAccessibleName(/combo/i);
});

test('a guest is told of a market that takes no orders, not asked to sign in for it', async () => {
  const market = sportsMarket('m', { acceptingOrders: false, bestAsk: null });
  await renderApp(<GamePage game={hubGame({ markets: [market] })} isInFront />, { user: 'guest' });
  fireEvent.click(screen.getByTestId('sports.winner.home'));
  expect(await screen.findByText('This market takes no orders right now.')).toBeInTheDocument();
  expect(screen.queryByText(/trade predictions/i)).toBeNull();
});
