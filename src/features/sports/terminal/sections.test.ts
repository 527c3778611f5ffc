import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { hubGame, soccerGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import {
  buildTerminalMarketSections,
  formatSportsBuyPrice,
  getCurrentTennisSet,
  getMarketSetNumber,
  getNegRiskMoneylineLabel,
} from './sections';
import { useGameTerminalStore } from './terminalStore';

const t = (_key: string, english: unknown) => String(english);
const market = (id: string, sportsMarketType: string | undefined, changes: Partial<SportsMarket> = {}) =>
  sportsMarket(id, { sportsMarketType, question: id, ...changes });
const sectionsOf = (markets: readonly SportsMarket[], game: HubGame = hubGame()) =>
  buildTerminalMarketSections(markets, game);

test('markets of one kind stand together under one heading, whatever the feed calls the kind', () => {
  const sections = sectionsOf([
    market('a', 'spreads'),
    market('b', undefined),
    market('c', 'spread'),
    market('d', 'total_goals'),
    market('e', 'totals'),
    market('f', 'soccer_first_to_score'),
    market('g', 'totals', { question: 'Set 2 O/U 9.5' }),
    market('h', 'tennis_first_set_winner'),
  ]);
  expect(sections.map(({ id, title, count, usesSelector }) => [id, title, count, usesSelector])).toEqual([
    ['spread', 'Spread', 2, true],
    ['other', 'Other', 1, false],
    ['totals', 'Total', 2, true],
    ['soccer_first_to_score', 'First To Score', 1, false],
    ['totals-set-2', 'Total · Set 2', 1, false],
    ['tennis_first_set_winner', 'Tennis Set 1 Winner', 1, false],
  ]);
  expect(sections[1]?.selectorItems).toEqual([]);
});

test('home, draw and away share a row where the first of them stands, but only when all are there', () => {
  const game = soccerGame('Arsenal', 'Chelsea');
  const [home, draw, away] = game.markets;
  if (!home || !draw || !away) throw new Error('A soccer game has three results');
  const extra = market('x', 'moneyline');
  const [section] = sectionsOf([extra, away, home, draw], game);
  expect(section?.count).toBe(4);
  expect(section?.items.map(({ id }) => id)).toEqual(['x', 'three-way-m0-m1-m2']);
  expect(sectionsOf([home, away], game)[0]?.items.map(({ type }) => type)).toEqual(['market', 'market']);
});

test.each([
  ['tennis_first_set_winner', 'Who wins?', 1],
  ['totals', 'Set 2: O/U 9.5', 2],
  ['totals', 'set3 total', 3],
  ['totals', 'Reset 2', null],
  ['totals', 'Set 0', null],
])('a market of type %s that asks "%s" is about set %p', (type, question, set) => {
  expect(getMarketSetNumber(market('m', type, { question }))).toBe(set);
});

test('finished sets come last, and only while the game is played in sets', () => {
  const markets = [1, 2, 3].map((set) => market(`s${set}`, 'totals', { question: `Set ${set} O/U 9.5` }));
  const idsIn = (period: string | undefined, live = true) =>
    sectionsOf(markets, hubGame({ live, period })).map(({ id }) => id.slice(-1));
  expect(idsIn('Set 3')).toEqual(['3', '1', '2']);
  expect(idsIn('S2 - 4:30')).toEqual(['2', '3', '1']);
  expect(idsIn('Set 3', false)).toEqual(['1', '2', '3']);
  expect(idsIn('2nd Half')).toEqual(['1', '2', '3']);
  expect(getCurrentTennisSet(hubGame({ live: true }))).toBeNull();
});

test.each([
  // One name stands in the other.
  ['Dundee', 'Dundee United', undefined, ['Dundee', 'Draw', 'Dundee United']],
  ['Dundee United', 'Dundee', undefined, ['Dundee United', 'Draw', 'Dundee']],
  ['Arsenal', 'Chelsea', ['Will someone else win on 1 May?'], ['someone else']],
  // A question that names both says before "win" whom it is about.
  ['Arsenal', 'Chelsea', ['Will Chelsea win against Arsenal?'], ['Chelsea']],
])('%s against %s: each winner market is called by its team', (home, away, questions, labels) => {
  const game = soccerGame(home, away, questions);
  expect(game.markets.map((winner) => getNegRiskMoneylineLabel(winner, game, t))).toEqual(labels);
});

test.each([
  [null, '--'],
  [Number.NaN, '--'],
  [0, '0¢'],
  [0.004, '<1¢'],
  [0.505, '51¢'],
  [0.57, '57¢'],
  [0.995, '>99¢'],
  [1, '100¢'],
])('a share for %p reads %s', (price, text) => {
  expect(formatSportsBuyPrice(price)).toBe(text);
});

test('a cleared selection keeps the tab and the interval', () => {
  const store = useGameTerminalStore.getState;
  store().selectMarket(sportsMarket('m'));
  store().setSelectedSide('NO');
  store().setBetAmount('25');
  store().toggleChart();
  store().setChartMarket('m');
  store().setChartInterval('1h');
  store().setActiveMarketTab('halves');
  store().clearSelection();
  expect(store()).toMatchObject({
    selectedMarket: null,
    selectedSide: 'YES',
    betAmount: '',
    isChartExpanded: false,
    chartMarketId: null,
    chartInterval: '1h',
    activeMarketTab: 'halves',
  });
});
