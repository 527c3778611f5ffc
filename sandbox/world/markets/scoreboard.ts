import { digest } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { hashText } from '../noise.ts';
import type { League } from './catalogue/leagueModel.ts';
import { leagueById } from './catalogue/leagues.ts';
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

/** How a sport's feed names its periods, and how many minutes each has where there is a clock. */
const PERIODS: Record<string, { codes: readonly string[]; minutes?: number }> = {
  basketball: { codes: ['q1', 'q2', 'HT', 'q3', 'q4'], minutes: 12 },
  football: { codes: ['1', '2', 'HALF', '3', '4'], minutes: 15 },
  hockey: { codes: ['P1', 'P2', 'P3'], minutes: 20 },
  baseball: { codes: ['1', '2', '3', '4', '5', '6', '7', '8', '9'] },
  soccer: { codes: ['1h', 'HT', '2h'], minutes: 45 },
  tennis: { codes: ['s1', 's2', 's3'] },
  mma: { codes: ['R1', 'R2', 'R3'] },
  esports: { codes: ['1/3', '2/3', '3/3'] },
};

const BREAKS = ['HT', 'HALF'];
export const isBreak = (period: string): boolean => BREAKS.includes(period);

/** The period that is being played, or the last one, and the clock for sports that have one. */
export function playedPeriodAt(game: WorldGame, now: number): { period: string; clock?: string } {
  const { codes, minutes } = PERIODS[game.league.sport] ?? { codes: ['1'] };
  const played = Math.min(Math.max(playedAt(game, now), 0), 1);
  if (game.plan.scoring !== 'points') {
    const { home, away } = scoreAt(game.plan, played);
    // The game that decides a match is its last.
    const number = home + away - (played === 1 ? 1 : 0);
    return { period: codes[Math.min(number, codes.length - 1)] ?? 'Live' };
  }
  // A game that was ended early was ended in the period of that moment.
  const position = Math.min(played * (game.plan.endedAfter ?? 1), 1 - 1e-6) * codes.length;
  const period = codes[Math.floor(position)] ?? 'Live';
  if (isBreak(period) || minutes === undefined) return { period };
  const left = (1 - (position % 1)) * minutes;
  const clock =
    game.league.sport === 'soccer'
      ? `${Math.floor(minutes - left) + (period === '2h' ? 45 : 0)}'`
      : `${Math.floor(left)}:${String(Math.floor((left % 1) * 60)).padStart(2, '0')}`;
  return { period, clock };
}

/** Some feeds have no word for the end of a game, and go on naming the period that was played last. */
export const namesLastPeriod = ({ plan }: WorldGame) => hashText(`final/${plan.gameId}`) % 2 === 0;

/** The same for a game's record. One that was ended early says so, as nobody could tell by its period. */
export const periodAt = (game: WorldGame, now: number): { period: string; clock?: string } =>
  now < game.endsAt || (namesLastPeriod(game) && game.plan.endedAfter === undefined)
    ? playedPeriodAt(game, now)
    : { period: game.league.sport === 'soccer' ? 'FT' : 'Final' };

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
