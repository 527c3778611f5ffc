import type { ComboEligibility } from '@/core/predictions/unifiedRecords';
import { queryClient } from '@/core/query';
import { SPORTS_QUERY_KEYS } from '@/core/sports/data/sportsQueryKeys';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { hubGame, soccerGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import {
  getMoneylineOdds,
  getMoneylineOddsWithStore,
  getMoneylineOddsWithWS,
  resolveMoneylineMarkets,
} from '@/core/sports/moneyline';
import { findHomePlace, findTeams } from '@/core/sports/teamWords';
import { inEnglish } from '@/core/translate';
import { buildOutcomesFromMarkets } from '../terminal/chart/outcomes';
import { buildWinnerOutcomes } from '../terminal/winner/winnerOutcomes';
import { getSportsBetSlipOutcomeDisplayLabel, getSportsBetSlipOutcomeImageUri } from './betSlipDisplay';
import { buildGameTabs } from './gameTabs';
import { buildSportsPredictionBuy } from './openSportsBetSlip';
import {
  buildParsedOutcomeFromMarket,
  collectMoneylineTokenIds,
  collectSportsListTokenIds,
  getTokensForMarket,
} from './outcomeTokens';
import {
  getCompactTeamName,
  getMoneylineOutcome,
  getQuickBetMoneylineSelection,
  isSportsQuickBetComboEligible,
  type MoneylineSide,
} from './quickBet';

const SIDES = ['home', 'away', 'draw'] as const satisfies MoneylineSide[];
const basketball = (changes: Partial<SportsMarket> = {}) =>
  hubGame({ markets: [sportsMarket('m', changes)] });

test.each<[string, string, string[] | undefined, (string | undefined)[]]>([
  ['Arsenal', 'Chelsea', undefined, ['m0', 'm2', 'm1']],
  // "Étienne" holds the letters of "tie".
  ['AS Saint-Étienne', 'Paris FC', undefined, ['m0', 'm2', 'm1']],
  // One name stands in the other.
  ['Dundee', 'Dundee United', ['Will Dundee United win?', 'Will Dundee win?', 'Draw?'], ['m1', 'm0', 'm2']],
  ['Dundee United', 'Dundee', ['Will Dundee win?', 'Will Dundee United win?', 'Tie?'], ['m1', 'm0', 'm2']],
  // The home team's market is gone. A shared word must not sell its opponent.
  ['Real Madrid', 'Real Betis', ['Will it end in a draw?', 'Will Real Betis win?'], [undefined, 'm1', 'm0']],
  // All that is left of a market for each result.
  ['Arsenal', 'Chelsea', ['Will Chelsea win?'], [undefined, 'm0', undefined]],
  ['Arsenal', 'Chelsea', ['Will Arsenal win?'], ['m0', undefined, undefined]],
  ['Arsenal', 'Chelsea', ['Will it end in a draw?'], [undefined, undefined, 'm0']],
  // Only one name is written as the feed writes it.
  ['Wolverhampton', 'Spurs', ['Will Tottenham win?', 'Will Wolverhampton win?'], ['m1', 'm0', undefined]],
])('%s against %s: each result has its own market', (home, away, questions, ids) => {
  const game = soccerGame(home, away, questions);
  const { homeMarket, awayMarket, drawMarket } = resolveMoneylineMarkets(game);
  expect([homeMarket, awayMarket, drawMarket].map((market) => market?.id)).toEqual(ids);
  const bought = SIDES.map((side) => getQuickBetMoneylineSelection(game, side, 'Draw')?.market.id);
  expect(bought).toEqual(ids);
  expect(SIDES.map((side) => getMoneylineOutcome(game, side)?.tokenId)).toEqual(
    ids.map((id) => id && `${id}-yes`),
  );
});

test('a soccer game with one market left sells no draw as the other team', () => {
  const left = sportsMarket('m', { question: 'Will Arsenal win?', outcomes: ['Yes', 'No'] });
  const types = { soccer_exact_score: [sportsMarket('score')] };
  queryClient.setQueryData(SPORTS_QUERY_KEYS.home, { leagues: [{ id: 'listed', sport: 'soccer' }] });
  for (const [league, others] of [['epl'], ['listed'], ['new-league', types]] as const) {
    const game = { ...soccerGame('Arsenal', 'Chelsea'), league, markets: [left] };
    const alone = { ...game, marketsByType: { moneyline: [left], ...others } };
    const colors = { home: 'home', away: 'away', draw: 'draw', other: 'other' };
    const palette = { homeColor: 'home', awayColor: 'away', drawColor: 'draw' };
    expect(SIDES.map((side) => getQuickBetMoneylineSelection(alone, side, '')?.initialSide)).toEqual([
      'YES',
      undefined,
      undefined,
    ]);
    expect(SIDES.map((side) => getMoneylineOutcome(alone, side)?.tokenId)).toEqual([
      'm-yes',
      undefined,
      undefined,
    ]);
    expect(getMoneylineOdds(alone)).toEqual({ homePrice: 0.6, awayPrice: null, drawPrice: null });
    for (const shown of [
      buildWinnerOutcomes(alone, new Map(), colors, inEnglish),
      buildOutcomesFromMarkets(alone, null, inEnglish, palette),
    ]) {
      expect(shown.map(({ label, color }) => `${label} ${color}`)).toEqual(['Arsenal home']);
    }
  }
});

test('the away side of a basketball game is the other outcome of the one market', () => {
  const game = basketball();
  const away = getQuickBetMoneylineSelection(game, 'away', 'Draw');
  expect(away).toMatchObject({
    initialSide: 'NO',
    display: { marketLabel: 'Match Result', primaryLabel: 'Boston Celtics', imageUri: 'bos.png' },
  });
  expect(getMoneylineOutcome(game, 'away')).toMatchObject({ tokenId: 'm-no', side: 'NO', price: 0.4 });
  expect(getQuickBetMoneylineSelection(game, 'draw', 'Draw')).toBeNull();
  expect(getMoneylineOutcome(game, 'draw')).toBeNull();
  // Orders name the token by its place in the market, whatever side the modal opens on.
  expect(away && buildSportsPredictionBuy({ ...away, game })).toMatchObject({
    outcome: {
      label: 'Boston Celtics',
      oppositeLabel: 'Los Angeles Lakers',
      tokenId: 'm-no',
      outcomeIndex: 1,
    },
    side: 'YES',
    tokenId: 'm-no',
  });
});

test.each([
  ['by their full names', ['Boston Celtics', 'Los Angeles Lakers'], 'm-no'],
  ['by nicknames', ['Celtics', 'Lakers'], 'm-no'],
  ['by their letters', ['BOS', 'LAL'], 'm-no'],
  ['in the usual order', ['Lakers', 'Celtics'], 'm-yes'],
  ['by words that nobody knows', ['One', 'Other'], 'm-yes'],
])('a market may begin with either team: %s', (_, outcomes, home) => {
  const game = basketball({ outcomes, bestAsk: 0.55, bestBid: 0.5, oneDayPriceChange: 0.03 });
  const prices = home === 'm-yes' ? [0.55, 0.5] : [0.5, 0.55];
  expect(getMoneylineOutcome(game, 'home')?.tokenId).toBe(home);
  expect(getQuickBetMoneylineSelection(game, 'home', '')?.initialSide).toBe(home === 'm-yes' ? 'YES' : 'NO');
  expect(Object.values(getMoneylineOdds(game))).toEqual([...prices, null]);
  expect(getMoneylineOddsWithStore(game, { 'm-yes': 0.75 })).toMatchObject({
    homePrice: home === 'm-yes' ? 0.75 : 0.25,
  });
});

test.each([
  ['Miami', 'Miami (OH)', ['Miami (OH)', 'Miami']],
  ['Texas A&M', 'Texas', ['Texas', 'Texas A&M']],
  ['Inter Milan', 'AC Milan', ['Milan', 'Inter']],
  ['Juan Manuel Cerundolo', 'Francisco Cerundolo', ['F. Cerundolo', 'J. Cerundolo']],
  ['F. Cerundolo', 'J. Cerundolo', ['Juan Manuel Cerundolo', 'Francisco Cerundolo']],
])('%s against %s: a shared word does not turn the market round', (home, away, outcomes) => {
  const teams = { homeTeam: { id: 1, name: home }, awayTeam: { id: 2, name: away } };
  expect(findHomePlace(outcomes, teams)).toBe(1);
  expect(findHomePlace(outcomes.toReversed(), teams)).toBe(0);
});

test('where a market does not tell whose its outcomes are, each is sold by its own name', () => {
  const game = hubGame({
    homeTeam: { id: 1, name: 'Tottenham Hotspur', abbreviation: 'TOT', logo: 'tot.png' },
    awayTeam: { id: 2, name: 'Wolverhampton Wanderers', abbreviation: 'WOL', logo: 'wol.png' },
    markets: [sportsMarket('m', { question: 'Who wins?', outcomes: ['Wolves', 'Spurs'] })],
  });
  const colors = { home: '', away: '', draw: '', other: '' };
  const tiles = buildWinnerOutcomes(game, new Map(), colors, inEnglish);
  const sold = (['home', 'away'] as const).map((side, place) => {
    const bet = getQuickBetMoneylineSelection(game, side, 'Draw');
    const { label, tokenId } = getMoneylineOutcome(game, side) ?? {};
    const { label: slipLabel, tokenId: bought } =
      (bet && buildSportsPredictionBuy({ ...bet, game }))?.outcome ?? {};
    const { primaryLabel, imageUri } = bet?.display ?? {};
    return {
      names: [label, primaryLabel, slipLabel, tiles[place]?.label, tiles[place]?.code],
      tokens: [tokenId, bought],
      imageUri,
    };
  });
  expect(sold).toEqual([
    { names: Array(5).fill('Wolves'), tokens: ['m-yes', 'm-yes'], imageUri: null },
    { names: Array(5).fill('Spurs'), tokens: ['m-no', 'm-no'], imageUri: null },
  ]);
});

test('prices come from the book where there is one', () => {
  const odds = (changes: Partial<SportsMarket>) => Object.values(getMoneylineOdds(basketball(changes)));
  expect(odds({ bestBid: 0.5, bestAsk: 0.55 })).toEqual([0.55, 0.5, null]);
  expect(odds({ bestAsk: null })).toEqual([null, null, null]);
  expect(odds({ bestBid: 0.42 })).toEqual([null, 0.58, null]);
  expect(odds({})).toEqual([0.6, 0.4, null]);
  expect(odds({ outcomePrices: [0.6] })).toEqual([null, null, null]);

  const game = basketball({ bestAsk: 0.6 });
  expect(getMoneylineOddsWithWS(game, new Map([['m-yes', 0.75]]))).toEqual({
    homePrice: 0.75,
    awayPrice: 0.25,
    drawPrice: null,
  });
  const soccer = soccerGame('Arsenal', 'Chelsea');
  expect(getMoneylineOddsWithStore(soccer, { 'm1-yes': 0.2, 'm2-yes': null })).toEqual({
    homePrice: 0.6,
    awayPrice: null,
    drawPrice: 0.2,
  });
  expect(getMoneylineOddsWithStore(soccer)).toEqual(getMoneylineOdds(soccer));
});

test('a list watches both tokens of a two-way market, and the first of every other', () => {
  const games: HubGame[] = [basketball(), soccerGame('Arsenal', 'Chelsea'), hubGame()];
  expect(collectMoneylineTokenIds(games)).toEqual(['m-yes', 'm-no', 'm0-yes', 'm1-yes', 'm2-yes']);
  expect(collectSportsListTokenIds([{ game: games[0] }, {}, { game: games[0] }])).toEqual(['m-yes', 'm-no']);
  const single = sportsMarket('m', { clobTokenIds: ['one'] });
  expect([getTokensForMarket(single), buildParsedOutcomeFromMarket(single, 'YES')]).toEqual([null, null]);
});

test('a market that combos take says so for both of its sides', () => {
  const combo: ComboEligibility = {
    state: 'eligible',
    catalogStatus: 'fresh',
    comboPositionIds: ['a', 'b'],
    revision: 'r',
    checkedAt: 'c',
  };
  const game = basketball({ comboEligibility: combo });
  expect(getMoneylineOutcome(game, 'away')).toMatchObject({
    comboPositionId: 'b',
    comboSide: 'NO',
    comboOppositePositionId: 'a',
    comboCatalogRevision: 'r',
  });
  expect(SIDES.map((side) => isSportsQuickBetComboEligible(game, side, 'Draw'))).toEqual([true, true, false]);
  expect(isSportsQuickBetComboEligible(basketball(), 'home', 'Draw')).toBe(false);
});

test.each<[string, Partial<SportsMarket>, string[]]>([
  [
    'a spread',
    { sportsMarketType: 'spreads', line: -3.5 },
    ['Los Angeles Lakers -3.5', 'Boston Celtics +3.5'],
  ],
  ['a level spread', { sportsMarketType: 'spreads', line: 0 }, ['Los Angeles Lakers 0', 'Boston Celtics 0']],
  [
    'a quarter line',
    { question: 'Spread: Lakers (2.25)', sportsMarketType: undefined },
    ['Los Angeles Lakers +2.3', 'Boston Celtics -2.3'],
  ],
  [
    'a handicap',
    { question: 'Set Handicap: Lakers (-1.5) vs Celtics (+1.5)', sportsMarketType: 'tennis_set_handicap' },
    ['Los Angeles Lakers -1.5', 'Boston Celtics +1.5'],
  ],
  ['a total', { question: 'A vs. B: O/U 220.5', outcomes: ['Over', 'Under'] }, ['Over 220.5', 'Under 220.5']],
  // "U20" after a team is no total.
  ['a youth team', { question: 'Will Morocco U20 win on July 5?', outcomes: ['Yes', 'No'] }, ['Yes', 'No']],
])('the bet slip names %s', (_, changes, labels) => {
  const market = sportsMarket('m', changes);
  expect((['YES', 'NO'] as const).map((side) => getSportsBetSlipOutcomeDisplayLabel(market, side))).toEqual(
    labels,
  );
});

test('a fallback stands in for yes and no', () => {
  const market = sportsMarket('m', { outcomes: ['Yes', 'No'], sportsMarketType: 'spread', line: 7 });
  expect(getSportsBetSlipOutcomeDisplayLabel(market, 'YES', 'Lakers')).toBe('Lakers +7');
});

const texas = hubGame({
  homeTeam: { id: 1, name: 'Los Angeles', abbreviation: 'LA', logo: 'la.png' },
  awayTeam: { id: 2, name: 'Dallas', abbreviation: 'DAL', logo: 'dal.png' },
});
test.each([
  ['Dallas', ['away'], 'dal.png'],
  ['LA +3.5', ['home'], 'la.png'],
  ['DAL', ['away'], 'dal.png'],
  ['Los Angeles vs. Dallas', ['home', 'away'], 'la.png'],
  // The full name counts more.
  ['LA or Dallas', ['away', 'home'], 'dal.png'],
  ['Draw (Dallas)', ['away'], null],
  ['Total Goals', [], null],
])('"%s" names %j', (label, sides, crest) => {
  expect(findTeams(label, texas)).toEqual(sides);
  expect(getSportsBetSlipOutcomeImageUri(label, texas)).toBe(crest);
});

test('the answer "No" names no team', () => {
  const saints = hubGame({ awayTeam: { id: 2, name: 'New Orleans', abbreviation: 'NO' } });
  expect(findTeams('No', saints)).toEqual([]);
});

test.each([
  ['Manchester United FC', 'Man United'],
  ['Atlético de Madrid', 'Atlético'],
  ['RCD Mallorca', 'Mallorca'],
  ['Rayo Vallecano de Madrid SAD', 'Rayo Vallecano'],
  ['University of North Carolina', 'University'],
  ['Inter de São Paulo', 'Inter de São Paulo'],
])('%s is %s for short', (name, short) => expect(getCompactTeamName(name)).toBe(short));

test('a yes or no market opens on the side that was pressed, and keeps yes as its outcome', () => {
  const game = soccerGame('Arsenal', 'Chelsea');
  const [market] = game.markets as [SportsMarket];
  const buy = (changes: Partial<SportsMarket> = {}, limit?: { initialLimitPrice: number | null }) =>
    buildSportsPredictionBuy({ market: { ...market, ...changes }, game, initialSide: 'NO', ...limit });
  expect(buy({ outcomes: ['YES', 'NO'] })).toMatchObject({
    eventTitle: 'Arsenal vs Chelsea · Will Arsenal win?',
    outcome: { label: 'YES', tokenId: 'm0-yes', outcomeIndex: 0 },
    side: 'NO',
    tokenId: 'm0-no',
    comboSourceId: '7',
  });
  expect(buy({ question: 'Will arsenal beat CHELSEA?' })?.eventTitle).toBe('Will arsenal beat CHELSEA?');
  expect(buy({}, { initialLimitPrice: 0.42 })?.initialLimitPrice).toBe(0.42);
  expect(buy()).not.toHaveProperty('initialLimitPrice');
  for (const initialLimitPrice of [0, 1, Number.NaN, null]) expect(buy({}, { initialLimitPrice })).toBeNull();
  for (const changes of [
    { active: false },
    { closed: true },
    { archived: true },
    { acceptingOrders: false },
    { conditionId: '' },
    { outcomes: ['Yes'] },
    { clobTokenIds: ['m0-yes'] },
  ]) {
    expect([changes, buy(changes)]).toEqual([changes, null]);
  }
});

test('the tabs of a game hold every market', () => {
  const tabs = (league: string, types: string[]) =>
    buildGameTabs(Object.fromEntries(types.map((type) => [type, [sportsMarket(type)]])), league).map(
      ({ id, types: shown, count }) => [id, count, id === 'markets' ? '' : shown.join(' ')],
    );
  expect(tabs('nba', ['moneyline', 'blocks', 'spreads', 'assists', 'points'])).toEqual([
    ['markets', 2, ''],
    ['props', 3, 'points assists blocks'],
  ]);
  expect(tabs('xyz', ['moneyline', 'soccer_exact_score', 'fouls'])).toEqual([
    ['markets', 1, ''],
    ['score', 1, 'soccer_exact_score soccer_halftime_result'],
    ['more', 1, 'fouls'],
  ]);
});
