/*
 * Turns the games, markets and leagues of the sandbox world into the records that the sports
 * routes send. hubGame reads score, period and volume at the sandbox's current time and hands each
 * market to sportsMarket, which propsOf uses as well. Team, market, game and league records go
 * through withGaps as their last step, together with an id and the fields that the feed may leave
 * out. Nothing is kept between calls, so a record shows the world as it is at the moment of
 * asking. The view supplies the origin for image addresses and decides whether markets tell their
 * combo eligibility.
 */
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { letterArt, motifArt } from '../../world/markets/artPaths.ts';
import type { League, Team } from '../../world/markets/catalogue/leagueModel.ts';
import { LEAGUES, teamByName } from '../../world/markets/catalogue/leagues.ts';
import { DAY, slugify, type WorldEvent, type WorldMarket } from '../../world/markets/catalogue/worldModel.ts';
import { scoreAt } from '../../world/markets/games.ts';
import { listedShares } from '../../world/markets/marketViews.ts';
import { bookOf } from '../../world/markets/quotes.ts';
import { allGames, isLive, periodAt, scoreOf, type WorldGame } from '../../world/markets/scoreboard.ts';
import { comboEligibility, dayChangeOf, eventStatus, type View } from '../../world/markets/unified.ts';
import { allEvents, isTrading, quoteOf, volumeOf } from '../../world/markets/world.ts';

/** What the feed does not tell of every team, market, game and league. */
const TEAM_GAPS = { abbreviation: undefined, logo: undefined, color: undefined, record: undefined };
const MARKET_GAPS = {
  lastTradePrice: undefined,
  oneDayPriceChange: undefined,
  line: undefined,
  groupItemTitle: undefined,
  slug: undefined,
  volume: undefined,
};
const GAME_GAPS = {
  slug: undefined,
  timeRemaining: undefined,
  tournament: undefined,
  volume: undefined,
  comboPickCount: undefined,
  image: undefined,
  eventWeek: undefined,
};
const SERIES_GAPS = { tournament: undefined };
const LEAGUE_GAPS = { sport: undefined, marketCount: undefined };

/**
 * A team that the catalogue lacks still gets a full record: the first three letters of its name, a
 * default colour and strength 1.
 */
function teamRecord(league: League, name: string, view: View) {
  const team: Team | undefined = teamByName(league, name);
  const abbreviation = team?.abbreviation ?? name.slice(0, 3).toUpperCase();
  const color = team?.color ?? '#475569';
  // The season has 24 games and wins grow with the cube of strength: 1 gives 12-12, and 1.1 gives
  // 12 × 1.331, about 16, so 16-8. A strength above roughly 1.26 would push wins past 24 and
  // losses below zero.
  const wins = Math.round(12 * (team?.strength ?? 1) ** 3);
  // Dundee and Dundee United share their letters.
  const id = `${league.id}-${league.isSmall ? slugify(name) : abbreviation.toLowerCase()}`;
  const logo = `${view.origin}${letterArt('team', abbreviation, color)}`;
  return withGaps({ id, name, abbreviation, color, logo, record: `${wins}-${24 - wins}` }, id, TEAM_GAPS);
}

export function sportsMarket(sandbox: Sandbox, market: WorldMarket, view: View) {
  const { event } = market;
  const quote = quoteOf(sandbox, market);
  const trading = isTrading(sandbox, market);
  // One level of the book is enough, as only the best bid and ask are read. A market that does not
  // trade has no book, and both become null.
  const book = trading ? bookOf(market, 0, sandbox.now(), 1) : undefined;
  // The second price is the complement of the first, rounded to four places to drop floating-point
  // tails: 1 - 0.9 gives 0.1, not 0.09999999999999998. The line is tested against null, so a line
  // of 0 is still sent. Volume is known per event and is split evenly: 9000 over three markets
  // gives 3000 each.
  const record = {
    id: market.id,
    conditionId: market.conditionId,
    question: market.question,
    outcomes: market.outcomes,
    outcomePrices: [quote.price, Number((1 - quote.price).toFixed(4))],
    ...listedShares(market),
    negRisk: market.negRisk,
    bestBid: book?.bids[0]?.price ?? null,
    bestAsk: book?.asks[0]?.price ?? null,
    lastTradePrice: quote.last,
    oneDayPriceChange: dayChangeOf(sandbox, market),
    sportsMarketType: market.sports?.marketType,
    ...(market.sports?.line != null && { line: market.sports.line }),
    groupItemTitle: market.groupItemTitle,
    slug: market.slug,
    ...(event.odds.kind === 'game' && { gameId: event.odds.game.gameId }),
    active: trading,
    closed: !trading,
    archived: false,
    acceptingOrders: trading,
    volume: Math.round(volumeOf(event, sandbox.now()) / event.markets.length),
    ...(market.esports && { esports: market.esports }),
    ...(view.includeCombos && { comboEligibility: comboEligibility(sandbox, market) }),
  };
  return withGaps(record, record.id, MARKET_GAPS);
}

/** One game with its teams, score and markets. In lists it has only those of its first event: who wins, main lines. */
export function hubGame(sandbox: Sandbox, game: WorldGame, view: View, isInList = false) {
  const now = sandbox.now();
  const { plan, league } = game;
  const live = isLive(game, now);
  // Markets of all the game's events, needed even for a list, because the combo count below covers
  // the whole game while the list shows the first event alone.
  const markets = game.events.flatMap((event) => event.markets);
  const { period, clock } = periodAt(game, now);
  const pickable = markets.filter((market) => comboEligibility(sandbox, market).state === 'eligible');
  // The score depends on the share of playing time that has passed: 30 minutes into a two-hour
  // game is 0.25. The share is negative before the start and above 1 after the end.
  const { home, away } = scoreAt(plan, (now - game.startsAt) / (game.endsAt - game.startsAt));
  // Spreading a false condition adds no key, so period is absent before the start unless the game
  // is postponed, and timeRemaining appears just for a live game with a clock. In esports the
  // score counts finished games, so 1-1 means that game 3 is being played. Each eligible market
  // counts as two picks. eventWeek runs from 1 to 38 and then starts over, counting seven-day
  // spans since the Unix epoch.
  const record = {
    gameId: plan.gameId,
    slug: game.slug,
    league: league.id,
    gameTime: new Date(game.startsAt).toISOString(),
    homeTeam: teamRecord(league, plan.home, view),
    awayTeam: teamRecord(league, plan.away, view),
    live,
    ...(now >= game.startsAt ? { period } : plan.isPostponed && { period: 'Postponed' }),
    ...(live && clock && { timeRemaining: clock }),
    score: scoreOf(game, now),
    ...(league.sport === 'esports' && {
      esports: withGaps(
        {
          bestOf: 3,
          currentGame: live ? home + away + 1 : null,
          gameTitle: league.name,
          tournament: `${league.name} Winter Series`,
        },
        plan.gameId,
        SERIES_GAPS,
      ),
    }),
    ...(league.sport === 'tennis' && { tournament: { seriesTitle: 'Harbor City Open' } }),
    volume: game.events.reduce((sum, event) => sum + volumeOf(event, now), 0),
    comboPickCount: pickable.length * 2,
    markets: (isInList ? (game.events[0]?.markets ?? []) : markets).map((market) =>
      sportsMarket(sandbox, market, view),
    ),
    image: `${view.origin}${motifArt(league.motif, game.slug)}`,
    eventWeek: 1 + (Math.floor(game.startsAt / (7 * DAY)) % 38),
  };
  return withGaps(record, record.gameId, GAME_GAPS);
}

/**
 * Follows from what hubGame returns, so a field changed there also changes the type that the odd
 * games and the hub's pages rely on.
 */
export type HubGameRecord = ReturnType<typeof hubGame>;

export function leagueRecord(sandbox: Sandbox, league: League, view: View) {
  // Leagues are compared by identity, so pass the catalogue's own object; a copy with the same id
  // would match no game. Ended games count neither as games nor towards the markets.
  const games = allGames(sandbox).filter((game) => game.league === league && sandbox.now() < game.endsAt);
  const record = {
    id: league.id,
    name: league.name,
    sport: league.sport,
    image: `${view.origin}${motifArt(league.motif, league.id)}`,
    marketCount: games.reduce((sum, { events }) => sum + events.flatMap(({ markets }) => markets).length, 0),
    gameCount: games.length,
  };
  return withGaps(record, league.id, LEAGUE_GAPS);
}

/** Questions about a league that no single game decides. */
export function futuresOf(sandbox: Sandbox, leagueId?: string): WorldEvent[] {
  // With an id, just that league's tag counts. Without one, an event may carry any league's id or
  // the general "sports" tag.
  const leagues = leagueId ? [leagueId] : LEAGUES.map(({ id }) => id);
  // The filter makes a new array, which lets a caller sort the result in place without reordering
  // the world's events.
  return allEvents(sandbox).filter(
    (event) =>
      event.odds.kind !== 'game' &&
      event.tags.some((tag) => leagues.includes(tag) || (!leagueId && tag === 'sports')) &&
      eventStatus(sandbox, event) === 'active',
  );
}

const PLAYER_BETS = ['points', 'assists', 'soccer_anytime_goalscorer'];

/** A league's bets on players, by game. */
export function propsOf(sandbox: Sandbox, games: readonly WorldGame[], view: View) {
  // Works on the games it is given, so the caller decides on league and time. A game without
  // player bets yields an empty array, which flatMap drops, so no entry has an empty list of
  // markets.
  return games.flatMap(({ plan, league, slug, events }) => {
    const markets = events
      .flatMap((event) => event.markets)
      .filter(({ sports }) => PLAYER_BETS.includes(sports?.marketType ?? ''))
      .map((market) => sportsMarket(sandbox, market, view));
    const image = `${view.origin}${motifArt(league.motif, slug)}`;
    return markets.length > 0
      ? [{ id: `props-${plan.gameId}`, title: events[0]?.title, image, markets }]
      : [];
  });
}
