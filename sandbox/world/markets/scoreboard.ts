import { digest } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { type League, leagueById } from './catalogue/leagues.ts';
import { type GamePlan, HOUR, MINUTE, type WorldEvent } from './catalogue/worldModel.ts';
import { scoreAt } from './games.ts';
import { allEvents, isTrading } from './world.ts';

/** How every game stands: for the sports screens and for the live scores. */

/** All events of a game are gathered into one record. */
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

const playedAt = ({ startsAt, endsAt }: WorldGame, now: number) => (now - startsAt) / (endsAt - startsAt);

const PERIODS: Record<string, readonly string[]> = {
  basketball: ['q1', 'q2', 'HT', 'q3', 'q4'],
  soccer: ['1h', 'HT', '2h'],
  tennis: ['s1', 's2', 's3'],
  esports: ['1/3', '2/3', '3/3'],
};

/** The period that is being played, and the clock for sports that have one. */
export function periodAt(game: WorldGame, now: number): { period: string; clock?: string } {
  const played = playedAt(game, now);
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
  const score = scoreAt(game.plan, playedAt(game, now));
  return score.sets ? { ...score, kind: 'tennis' } : score;
}

const home = defineState(() => ({ edition: 0 }));

/** Says that the sports home has changed in another way than by its games. */
export const renewHome = (sandbox: Sandbox): void => {
  home(sandbox).edition += 1;
};

/**
 * Names the state of the sports home: it changes when games begin and end, when their markets close, and with every few
 * minutes' prices.
 */
export function homeRevision(sandbox: Sandbox): string {
  const now = sandbox.now();
  const open = allGames(sandbox).filter(({ endsAt }) => now < endsAt);
  const standing = open.map((game) => [
    game.plan.gameId,
    isLive(game, now),
    game.events[0]?.markets.filter((market) => isTrading(sandbox, market)).length,
  ]);
  return digest(home(sandbox).edition, Math.floor(now / (2 * MINUTE)), standing).slice(0, 16);
}
