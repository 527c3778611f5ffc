import type { SportsPagePayload } from '@/core/sports/data/sportsViews';
import type { HubGame } from '@/core/sports/hubGame';
import { hubGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import {
  buildLeagueDetailList,
  buildSportsHubList,
  buildSportsPageItems,
  dedupeSportsFixtures,
  getSportsFixtureKey,
  type SportsHubListInput,
  type SportsHubListItem,
  toUnifiedHotMarketEvent,
} from '../hubList';

/** Thursday evening on this device's calendar. */
const NOW = new Date(2026, 2, 5, 20, 0);
beforeEach(() => jest.useFakeTimers({ now: NOW }));
afterEach(() => jest.useRealTimers());

const inHours = (hours: number) => new Date(NOW.getTime() + hours * 3_600_000).toISOString();

/** A game that no other one is taken for. */
const game = (gameId: string, changes: Partial<HubGame> = {}): HubGame =>
  hubGame({
    gameId,
    gameTime: inHours(1),
    homeTeam: { id: `h${gameId}`, name: `Home ${gameId}` },
    awayTeam: { id: `a${gameId}`, name: `Away ${gameId}` },
    ...changes,
  });

/** "live 2" is a header with its count, "7" a game. */
function read(rows: readonly SportsHubListItem[]): string[] {
  return rows.map((row) => {
    if ('game' in row) return row.game.gameId;
    const name = row.type.replace(/_(section|time|league)?_?header$/, '');
    if (row.type === 'upcoming_time_header') return `${row.label} ${row.count}`;
    if (row.type === 'live_league_header') return row.leagueName;
    if (row.type === 'empty_state') return `no ${row.variant}`;
    return 'count' in row ? `${name} ${row.count}` : name;
  });
}

const hub = (changes: Partial<SportsHubListInput> = {}): string[] =>
  read(
    buildSportsHubList({
      activeTab: 'all',
      sports: [],
      liveGames: [],
      startingSoonGames: [],
      upcomingGames: [],
      competitiveGames: [],
      hotEvents: [],
      favoriteLeagueIds: [],
      onToggleFavoriteLeague: () => undefined,
      isLoading: false,
      ...changes,
    }),
  );

test('of a game that came twice the better record stays, where the first one stood', () => {
  const twice = (one: Partial<HubGame>, other: Partial<HubGame>) => {
    const same = { homeTeam: { id: ' LAL ', name: '' }, awayTeam: { id: '', name: 'Boston' } };
    const games = [
      game('first', { ...same, ...one }),
      game('between'),
      game('second', { ...same, ...other }),
    ];
    return dedupeSportsFixtures(games).map(({ gameId }) => gameId);
  };
  const [a, b] = [sportsMarket('a'), sportsMarket('b')];
  expect(twice({ markets: [a] }, { markets: [a, b] })).toEqual(['second', 'between']);
  // A market that stands in both lists is one market.
  const listedTwice = { markets: [a], marketsByType: { moneyline: [a] } };
  expect(twice(listedTwice, { markets: [b] })).toEqual(['first', 'between']);
  expect(twice({ volume: 9 }, { comboPickCount: 2 })).toEqual(['second', 'between']);
  expect(twice({}, { volume: 1 })).toEqual(['second', 'between']);
  expect(twice({ volume: 1 }, { volume: 1 })).toEqual(['first', 'between']);
  expect(
    getSportsFixtureKey(
      game('1', {
        league: 'NBA',
        homeTeam: { id: 'LAL', name: 'Lakers' },
        awayTeam: { id: '', name: ' Boston' },
        gameTime: '2026-03-01T19:00:00Z',
      }),
    ),
  ).toBe('nba|lal|boston|2026-03-01t19:00:00z');
});

test('upcoming games stand under their hour, then under their day on this calendar', () => {
  const games = [
    game('in-9-days', { gameTime: inHours(9 * 24) }),
    game('after-midnight', { gameTime: inHours(4.5) }),
    game('before-midnight', { gameTime: inHours(3) }),
    game('in-3-hours', { gameTime: inHours(2.98) }),
    game('begun', { gameTime: inHours(-1) }),
    game('in-2-days', { gameTime: inHours(29) }),
  ];
  const upcoming = (upcomingGames: HubGame[]) => hub({ activeTab: 'upcoming', upcomingGames });
  expect(upcoming(games)).toEqual([
    'upcoming 6',
    'Starting Soon 2',
    'begun',
    'in-3-hours',
    'Later Today 1',
    'before-midnight',
    'Tomorrow 1',
    'after-midnight',
    'Sat, Mar 7 1',
    'in-2-days',
    'Sat, Mar 14 1',
    'in-9-days',
  ]);
  expect(upcoming(games.slice(0, 1))).toEqual(['upcoming 1', 'Sat, Mar 14 1', 'in-9-days']);
});

test('the overview shows each game once, and its headers count what stands under them', () => {
  const [big, small] = [game('big', { live: true, volume: 9 }), game('small', { live: true, volume: 1 })];
  const [soon, later] = [game('soon', { volume: 1 }), game('later', { gameTime: inHours(5), volume: 2 })];
  const games = {
    liveGames: [small, big, big],
    startingSoonGames: [small, soon],
    upcomingGames: [later, soon, big, game('last', { gameTime: inHours(50), volume: 8 })],
  };
  expect(hub(games)).toEqual([
    'live 2',
    'big',
    'small',
    'starting_soon 1',
    'soon',
    'upcoming 2',
    'later',
    'last',
  ]);
  expect(hub({ ...games, liveLimit: 1, upcomingLimit: 1, startingSoonLimit: 0 })).toEqual([
    'live 1',
    'big',
    'starting_soon 1',
    'soon',
    'upcoming 1',
    'last',
  ]);
  expect(hub({ competitiveGames: [soon] })).toEqual(['competitive 1', 'soon', 'no upcoming']);
});

test('today begins with the leading soccer leagues: three games of each, those of them that are not live', () => {
  const epl = (id: string, hours: number, changes: Partial<HubGame> = {}) =>
    game(id, { league: 'epl', gameTime: inHours(hours), ...changes });
  const games = {
    activeTab: 'today',
    sports: [{ id: ' Soccer', name: 'Soccer', leagues: ['lal', 'epl', 'xyz'] }],
    liveGames: [epl('live1', -1, { live: true }), epl('live2', -1, { live: true })],
    upcomingGames: [
      epl('third', 3),
      epl('second', 2),
      epl('tomorrow', 5),
      game('spain', { league: 'lal' }),
      game('unknown', { league: 'xyz' }),
    ],
  };
  const soccer = ['today_soccer 2', 'Premier League', 'second', 'La Liga', 'spain'];
  expect(hub(games)).toEqual([
    'live 2',
    'live1',
    'live2',
    ...soccer,
    'upcoming 3',
    'unknown',
    'third',
    'tomorrow',
  ]);
  expect(hub({ ...games, sports: [] })).not.toContain('today_soccer 2');
});

test('followed are saved games, leagues and teams, whether their ids are texts or numbers', () => {
  const games = {
    activeTab: 'following',
    liveGames: [game('7', { live: true })],
    upcomingGames: [
      game('other'),
      game('team', { gameTime: inHours(9), awayTeam: { id: 12, name: 'Away' } }),
      game('league', { league: 'nhl' }),
    ],
  };
  const follow = { bookmarkedGameIds: [7], favoriteLeagueIds: ['nhl'], favoriteTeamIds: ['12'] };
  expect(hub({ ...games, ...follow })).toEqual(['live 1', '7', 'upcoming 2', 'league', 'team']);
  expect(hub({ ...games, isLoading: true })).toEqual(['no following']);
  expect(hub({ ...games, sportLeagues: ['nba'] })).toEqual(['league_filter']);
});

test.each([
  ['all', 'no upcoming'],
  ['live', 'no live'],
  ['starting-soon', 'no upcoming'],
  ['hot', 'no hot'],
  ['upcoming', 'no upcoming'],
  ['soccer', 'no sport'],
])('"%s" without games says "%s", or waits', (activeTab, text) => {
  const filter = ['all', 'live'].includes(activeTab) ? [] : ['league_filter'];
  expect(hub({ activeTab, sportLeagues: ['epl'] })).toEqual([...filter, text]);
  expect(hub({ activeTab, isLoading: true })).toEqual(['loading_skeleton 3']);
});

test('the pages of a sport show each game where it came first, under the server’s days', () => {
  const page = (games: HubGame[], sections: Partial<SportsPagePayload['sections']>): SportsPagePayload => ({
    gamesById: Object.fromEntries(games.map((item) => [item.gameId, item])),
    sections: { live: [], soon: [], dates: {}, ...sections },
  });
  const on = game('on', { live: true });
  const pages = [
    page([on, game('over', { period: 'FT' }), game('a')], {
      live: ['on', 'over', 'missing'],
      dates: { '2026-03-08': ['a'] },
    }),
    page([on, game('b'), game('c')], {
      soon: ['on'],
      dates: { '2026-03-08': ['c'], '2026-03-07': ['b'], '2026-03-09': ['a'] },
    }),
  ];
  expect(read(buildSportsPageItems(pages))).toEqual([
    'live 1',
    'on',
    'upcoming 3',
    'Sat, Mar 7 1',
    'b',
    'Sun, Mar 8 2',
    'a',
    'c',
    'Mon, Mar 9 0',
  ]);
  expect(read(buildSportsPageItems([page([], {})]))).toEqual(['no sport']);
  // Scores that came since have begun one game and ended another.
  const late = [page([on, game('over', { period: 'Final' }), game('a')], { soon: ['over', 'on', 'a'] })];
  expect(read(buildSportsPageItems(late))).toEqual(['live 1', 'on', 'starting_soon 1', 'a']);
});

test('a league’s page always has its hero', () => {
  const league = (activeTab: string, changes: object = {}) =>
    read(
      buildLeagueDetailList({
        activeTab,
        league: { id: 'nba', name: 'NBA' },
        gameCount: 0,
        totalVolume: 0,
        liveGames: [],
        upcomingGames: [],
        propsEvents: [],
        futuresMarkets: [],
        ...changes,
      }),
    );
  const [soon, late] = [game('soon'), game('late', { gameTime: inHours(30) })];
  expect(league('games', { upcomingGames: [late, soon] })).toEqual([
    'league_hero',
    'upcoming 2',
    'soon',
    'late',
  ]);
  expect(league('games')).toEqual(['league_hero', 'no games']);
  expect(league('props', { marketsLoading: true })).toEqual(['league_hero']);
  expect(league('props')).toEqual(['league_hero', 'no props']);
  expect(league('props', { futuresMarkets: [sportsMarket('m')] })).toEqual([
    'league_hero',
    'futures',
    'futures_market',
  ]);
});

test('a hot event becomes a market card’s; one that no card could draw is left out and not counted', () => {
  const markets = [sportsMarket('m', { bestBid: 0.4, slug: 'winner', volume: 5, active: false })];
  const event = { id: '5', title: 'Lakers vs. Celtics', icon: 'icon.png', markets };
  const card = toUnifiedHotMarketEvent(event);
  expect(card).toMatchObject({ id: 'polymarket:5', slug: '5', imageUrl: 'icon.png', variant: 'default' });
  expect(card.platformIds.refs).toEqual({});
  expect(card.markets[0]).toMatchObject({
    eventId: 'polymarket:5',
    platformIds: { refs: { slug: 'winner' } },
    status: 'closed',
    bestBid: 0.4,
    volume24h: 5,
    outcomes: [
      { price: 0.6, tokenId: 'm-yes' },
      { index: 1, name: 'Boston Celtics', tokenId: 'm-no' },
    ],
    createdAt: '1970-01-01T00:00:00.000Z',
  });
  const broken = { ...event, id: '6', title: '', markets: [] };
  expect(hub({ activeTab: 'hot', hotEvents: [event, broken] })).toEqual([
    'hot_markets 1',
    'hot_market_event',
  ]);
});
