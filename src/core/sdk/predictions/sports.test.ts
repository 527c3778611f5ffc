import { connectSdk } from '@sandbox/testing/connectedSdk';

const COMBOS = { includeCombos: true, view: 'cards' };
const SENT = 'includeCombos=true&view=cards';

test('every sports operation reaches its route', async () => {
  const { sdk, expectRequests } = await connectSdk();
  const { sports } = sdk;
  const { games } = (await sports.getUpcomingGames()) as { games: { gameId: string; league: string }[] };
  const { gameId = '', league = '' } = games[0] ?? {};
  await expectRequests([
    [() => sports.getHome(), 'GET /sports/home'],
    [() => sports.discover(), 'GET /sports/discover'],
    [() => sports.discover(true, COMBOS), `GET /sports/discover?refresh=true&${SENT}`],
    [() => sports.getHierarchy(true), 'GET /sports/hierarchy?refresh=true'],
    [() => sports.getLeaguesForSport('soccer'), 'GET /sports/soccer/leagues'],
    [() => sports.getLiveGames({ includeCombos: false, view: 'list' }), 'GET /sports/live'],
    [() => sports.getLiveGames(COMBOS), `GET /sports/live?${SENT}`],
    [() => sports.getUpcomingGames(COMBOS), `GET /sports/upcoming?${SENT}`],
    [
      () => sports.getSportsPage('sports', { view: 'games', limit: 0, cursor: '', utcOffsetMinutes: 0 }),
      'GET /sports/pages/sports?view=games&limit=0&utcOffsetMinutes=0',
    ],
    [() => sports.getStartingSoonGames(), 'GET /sports/starting-soon'],
    [() => sports.getGame(gameId, COMBOS), `GET /sports/games/${gameId}?${SENT}`],
    [() => sports.getLeagueDetail(league, true), `GET /sports/leagues/${league}?refresh=true`],
    [() => sports.getRelatedLeagues(league), `GET /sports/leagues/${league}/related`],
    [() => sports.getLeagueSchedule(league), `GET /sports/leagues/${league}/schedule`],
    [
      () => sports.getLeagueMarkets({ leagueId: league, includeCombos: true, type: 'moneyline' }),
      `GET /sports/leagues/${league}/markets?type=moneyline&includeCombos=true`,
    ],
    [() => sports.getLeagueFutures(league, 3), `GET /sports/leagues/${league}/futures?limit=3`],
    [() => sports.getTrending(), 'GET /sports/trending'],
    [() => sports.getTrendingEvents(), 'GET /sports/trending-events?limit=6'],
    [() => sports.getFutures(2), 'GET /sports/futures?limit=2'],
    [() => sports.getGameIntelligence(gameId), `GET /insights/sports/game/${gameId}/intelligence`],
    [() => sports.getLeagueEdgeSummary(league), `GET /insights/sports/league/${league}/edge-summary`],
    [() => sports.invalidateCache(), 'POST /sports/cache/invalidate'],
  ]);
  expect(await sports.getGameIntelligence(gameId)).not.toHaveProperty('success');
});

test('an unchanged home costs no body', async () => {
  jest.spyOn(Date, 'now').mockReturnValue(Date.UTC(2026, 0, 5, 12));
  const { sdk } = await connectSdk();
  const home = await sdk.sports.getHome();
  if (home.status !== 'fresh') throw new Error('A first read is fresh');
  const { revision } = home.body as { revision: string };
  expect(home.etag).toBe(`"${revision}"`);
  expect(await sdk.sports.getHome({ revision })).toEqual({ status: 'unchanged', etag: home.etag });
  expect(await sdk.sports.getHome({ revision: 7 })).toMatchObject({ status: 'fresh' });
  jest.restoreAllMocks();
});

test('every up-or-down operation reaches its route', async () => {
  const { sdk, expectRequests } = await connectSdk();
  const { upOrDown } = sdk;
  const { data } = (await upOrDown.listMarkets({ asset: 'BTC' })) as {
    data: { current5m: { slug: string } }[];
  };
  const slug = data[0]?.current5m.slug ?? '';
  await expectRequests([
    [() => upOrDown.listMarkets(), 'GET /up-or-down/live'],
    [() => upOrDown.listGroupedMarkets({ asset: 'BTC' }), 'GET /up-or-down/markets?asset=BTC'],
    [() => upOrDown.getMarketBySlug(slug), `GET /up-or-down/markets/${slug}`],
    [
      () => upOrDown.getMarketPriceHistory(slug, { maxPoints: 20 }),
      `GET /up-or-down/markets/${slug}/underlying-history?maxPoints=20`,
    ],
    [() => upOrDown.getSupportedAssets(), 'GET /up-or-down/assets'],
  ]);
});
