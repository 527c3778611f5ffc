import { givePosition } from '@sandbox/testing/givePosition.ts';
import { allGames, isUpcoming } from '@sandbox/world/markets/scoreboard.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { parse } from 'valibot';
import { usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { HubGame } from '@/core/sports/hubGame';
import { hubGame, soccerGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { usePositionsPriceStore } from '@/features/positions/prices/positionPrices';
import { getCompactTeamName } from '../../markets/quickBet';
import { GamePositionsBanner } from '../GamePositionsBanner';
import { describeHeldPick } from './heldPick';
import { describeHeldPnl, formatHeldShares } from './useHeldPicks';

test('what is held of a soccer game reads like what was bought, with the portfolio’s figures', async () => {
  const { sandbox, person } = await startTestApp();
  const found = allGames(sandbox).find((one) => one.league.id === 'epl' && isUpcoming(one, sandbox.now()));
  if (!found) throw new Error('No game is to come');
  const game = parse(
    HubGame,
    await (await fetch(`http://localhost/api/sports/games/${found.plan.gameId}`)).json(),
  );
  const [home, away] = [game.homeTeam.name, game.awayTeam.name];
  const markets = found.events.flatMap((event) => event.markets);
  const buy = (asks: (question: string) => boolean, outcome: 0 | 1, shares = 10) => {
    const market = markets.find(({ question }) => asks(question));
    if (!market) throw new Error('No such market');
    return givePosition(sandbox, person.id, { market, outcome, shares, price: 0.4 });
  };
  const draw = buy((question) => question === `Will ${home} vs. ${away} end in a draw?`, 0, 2.5);
  buy((question) => question.startsWith(`Will ${home}`), 0);
  buy((question) => question === `Spread: ${home} (-1.5)`, 1);
  buy((question) => question.endsWith(`: ${away} O/U 1.5`), 1);
  buy((question) => question.startsWith('Exact Score') && question.includes(' 2 - 1 '), 0);
  givePosition(sandbox, person.id);

  const conditionIds = game.markets.map(({ conditionId }) => conditionId);
  const { rerender } = await renderApp(<GamePositionsBanner conditionIds={conditionIds} game={game} />);
  const rows = await screen.findAllByTestId('sports.game.positionRow', {}, { timeout: 10_000 });
  // A crest without a picture shows letters.
  const read = () =>
    rows
      .map((row) => [...row.querySelectorAll(':scope > :not([aria-hidden])')])
      .map((parts) => parts.map(({ textContent }) => textContent).join(''));
  // The record of a position may lack what it cost, or its price.
  const figures = (shares: number) =>
    `${shares} sh · avg (40¢|—) → now (\\d+¢[+−]\\$\\d+\\.\\d\\d|(\\d+¢|—)—)$`;
  expect(read()).toHaveLength(5);
  expect(read()).toEqual(
    expect.arrayContaining(
      [
        `^(2-1 · Exact Score|Exact Score: .+)${figures(10)}`,
        `^(${home}|${getCompactTeamName(home)}) to win${figures(10)}`,
        `^Draw${figures(2.5)}`,
        `^${away} \\+1\\.5 · Spreads${figures(10)}`,
        `^Under · ${away} O/U 1\\.5${figures(10)}`,
      ].map((text) => expect.stringMatching(text)),
    ),
  );

  // The price that a sale would bring, as in every list of positions.
  const { updatePrices } = usePositionsPriceStore.getState();
  act(() => updatePrices([[draw.tokenId, { bestBid: '0.9', bestAsk: '0.95' }]]));
  expect(read().find((text) => text.startsWith('Draw'))).toMatch(/now 90¢(\+\$1\.25|—)$/);

  act(() => usePortfolioStore.getState().toggleBalanceVisibility());
  expect(screen.getByTestId('sports.game.positions')).not.toHaveTextContent('$');
  rerender(<GamePositionsBanner conditionIds={conditionIds} game={game} presentation="list" />);
  fireEvent.click(await screen.findByTestId('sports.game.positions.toggle'));
  expect(screen.getAllByTestId('sports.game.positionRow')).toHaveLength(5);
  rerender(<GamePositionsBanner conditionIds={[]} game={game} />);
  await waitFor(() => expect(screen.queryByTestId('sports.game.positions')).toBeNull());
});

const t = (_key: string, english: unknown, values: { team?: string } = {}) =>
  String(english).replace('{{team}}', String(values.team));
const arsenal = soccerGame('Arsenal FC', 'Chelsea');
const game = {
  ...arsenal,
  markets: [
    ...arsenal.markets,
    sportsMarket('btts', {
      question: 'Arsenal FC vs. Chelsea: Both Teams to Score',
      groupItemTitle: 'Both Teams to Score',
      sportsMarketType: 'both_teams_to_score',
      outcomes: ['Yes', 'No'],
    }),
    sportsMarket('half', {
      question: '1st Half Winner: Arsenal FC vs. Chelsea',
      sportsMarketType: 'first_half_moneyline',
      outcomes: ['Arsenal FC', 'Chelsea'],
    }),
  ],
};

test.each([
  // The outcome counts before the title, which names both teams.
  ['0xhalf', 'Chelsea', 'Chelsea', 'First Half Moneyline', 'Chelsea'],
  ['0xm0', ' arsenal ', 'Arsenal to win', undefined, 'Arsenal FC'],
  ['0xm2', 'Yes', 'Chelsea to win', undefined, 'Chelsea'],
  ['0xm2', 'No', 'No', 'Chelsea', 'Chelsea'],
  ['0xm1', 'Yes', 'Draw', undefined, undefined],
  ['0xbtts', 'No', 'No', 'Both Teams to Score', undefined],
  ['0xelse', 'Maybe', 'Maybe', undefined, undefined],
  ['0xelse', undefined, 'Position', undefined, undefined],
])('%s, %s is called "%s"', (conditionId, outcome, title, about, team) => {
  const pick = describeHeldPick({ conditionId, outcome }, game, t);
  expect([pick.title, pick.about, pick.team?.name]).toEqual([title, about, team]);
});

test('a team is known by whatever its market calls it', () => {
  const market = sportsMarket('m', { outcomes: ['Celtics', 'Lakers'] });
  const pick = describeHeldPick({ conditionId: '0xm', outcome: 'Lakers' }, hubGame({ markets: [market] }), t);
  expect([pick.title, pick.team?.abbreviation]).toEqual(['Los Angeles Lakers to win', 'LAL']);
});

test('figures keep their signs and digits', () => {
  expect([0, -1.5, -0.001, undefined].map((pnl) => describeHeldPnl(pnl))).toEqual([
    { pnl: '+$0.00', isUp: true },
    { pnl: '−$1.50', isUp: false },
    { pnl: '+$0.00', isUp: true },
    { pnl: '—' },
  ]);
  expect([3, 1609.51, undefined].map(formatHeldShares)).toEqual(['3', '1,609.5', '—']);
});
