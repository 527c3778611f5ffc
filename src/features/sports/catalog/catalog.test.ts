/*
 * Checks the pure functions behind the catalog: ordering of sports and leagues, building of
 * competition items, filters, search, titles, and finally the page model that joins them. Small
 * factories make the backend entries, and one shared fixture of soccer and tennis serves the tests
 * of the popular list, the full catalog and the titles. The ids are chosen to fall inside or
 * outside the app's own tables, since that decides the order and the curated mark.
 */
import type { LeagueEntry, SportEntry } from '@/core/sports/data/sportsViews';
import {
  competitionMatchesFilter,
  competitionMatchesSearch,
  getSportFilterOptions,
} from './competitionFilters';
import {
  buildCatalogCompetitions,
  buildPopularCompetitions,
  type CompetitionItem,
  getOrderedLeagueIdsForSport,
  getPopularSectionTitle,
  getSortedSports,
  getSportsDiscoveryShortcuts,
  getSportsLeaguesBrowserTitle,
  toCompetitionItem,
} from './competitions';
import { buildLeaguesBrowser } from './leaguesBrowser';

/**
 * The name is "The " plus the id, so an expected name shows whether it came from the backend entry
 * or from the fallback table: "The soccer" against "Hockey".
 */
const sport = (id: string, ...leagues: string[]): SportEntry => ({ id, name: `The ${id}`, leagues });
const league = (id: string, marketCount?: number, name = id): LeagueEntry => ({ id, name, marketCount });
const idsOf = (items: readonly { id: string }[]) => items.map(({ id }) => id);

test('sports come in the order in which people know them', () => {
  const sorted = getSortedSports([sport('chess', 'wcc'), sport('tennis', 'atp', 'wta')]);
  // Chess is in neither the preferred order nor the fallback table, so it comes last and has no
  // color.
  expect(sorted.at(-1)).toMatchObject({ id: 'chess', leagueCount: 1, color: undefined, isFallback: false });
  expect(sorted.find(({ id }) => id === 'tennis')).toMatchObject({ name: 'The tennis', leagueCount: 2 });
  expect(getSortedSports([]).every(({ isFallback }) => isFallback)).toBe(true);
  const sports = ['tennis', ' Soccer', 'chess', 'hockey'].map((id) => sport(id));
  // The id " Soccer" is matched after trimming and lowercasing but returned as it came. Chess is
  // no shortcut, and the limit of 2 cuts off hockey.
  expect(idsOf(getSportsDiscoveryShortcuts(sports, 2))).toEqual([' Soccer', 'tennis']);
});

test('a sport’s known leagues lead, the others keep their order', () => {
  // The soccer table has 16 ids, so unknown leagues are placed at 16 plus their index. The second
  // "xyz" overwrites the first and gets 16 + 4 = 20, behind "abc" with 16 + 2 = 18.
  expect(getOrderedLeagueIdsForSport(' Soccer ', ['xyz', 'lal', 'abc', 'EPL', 'xyz'])).toEqual([
    'EPL',
    'lal',
    'abc',
    'xyz',
  ]);
});

test.each([
  [undefined, 'Open markets', 0],
  [1, '1 market', 1],
  [12, '12 markets', 12],
])('a competition with %p markets reads "%s"', (marketCount, subtitle, count) => {
  const item = toCompetitionItem({ leagueId: 'xyz', backend: { marketCount, sport: 'chess' } });
  expect(item).toMatchObject({ subtitle, marketCount: count, sportId: 'chess', isCurated: false });
});

test('the World Cup has one name', () => {
  expect(toCompetitionItem({ leagueId: ' FIFWC ', backend: { name: 'FIFA 26' } }).title).toBe('World Cup');
});

/**
 * "b" and "a" tie at 5 markets with "b" listed first, which separates the two tie rules below.
 * "atp" has no lookup entry and so counts as 0 markets.
 */
const world = {
  sports: [sport('soccer', 'epl', 'b', 'a', 'busy'), sport('tennis', 'atp', 'itf')],
  leagueLookup: new Map(
    [league('epl', 3), league('a', 5), league('b', 5), league('busy', 40), league('itf', 90)].map((entry) => [
      entry.id,
      entry,
    ]),
  ),
};

test('popular is the app’s own choice, then what has the most markets', () => {
  const popular = buildPopularCompetitions({ ...world, cap: 3 });
  // Curated leagues alone fill the cap of 3, so even "itf" with 90 markets does not get in.
  expect(popular.map(({ isCurated }) => isCurated)).toEqual([true, true, true]);
  const soccer = buildPopularCompetitions({ ...world, selectedSportId: 'soccer', cap: 99 });
  // The tie at 5 keeps the order of the sport's listing here, "b" before "a".
  expect(idsOf(soccer.filter(({ isCurated }) => !isCurated))).toEqual(['busy', 'b', 'a']);
  expect(idsOf(soccer)).not.toContain('itf');
});

test('the catalog lists every league once, those with the most markets first', () => {
  const all = buildCatalogCompetitions({ ...world, selectedSportId: 'all' });
  // The full catalog ignores curation when it sorts and breaks the tie at 5 by title, so "a" comes
  // before "b" and the curated "epl" with 3 markets follows them.
  expect(idsOf(all).slice(0, 5)).toEqual(['itf', 'busy', 'a', 'b', 'epl']);
  expect(new Set(idsOf(all)).size).toBe(all.length);
  expect(all.find(({ id }) => id === 'epl')?.isCurated).toBe(true);
  // No sport lists "cup"; just its own lookup entry ties it to tennis, so it can be found in no
  // other way.
  const leagueLookup = new Map(world.leagueLookup).set('cup', { ...league('cup', 1), sport: 'tennis' });
  const tennis = buildCatalogCompetitions({ ...world, leagueLookup, selectedSportId: 'tennis' });
  expect(idsOf(tennis)).toEqual(expect.arrayContaining(['itf', 'atp', 'cup']));
  expect(idsOf(tennis)).not.toContain('epl');
});

/**
 * The base item is not curated and has 0 markets, so a case passes a filter through its changes or
 * its context alone.
 */
const competition = (changes: Partial<CompetitionItem>): CompetitionItem => ({
  ...toCompetitionItem({ leagueId: 'xyz', sportId: 'soccer' }),
  ...changes,
});

// Number ids match their text form, 7 and "7". An item's curated mark outweighs an empty popular
// list, "Brazil" overrules "Serie A" for Europe, and an unknown filter hides nothing.
test.each([
  ['popular', { leagueId: 'epl' }, {}, true],
  ['popular', { leagueId: 'epl' }, { popularLeagueIds: [7] }, false],
  ['popular', { leagueId: '7' }, { popularLeagueIds: [7] }, true],
  ['popular', { isCurated: true }, { popularLeagueIds: [] }, true],
  ['favorites', {}, {}, false],
  ['favorites', {}, { favoriteLeagueIds: ['xyz'] }, true],
  ['active', { marketCount: 0 }, {}, false],
  ['europe', { title: 'Serie A' }, {}, true],
  ['europe', { title: 'Brazil Serie A' }, {}, false],
  ['americas', { title: 'Brazil Serie A' }, {}, true],
  ['international', { title: 'Nations League' }, {}, true],
  ['women', { title: 'Women’s Super League' }, {}, true],
  ['nonsense', {}, {}, true],
] as const)('the filter "%s" on %j with %j: %p', (filterId, item, context, isShown) => {
  expect(competitionMatchesFilter(competition(item), filterId, context)).toBe(isShown);
});

test('the search looks at names, ids and market counts', () => {
  const [one, many] = [competition({ subtitle: '1 market' }), competition({ subtitle: '12 markets' })];
  expect([one, many].map((item) => competitionMatchesSearch(item, 'market'))).toEqual([true, true]);
  // The query must be contained in one field, and "1 market" does not contain "markets".
  expect([one, many].map((item) => competitionMatchesSearch(item, 'markets'))).toEqual([false, true]);
  expect(competitionMatchesSearch(competition({ leagueId: 'epl' }), '  EPL ')).toBe(true);
  expect(competitionMatchesSearch(one, ' ')).toBe(true);
});

test('titles and filters follow the chosen sport', () => {
  const titles = ['', 'all', 'soccer', 'hockey', 'chess'].map((id) =>
    getSportsLeaguesBrowserTitle(world.sports, id),
  );
  // Hockey is absent from the fixture and gets its name from the fallback table; chess is in
  // neither place and gets the general title.
  expect(titles).toEqual(['Leagues', 'More sports', 'The soccer', 'Hockey', 'Sports']);
  expect([undefined, 'tennis', 'all'].map(getPopularSectionTitle)).toEqual([
    'Popular',
    'Top tours',
    'Top leagues',
  ]);
  expect([null, 'all', 'soccer'].map((id) => getSportFilterOptions(id).length)).toEqual([0, 4, 8]);
});

test('the browser shows no league that could not be opened, and none that is retired', () => {
  // "fifwc" has by far the most markets, so it would lead the league list if it were not dropped.
  // The soccer card then counts 1 league instead of 2.
  const home = {
    sports: [sport('soccer', 'epl', 'fifwc')],
    leagues: [league('epl', 3), league('fifwc', 900), league('nba', 2), league('nfl', 40), league('atp', 1)],
  };
  const input = { home, sportId: '', filterId: 'all', query: '', favoriteLeagueIds: ['nba'] };
  const { featured, popular, leagues, sports, hasMoreSports } = buildLeaguesBrowser(input);
  // Four leagues are just enough for a popular section, which follows the curated order and not
  // the market counts.
  expect([featured?.id, ...idsOf(popular)]).toEqual(['epl', 'nba', 'nfl', 'atp']);
  expect(idsOf(leagues)).toEqual(['nfl', 'epl', 'nba', 'atp']);
  expect([sports.map(({ id, leagueCount }) => [id, leagueCount]), hasMoreSports]).toEqual([
    [['soccer', 1]],
    false,
  ]);
  expect(idsOf(buildLeaguesBrowser({ ...input, sportId: 'all', filterId: 'favorites' }).leagues)).toEqual([
    'nba',
  ]);
});
