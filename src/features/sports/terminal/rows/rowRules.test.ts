import type { SportsMarket } from '@/core/sports/hubGame';
import { hubGame, soccerGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { buildTerminalMarketSections } from '../sections';
import { getInitialExactScore, readScoreline } from './exactScores';
import { buildLineEntries, findEvenLine, sortLineEntries } from './lineEntries';
import { getMarketSectionInfo } from './sectionInfo';
import {
  getMarketTeamScope,
  getMarketTitle,
  getSelectorGroups,
  getTeamTotalMarketLabel,
  isTeamTotalsMarket,
} from './teamScope';

const game = hubGame({
  league: 'epl',
  homeTeam: { id: 1, name: 'Tottenham', abbreviation: 'TOT' },
  awayTeam: { id: 2, name: 'Arsenal', abbreviation: 'ARS' },
});
const market = (changes: Partial<SportsMarket>) =>
  sportsMarket('m', { sportsMarketType: 'totals', outcomes: ['Over', 'Under'], ...changes });

test.each<[string, Partial<SportsMarket>, string | undefined, boolean]>([
  // "Total" is not Tottenham.
  ['the game’s total', { question: 'Tottenham vs. Arsenal: Total Goals O/U 2.5' }, undefined, false],
  ['one team’s total', { question: 'Tottenham vs. Arsenal: ARS O/U 1.5' }, 'away', true],
  ['both teams', { question: 'Will Tottenham and Arsenal total 3?' }, undefined, false],
  ['its type', { sportsMarketType: 'soccer_away_team_totals', question: 'Tottenham?' }, 'away', true],
  ['its slug', { slug: 'epl-team-total-home-1-5', question: 'O/U 1.5' }, 'home', true],
  ['a type without a team', { sportsMarketType: 'team_totals', question: 'Who?' }, undefined, true],
  ['another question', { question: 'Will Arsenal lead?' }, 'away', false],
])('the team of a market is told by %s', (_, changes, side, isTeamTotal) => {
  expect(getMarketTeamScope(market(changes), game)?.id).toBe(side);
  expect(isTeamTotalsMarket(market(changes), game)).toBe(isTeamTotal);
});

test.each([
  ['Dundee United FC', 'Dundee', 'Dundee United', 'Dundee'],
  ['Atlético Nacional S.A.', 'Nacional', 'Atletico Nacional', 'Nacional'],
  ['Inter Milan', 'AC Milan', 'Inter', 'Milan'],
  ['1. FC Köln', 'Mainz 05', 'Koln', 'Mainz'],
])('%s against %s: the totals of "%s" and "%s" are their own', (home, away, first, second) => {
  const clubs = soccerGame(home, away);
  const totals = [first, second].map((name) =>
    sportsMarket(name, {
      sportsMarketType: 'soccer_team_totals',
      question: `${first} vs. ${second}: ${name} O/U 1.5`,
      outcomes: ['Over', 'Under'],
    }),
  );
  const [section] = buildTerminalMarketSections(totals, clubs);
  const groups = section ? getSelectorGroups(section, clubs) : [];
  expect(groups.map(({ id, items }) => [id, ...items.map((item) => item.id)])).toEqual([
    ['home', first],
    ['away', second],
  ]);
});

test('red cards are not the Red Bulls’ goals', () => {
  const cards = market({ sportsMarketType: 'total_cards', question: 'Red Cards O/U 0.5' });
  expect(isTeamTotalsMarket(cards, soccerGame('Red Bull Salzburg', 'Rapid Wien'))).toBe(false);
});

test('a team’s total is titled with team, half and line', () => {
  const titleOf = (changes: Partial<SportsMarket>) => getMarketTitle(market(changes), game, 'Total');
  const home = { sportsMarketType: 'soccer_home_team_totals', question: 'Goals?' };
  expect(titleOf({ ...home, line: 1.5 })).toBe('Tottenham team total O/U +1.5');
  expect(titleOf(home)).toBe('Tottenham team total');
  expect(titleOf({ sportsMarketType: 'team_totals', question: 'Goals?', line: 2 })).toBe('Goals?');
  expect(titleOf({ sportsMarketType: 'team_totals', question: '', line: 2 })).toBe('Total O/U +2');
  expect(titleOf({ question: 'Tottenham vs. Arsenal: O/U 2.5' })).toBe('Tottenham vs. Arsenal: O/U 2.5');
  const half = market({ sportsMarketType: 'soccer_first_half_team_totals', question: 'X: Arsenal O/U 0.5' });
  expect(getTeamTotalMarketLabel(half, game, 'Total')).toBe('Arsenal 1st half team total');
});

test('lines are grouped by team where they are about one', () => {
  const build = (questions: string[], type: string) => {
    const markets = questions.map((question, index) =>
      sportsMarket(`m${index}`, { question, sportsMarketType: type }),
    );
    const [section] = buildTerminalMarketSections(markets, game);
    return section
      ? getSelectorGroups(section, game).map(({ id, title, items }) => [id, title, items.length])
      : [];
  };
  const questions = ['X: Arsenal O/U 1.5', 'X: Tottenham O/U 1.5', 'X: Arsenal O/U 0.5'];
  expect(build(questions, 'soccer_team_totals')).toEqual([
    ['home', 'Tottenham', 1],
    ['away', 'Arsenal', 2],
  ]);
  expect(build(['O/U 1.5', 'O/U 2.5'], 'totals')).toEqual([['lines', undefined, 2]]);
  expect(build(['O/U 1.5'], 'totals')).toEqual([]);
});

const toItems = (markets: SportsMarket[]) =>
  markets.map((item) => ({ type: 'market' as const, id: item.id, market: item }));
const spread = (id: string, line: number, names = ['Tottenham', 'Arsenal']) =>
  sportsMarket(id, { sportsMarketType: 'spreads', line, outcomes: names, question: `Spread: ${names[0]}` });

test('two teams with one line are two bets; the same bet comes once', () => {
  const away = ['Arsenal', 'Tottenham'];
  const entries = buildLineEntries(
    toItems([spread('a', -1.5), spread('b', -1.5, away), spread('c', -1.5), spread('d', 2.25)]),
  );
  expect(entries.map(({ label, options }) => [label, ...options.map((option) => option.label)])).toEqual([
    ['-1.5', 'Tottenham -1.5', 'Arsenal +1.5'],
    ['-1.5', 'Arsenal -1.5', 'Tottenham +1.5'],
    ['2.3', 'Tottenham +2.3', 'Arsenal -2.3'],
  ]);
  expect(new Set(entries.map(({ key }) => key)).size).toBe(3);
  expect(sortLineEntries(entries, game).map(({ options }) => options[0].market.id)).toEqual(['a', 'b', 'd']);
});

test('totals go from low to high, whatever their outcomes are called', () => {
  const total = (line: number, ...outcomes: string[]) =>
    sportsMarket(`${line}`, { sportsMarketType: 'totals', line, outcomes });
  const markets = [
    total(2.5, 'Over', 'Under'),
    total(3.5, 'Under', 'Over'),
    total(1.5, 'Over 1.5', 'Under 1.5'),
  ];
  const entries = sortLineEntries(buildLineEntries(toItems(markets)), game);
  expect(entries.map(({ label }) => label)).toEqual(['1.5', '2.5', '3.5']);
});

test('a line without a number has its place, and one with a single winner a single side', () => {
  const markets = [
    market({ id: 'a', question: 'Some?' }),
    market({ id: 'b', question: 'More?', negRisk: true }),
    market({ id: 'c', line: 3, outcomePrices: [0.45, 0.55] }),
  ];
  const entries = buildLineEntries(toItems(markets));
  expect(entries.map(({ key, options }) => [key, options.length])).toEqual([
    ['1', 2],
    ['2', 1],
    ['3', 2],
  ]);
  expect(findEvenLine(entries)?.key).toBe('3');
});

test.each([
  ['1-0', ['0-0', '1-0'], { home: 1, away: 0 }],
  ['2-2', ['1-1', '0-0'], { home: 0, away: 0 }],
  [null, ['2-0', '1 – 1', '0-2', 'Any other'], { home: 0, away: 2 }],
  [null, ['Any other'], undefined],
])('at %s with %j to buy, the picker starts at %j', (score, offered, start) => {
  const markets = offered.map((text) => sportsMarket(text, { question: `Exact Score: ${text}` }));
  const current = score && readScoreline({ question: score });
  expect(getInitialExactScore(markets, { score: current || null })).toEqual(start);
});

test('a tennis score is no final score', () => {
  const markets = ['1-0', '0-0'].map((question) => sportsMarket(question, { question }));
  const score = { home: 1, away: 0, kind: 'tennis' };
  expect(getInitialExactScore(markets, { score })).toEqual({ home: 0, away: 0 });
});

test.each([
  ['first_half_spreads', 'How spread works'],
  ['soccer_home_team_totals', 'How team totals work'],
  ['totals', 'How totals work'],
  ['second_half_totals', 'How totals work'],
  ['soccer_exact_score', 'How exact score works'],
  ['moneyline', undefined],
  // They count something else than the score.
  ['total_corners', undefined],
  ['total_cards', undefined],
  ['tennis_first_set_totals', undefined],
  ['totals-set-2', undefined],
  ['totals', undefined, 'atp'],
  ['totals', undefined, 'ufc'],
])('the section %s is explained by "%s"', (id, help, league = 'epl') => {
  expect(getMarketSectionInfo({ id }, { ...game, league })?.title).toBe(help);
});
