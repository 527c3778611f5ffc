/*
 * Serves the sports hub over HTTP and registers the levers that steer it. Requests read the same
 * world: games picks them by a condition on the current time, shown turns them into list records
 * and adds the odd games, and the routes wrap the result in their own shapes. Single games and a
 * league's markets call hubGame directly, so they carry the markets of all events. League ids go
 * through needLeague, which ends the request when the league is unknown. Route order matters at
 * the end, where a pattern with a free first part follows the literal paths.
 */
import type { Context } from 'hono';
import { backend, idOf, notFound, numberOf, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { LEAGUES, leagueById, SPORTS } from '../../world/markets/catalogue/leagues.ts';
import { MINUTE } from '../../world/markets/catalogue/worldModel.ts';
import { viewOf } from '../../world/markets/eventLists.ts';
import {
  allGames,
  homeRevision,
  isLive,
  isUpcoming,
  startsSoon,
  type WorldGame,
} from '../../world/markets/scoreboard.ts';
import { toUnifiedEvent, type View } from '../../world/markets/unified.ts';
import { comboFeedLever, comboReadyPage } from './comboFeed.ts';
import { gameLevers } from './gameLevers.ts';
import { futuresOf, type HubGameRecord, hubGame, leagueRecord, propsOf, sportsMarket } from './hubGames.ts';
import { asNamed, oddGamesLevers, RETIRED_LEAGUE, usualId, withOddGames } from './oddGames.ts';

/** The sports hub: games by time, league and sport, all from the same world as the events. */
export function sports(sandbox: Sandbox): void {
  // The condition gets the current time with each game, so predicates such as isLive can be passed
  // as they are. The order of allGames is kept, and paging depends on it.
  const games = (choose: (game: WorldGame, now: number) => boolean) =>
    allGames(sandbox).filter((game) => choose(game, sandbox.now()));
  // Lists get the short form of each game, and odd games come after the usual ones. An empty list
  // stays empty, as an odd game is made from the first one.
  const shown = (list: readonly WorldGame[], view: View) =>
    withOddGames(
      sandbox,
      list.map((game) => hubGame(sandbox, game, view, true)),
    );
  // The count includes odd games, so it can exceed the number of games passed in.
  const gameList = (list: readonly WorldGame[], view: View) => {
    const records = shown(list, view);
    return { games: records, count: records.length };
  };
  // The retired league is added by hand because it is not taken from the catalogue; it appears
  // under the sport that it names.
  const sportEntries = () =>
    SPORTS.map((sport) => ({
      ...sport,
      leagues: [...LEAGUES, RETIRED_LEAGUE].filter((league) => league.sport === sport.id).map(({ id }) => id),
    }));
  const leagueEntries = (view: View) => [
    ...LEAGUES.map((league) => leagueRecord(sandbox, league, view)),
    { ...RETIRED_LEAGUE, marketCount: 3 },
  ];
  // Lower-cases the id before the lookup, so "EPL" finds "epl", and throws instead of returning
  // nothing; callers can use the result without a check.
  const needLeague = (id: string) => {
    const league = leagueById(id.toLowerCase());
    if (!league) throw notFound('This league');
    return league;
  };
  const ofLeague = (id: string) => {
    const league = needLeague(id);
    return games((game, now) => game.league === league && now < game.endsAt);
  };

  // Calls hotEvents, a constant defined further down. That works because home runs only when a
  // request comes, after sports has finished setting up.
  function home(view: View) {
    return {
      revision: homeRevision(sandbox),
      generatedAt: new Date(sandbox.now()).toISOString(),
      sports: sportEntries(),
      leagues: leagueEntries(view),
      live: shown(games(isLive), view),
      upcoming: shown(games(isUpcoming).slice(0, 30), view),
      startingSoon: shown(games(startsSoon), view),
      hotEvents: hotEvents(view),
    };
  }

  // Ranks unfinished games by the 24-hour volume of their first event and keeps eight. It skips
  // shown, so odd games never appear here, and homeTeam can be read without a null check, which
  // the broken record would fail.
  const hotEvents = (view: View) =>
    [...games((game, now) => now < game.endsAt)]
      .sort((one, other) => (other.events[0]?.volume24h ?? 0) - (one.events[0]?.volume24h ?? 0))
      .slice(0, 8)
      .map((game) => {
        const record = hubGame(sandbox, game, view, true);
        const event = game.events[0];
        return {
          id: event?.id,
          slug: game.slug,
          gameId: record.gameId,
          title: event?.title,
          image: record.image,
          icon: record.homeTeam.logo,
          volume: record.volume,
          volume24h: event?.volume24h,
          marketCount: game.events.flatMap(({ markets }) => markets).length,
          live: record.live,
          markets: record.markets,
        };
      });

  /** A page of the hub: "sports", a sport's id or a league's id. */
  function page(c: Context) {
    const slug = idOf(c).toLowerCase();
    const view = viewOf(c);
    // Checked before any game is read, so a known league without games gives an empty page, while
    // an unknown slug gives an error.
    const isKnown = slug === 'sports' || SPORTS.some(({ id }) => id === slug) || leagueById(slug);
    if (!isKnown) throw notFound('This page');
    const all = games(
      (game, now) =>
        now < game.endsAt && (slug === 'sports' || slug === game.league.sport || slug === game.league.id),
    );
    const cursor = c.req.query('cursor');
    // The cursor is the id of the last game already sent, and the page starts one after it: found
    // at index 19, it starts at 20. When the game is gone, for instance because it has ended, -1 +
    // 1 gives 0, which the next line refuses rather than starting over from the top.
    const from = cursor ? all.findIndex(({ plan }) => plan.gameId === cursor) + 1 : 0;
    if (cursor && from === 0) throw new Refusal(409, 'SPORTS_PAGE_STALE_CURSOR', 'This page has moved on.');
    const list = all.slice(from, from + numberOf(c, 'limit', 20));
    // West of Greenwich it is below zero.
    const offset = (Number(c.req.query('utcOffsetMinutes')) || 0) * MINUTE;
    const dates: Record<string, string[]> = {};
    const [live, soon]: [string[], string[]] = [[], []];
    for (const game of list) {
      const { gameId } = game.plan;
      // Each game goes into exactly one section: live first, then soon, and otherwise its date.
      if (isLive(game, sandbox.now())) live.push(gameId);
      else if (startsSoon(game, sandbox.now())) soon.push(gameId);
      else {
        // Shifting the time before cutting the UTC date gives the visitor's own date: with an
        // offset of -300 minutes, a game at 02:00 UTC on 2 March falls on 1 March. A missing or
        // unreadable offset counts as zero.
        const date = new Date(game.startsAt + offset).toISOString().slice(0, 10);
        dates[date] = [...(dates[date] ?? []), gameId];
      }
    }
    const gamesById: Record<string, HubGameRecord> = {};
    const first = list[0]?.plan.gameId ?? '';
    // Has to come after the loop above, which replaces a date's array whenever it adds a game; an
    // array found earlier might no longer be the one that is sent. An empty page finds no section.
    const section = [live, soon, ...Object.values(dates)].find((ids) => ids.includes(first));
    for (const game of shown(list, view)) {
      gamesById[game.gameId] = game;
      // An odd game stands beside the first one, from which it was made.
      if (!list.some(({ plan }) => plan.gameId === game.gameId)) section?.push(game.gameId);
    }
    // Taken from the usual games, not from the records, because the id of an odd game would not be
    // found when it came back as a cursor.
    const nextCursor = from + list.length < all.length ? list.at(-1)?.plan.gameId : null;
    return { gamesById, sections: { live, soon, dates }, nextCursor };
  }

  // Sorts in place, which is fine since futuresOf returns a new array. The usual number applies
  // when the request names no limit.
  const trending = (c: Context, usual: number) =>
    futuresOf(sandbox)
      .sort((one, other) => other.volume24h - one.volume24h)
      .slice(0, numberOf(c, 'limit', usual))
      .map((event) => toUnifiedEvent(sandbox, event, viewOf(c)));

  gameLevers(sandbox);
  comboFeedLever(sandbox);
  oddGamesLevers(sandbox);

  backend(sandbox, (routes) => {
    routes.get('/sports/home', (c) => {
      // The revision doubles as the ETag, so whatever changes the home page must also renew the
      // revision; otherwise a client that sends the old tag gets a 304 and keeps its old copy.
      const body = home({ ...viewOf(c), includeCombos: true });
      const etag = `"${body.revision}"`;
      if (c.req.header('if-none-match') === etag) return c.body(null, 304, { etag });
      return c.json(body, 200, { etag });
    });
    routes.get('/sports/discover', (c) => {
      const view = viewOf(c);
      return c.json({
        sports: sportEntries(),
        leagues: leagueEntries(view),
        liveGames: shown(games(isLive), view),
        upcomingGames: shown(games(isUpcoming).slice(0, 30), view),
        competitiveGames: [],
        trendingMarkets: [],
        timestamp: sandbox.now(),
      });
    });
    // Here each sport holds whole league records, which replace the plain ids used on the home
    // page.
    routes.get('/sports/hierarchy', (c) =>
      c.json({
        sports: SPORTS.map((sport) => ({
          ...sport,
          leagues: leagueEntries(viewOf(c)).filter((league) => league.sport === sport.id),
        })),
      }),
    );
    routes.get('/sports/live', (c) => c.json(gameList(games(isLive), viewOf(c))));
    // Not cut to 30 games, unlike the upcoming lists of the home and discover pages.
    routes.get('/sports/upcoming', (c) => c.json(gameList(games(isUpcoming), viewOf(c))));
    routes.get('/sports/starting-soon', (c) => c.json(gameList(games(startsSoon), viewOf(c))));
    routes.get('/sports/pages/:id', (c) => c.json(page(c)));
    routes.get('/sports/games/:id', (c) => {
      // An odd id leads back to the game that it was made from: "fifwc-x" and "x-again" both look
      // up "x". The record then gets the requested id again, so it agrees with the list that the
      // client came from.
      const id = usualId(idOf(c));
      const [game] = games(({ plan, slug }) => plan.gameId === id || slug === id);
      if (!game) throw notFound('This game');
      return c.json(asNamed(hubGame(sandbox, game, viewOf(c)), idOf(c)));
    });
    routes.get('/sports/search', (c) => {
      // Blank parts are removed, and every remaining word must occur somewhere in the teams,
      // league or sport, in any order. Without words the condition holds for all games, so the
      // search lists whatever has not ended.
      const words = (c.req.query('q') ?? '').toLowerCase().split(/\s+/).filter(Boolean);
      const found = games(({ plan, league, endsAt }, now) => {
        const text = `${plan.home} ${plan.away} ${league.name} ${league.sport}`.toLowerCase();
        return now < endsAt && words.every((word) => text.includes(word));
      });
      return c.json(gameList(found.slice(0, numberOf(c, 'limit', 20)), viewOf(c)));
    });
    routes.get('/sports/combo-ready', (c) => c.json(comboReadyPage(sandbox, c)));
    routes.get('/sports/leagues/:id', (c) => {
      const view = viewOf(c);
      const list = ofLeague(idOf(c));
      // Only a summary is cut, to 40 games by default. The total below counts the usual games
      // before the cut, so a client can tell that there are more.
      const limit = c.req.query('fields') === 'summary' ? numberOf(c, 'limit', 40) : list.length;
      return c.json({
        league: leagueRecord(sandbox, needLeague(idOf(c)), view),
        games: shown(list.slice(0, limit), view),
        total: list.length,
        ...(c.req.query('fields') !== 'summary' && {
          propsEvents: propsOf(sandbox, list, view),
          futuresMarkets: futuresOf(sandbox, idOf(c))
            .flatMap(({ markets }) => markets)
            .map((market) => sportsMarket(sandbox, market, view)),
        }),
      });
    });
    routes.get('/sports/leagues/:id/related', (c) => {
      const { id, sport } = needLeague(idOf(c));
      // The retired league can appear among the related ones, since leagueEntries adds it to those
      // of the catalogue.
      return c.json({
        leagues: leagueEntries(viewOf(c)).filter((league) => league.sport === sport && league.id !== id),
      });
    });
    routes.get('/sports/leagues/:id/schedule', (c) => c.json(gameList(ofLeague(idOf(c)), viewOf(c))));
    // Uses hubGame without the list flag, so markets beyond the first event are included and odd
    // games are not.
    routes.get('/sports/leagues/:id/markets', (c) =>
      c.json({
        markets: ofLeague(idOf(c)).flatMap((game) => hubGame(sandbox, game, viewOf(c)).markets),
      }),
    );
    routes.get('/sports/leagues/:id/futures', (c) =>
      c.json({
        futures: futuresOf(sandbox, needLeague(idOf(c)).id)
          .slice(0, numberOf(c, 'limit', 200))
          .map((event) => toUnifiedEvent(sandbox, event, viewOf(c))),
      }),
    );
    routes.get('/sports/trending', (c) => c.json({ events: trending(c, 10) }));
    routes.get('/sports/trending-events', (c) => c.json({ events: trending(c, 6) }));
    routes.get('/sports/futures', (c) => c.json({ futures: trending(c, 20) }));
    // Answers success without touching any state.
    routes.post('/sports/cache/invalidate', (c) => c.json({ success: true }));
    // After the literal paths: "/sports/live" is no sport.
    routes.get('/sports/:id/leagues', (c) =>
      c.json({ leagues: leagueEntries(viewOf(c)).filter(({ sport }) => sport === idOf(c)) }),
    );
    routes.get('/insights/sports/game/:id/intelligence', (c) => {
      // Matches the game's own id only, so the altered ids of odd games are not found here. Edge
      // and confidence in the answer are fixed values.
      const [game] = games(({ plan }) => plan.gameId === idOf(c));
      if (!game) throw notFound('This game');
      const { markets } = hubGame(sandbox, game, viewOf(c));
      return c.json({
        success: true,
        gameId: idOf(c),
        marketCount: markets.length,
        edge: 0.02,
        confidence: 'medium',
      });
    });
    routes.get('/insights/sports/league/:id/edge-summary', (c) =>
      c.json({
        success: true,
        leagueId: needLeague(idOf(c)).id,
        games: ofLeague(idOf(c)).length,
        averageEdge: 0.015,
      }),
    );
  });
}
