import { hubGame } from '@/core/sports/hubGame.fixture';
import { isOnlyTeams, outcomeColor, sortGameOutcomes } from './gameOutcomes';
import { getShareCardSports } from './shareCardSports';
import { findGameOf } from './useShareCardSports';

test.each([
  ['NFL', 'american-football', 'NFL'],
  ['fifwc', 'soccer', 'World Cup'],
  ['Brasileirão', 'soccer', 'BRASILEIRÃO'],
  ['nba', undefined, 'NBA'],
])('a game of the league %s', (code, sportType, league) => {
  expect(getShareCardSports(hubGame({ league: code }))).toMatchObject({ gameId: '7', sportType, league });
});

test('half a game is none', () => {
  const { awayTeam } = hubGame();
  expect(getShareCardSports(null)).toBeUndefined();
  expect(getShareCardSports(hubGame({ gameId: '' }))).toBeUndefined();
  expect(getShareCardSports(hubGame({ awayTeam: { ...awayTeam, name: ' ' } }))).toBeUndefined();
});

const ROUND = { asset: 'Bitcoin', direction: 'Up', roundLabel: 'June 5' } as const;

test.each([
  ['a bare slug', { predictionEventId: 'final' }, { eventId: 'polymarket:final' }],
  ['a whole id', { predictionEventId: 'kalshi:final' }, { eventId: 'kalshi:final' }],
  ['only a link', { route: { type: 'prediction', slug: 'final' } }, { eventId: 'polymarket:final' }],
  ['a game', { sportsGameId: ' 7 ', predictionEventId: 'final' }, { gameId: '7' }],
  ['a link to a game', { route: { type: 'sportsGame', gameId: '7' } }, { gameId: '7' }],
  ['a round', { predictionEventId: 'btc', upOrDown: ROUND }, {}],
  ['the exchange', { sportsGameId: '7', route: { type: 'hip4', eventId: 'x' } }, {}],
  ['an event of the exchange', { sportsGameId: '7', predictionEventId: 'hyperliquid:x' }, {}],
  ['a market of its own', { kind: 'market-signal', predictionEventId: 'final' }, {}],
  ['a shared game', { kind: 'market-signal', sportsGameId: '7' }, { gameId: '7' }],
] as const)('what is asked for a card that names %s', (_, card, asked) => {
  expect(findGameOf({ kind: 'prediction-trade', ...card })).toEqual(asked);
});

describe('the outcomes of a game', () => {
  const game = {
    homeTeam: { id: 1, name: 'Arsenal', color: 'ef0107' },
    awayTeam: { id: 2, name: 'Chelsea', color: ' #034694 ' },
  };
  const order = (...outcomes: [label: string, probability: number][]) =>
    sortGameOutcomes(
      outcomes.map(([label, probability]) => ({ label, probability })),
      game,
    ).map(({ label }) => label);

  test('home, draw and away keep their places; others follow by their chance', () => {
    expect(order(['Chelsea', 0.5], ['Draw (Arsenal? no)', 0.1], ['DRAW', 0.3], ['Arsenal FC', 0.2])).toEqual([
      'Arsenal FC',
      'Draw (Arsenal? no)',
      'DRAW',
      'Chelsea',
    ]);
    expect(order(['No', 0.3], ['Yes', 0.7])).toEqual(['Yes', 'No']);
  });

  test('each team is told from one with a longer name, and known by a part of its own', () => {
    const named = (home: string, away: string) => ({
      homeTeam: { id: 1, name: home, color: '111111' },
      awayTeam: { id: 2, name: away, color: '222222' },
    });
    for (const [sports, labels] of [
      [named('Dundee', 'Dundee United'), ['Dundee', 'Dundee United']],
      [named('Los Angeles Lakers', 'Boston Celtics'), ['Lakers', 'Celtics']],
    ] as const) {
      const outcomes = labels.map((label, index) => ({ label, probability: index }));
      expect(sortGameOutcomes(outcomes.toReversed(), sports).map(({ label }) => label)).toEqual(labels);
      expect(labels.map((label) => outcomeColor(label, 1, 3, sports))).toEqual(['#111111', '#222222']);
    }
  });

  test('a title that only names both teams is told from a question', () => {
    const titles = ['Arsenal vs. Chelsea', 'Chelsea at Arsenal', 'Will Arsenal beat Chelsea?', 'Arsenal'];
    expect(titles.map((title) => isOnlyTeams(title, game))).toEqual([true, true, false, false]);
  });

  test('teams have their own colours, and unnamed outcomes those of the sides that they stand at', () => {
    const colors = ['Draw', 'chelsea win', 'Arsenal', 'a', 'b', 'c', 'd'].map((label, index) =>
      outcomeColor(label, index - 3, 4, game),
    );
    const [home, away, neutral] = ['#ef0107', '#034694', '#85878C'];
    expect(colors).toEqual([neutral, away, home, home, neutral, neutral, away]);
    const unknown = { ...game, homeTeam: { id: 1, name: 'Brazil', color: 'green' } };
    expect(outcomeColor('Brazil', 0, 2, unknown)).toMatch(/^#[0-9A-F]{6}$/i);
  });
});
