import type { Sandbox } from '../../sandbox.ts';
import { letterArt, motifArt } from '../../world/markets/artPaths.ts';
import {
  LEAGUES,
  type League,
  leagueById,
  type Team,
  teamByName,
} from '../../world/markets/catalogue/leagues.ts';
import {
  DAY,
  type GamePlan,
  HOUR,
  type WorldEvent,
  type WorldMarket,
} from '../../world/markets/catalogue/worldModel.ts';
import { scoreAt } from '../../world/markets/games.ts';
import { comboEligibility, eventStatus, type View } from '../../world/markets/unified.ts';
import { allEvents, isTrading, quoteOf, volumeOf } from '../../world/markets/world.ts';

/** Games as the sports screens read them. All events of a game are gathered into one record. */
export interface WorldGame {
  plan: GamePlan;
  league: League;
  events: WorldEvent[];
  startsAt: number;
  endsAt: number;
  slug: string;
}

export function allGames(sandbox: Sandbox): WorldGame[] {
  const games = new Map<string, WorldGame>();
  for (const event of allEvents(sandbox)) {
    if (event.odds.kind !== 'game') continue;
    const { game } = event.odds;
    const league = leagueById(game.league);
    const known = games.get(game.gameId);
    if (known) known.events.push(event);
    else if (league) {
      const { startsAt, endsAt, slug } = event;
      games.set(game.gameId, { plan: game, league, events: [event], startsAt, endsAt, slug });
    }
  }
  return [...games.values()].sort((one, other) => one.startsAt - other.startsAt);
}

export const isLive = ({ startsAt, endsAt }: WorldGame, now: number): boolean =>
  now >= startsAt && now < endsAt;
export const isUpcoming = ({ startsAt }: WorldGame, now: number): boolean => startsAt > now;
export const startsSoon = ({ startsAt }: WorldGame, now: number): boolean =>
  startsAt > now && startsAt - now <= 3 * HOUR;

function teamRecord(league: League, name: string, view: View) {
  const team: Team | undefined = teamByName(league, name);
  const abbreviation = team?.abbreviation ?? name.slice(0, 3).toUpperCase();
  const color = team?.color ?? '#475569';
  const wins = Math.round(12 * (team?.strength ?? 1) ** 3);
  return {
    id: `${league.id}-${abbreviation.toLowerCase()}`,
    name,
    abbreviation,
    color,
    logo: `${view.origin}${letterArt('team', abbreviation, color)}`,
    record: `${wins}-${24 - wins}`,
  };
}

const PERIODS: Record<string, readonly string[]> = {
  basketball: ['q1', 'q2', 'HT', 'q3', 'q4'],
  soccer: ['1h', 'HT', '2h'],
  tennis: ['s1', 's2', 's3'],
  esports: ['1/3', '2/3', '3/3'],
};

/** The period that is being played, and the clock for sports that have one. */
export function periodAt(game: WorldGame, now: number): { period: string; clock?: string } {
  const played = (now - game.startsAt) / (game.endsAt - game.startsAt);
  if (played >= 1) return { period: 'FT' };
  const periods = PERIODS[game.league.sport] ?? ['1'];
  if (game.plan.scoring !== 'points') {
    const { home, away } = scoreAt(game.plan, played);
    return { period: periods[Math.min(home + away, periods.length - 1)] ?? 'Live' };
  }
  const position = Math.max(played, 0) * periods.length;
  const period = periods[Math.floor(position)] ?? 'Live';
  if (period === 'HT') return { period };
  const minutes = game.league.sport === 'soccer' ? 45 : 12;
  const left = (1 - (position % 1)) * minutes;
  const clock =
    game.league.sport === 'soccer'
      ? `${Math.floor(minutes - left) + (period === '2h' ? 45 : 0)}'`
      : `${Math.floor(left)}:${String(Math.floor((left % 1) * 60)).padStart(2, '0')}`;
  return { period, clock };
}

export function scoreOf(game: WorldGame, now: number) {
  if (now < game.startsAt) return null;
  const score = scoreAt(game.plan, (now - game.startsAt) / (game.endsAt - game.startsAt));
  return score.sets ? { ...score, kind: 'tennis' } : score;
}

function sportsMarket(sandbox: Sandbox, market: WorldMarket, view: View) {
  const quote = quoteOf(sandbox, market);
  const trading = isTrading(sandbox, market);
  const family = market.sports?.marketType === 'moneyline' ? 'winner' : 'total';
  const isEsports = market.event.tags.includes('esports');
  return {
    id: market.id,
    conditionId: market.conditionId,
    question: market.question,
    outcomes: market.outcomes,
    outcomePrices: [quote.price, Number((1 - quote.price).toFixed(4))],
    clobTokenIds: market.tokenIds,
    negRisk: market.negRisk,
    bestBid: quote.bid,
    bestAsk: quote.ask,
    lastTradePrice: quote.last,
    sportsMarketType: market.sports?.marketType,
    ...(market.sports?.line != null && { line: market.sports.line }),
    groupItemTitle: market.groupItemTitle,
    slug: market.slug,
    active: trading,
    closed: !trading,
    archived: false,
    acceptingOrders: trading,
    volume: Math.round(volumeOf(market.event, sandbox.now()) / market.event.markets.length),
    ...(isEsports && {
      esports: { scope: { kind: 'series', number: null }, family, line: null, unit: 'maps' },
    }),
    ...(view.includeCombos && { comboEligibility: comboEligibility(sandbox, market) }),
  };
}

/** One game with its teams, score and markets. */
export function hubGame(sandbox: Sandbox, game: WorldGame, view: View) {
  const now = sandbox.now();
  const { plan, league } = game;
  const live = isLive(game, now);
  const markets = game.events.flatMap((event) => event.markets);
  const { period, clock } = periodAt(game, now);
  const pickable = markets.filter((market) => comboEligibility(sandbox, market).state === 'eligible');
  const { home, away } = scoreAt(plan, (now - game.startsAt) / (game.endsAt - game.startsAt));
  return {
    gameId: plan.gameId,
    slug: game.slug,
    league: league.id,
    gameTime: new Date(game.startsAt).toISOString(),
    homeTeam: teamRecord(league, plan.home, view),
    awayTeam: teamRecord(league, plan.away, view),
    live,
    ...(now >= game.startsAt && { period }),
    ...(live && clock && { timeRemaining: clock }),
    score: scoreOf(game, now),
    ...(league.sport === 'esports' && {
      esports: {
        bestOf: 3,
        currentGame: live ? home + away + 1 : null,
        gameTitle: league.id,
        tournament: `${league.name} Winter Series`,
      },
    }),
    ...(league.sport === 'tennis' && { tournament: { seriesTitle: 'Harbor City Open' } }),
    volume: game.events.reduce((sum, event) => sum + volumeOf(event, now), 0),
    comboPickCount: pickable.length * 2,
    markets: markets.map((market) => sportsMarket(sandbox, market, view)),
    image: `${view.origin}${motifArt(league.motif, game.slug)}`,
    eventWeek: 1 + (Math.floor(game.startsAt / (7 * DAY)) % 38),
  };
}

export type HubGameRecord = ReturnType<typeof hubGame>;

export function leagueRecord(sandbox: Sandbox, league: League, view: View) {
  const games = allGames(sandbox).filter((game) => game.league === league && sandbox.now() < game.endsAt);
  return {
    id: league.id,
    name: league.name,
    sport: league.sport,
    image: `${view.origin}${motifArt(league.motif, league.id)}`,
    marketCount: games.reduce((sum, { events }) => sum + events.flatMap(({ markets }) => markets).length, 0),
    gameCount: games.length,
  };
}

/** Questions about a league that no single game decides. */
export function futuresOf(sandbox: Sandbox, leagueId?: string): WorldEvent[] {
  const leagues = leagueId ? [leagueId] : LEAGUES.map(({ id }) => id);
  return allEvents(sandbox).filter(
    (event) =>
      event.odds.kind !== 'game' &&
      event.tags.some((tag) => leagues.includes(tag) || (!leagueId && tag === 'sports')) &&
      eventStatus(sandbox, event) === 'active',
  );
}
