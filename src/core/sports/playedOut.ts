import { serverNow } from '@/core/serverClock';

/** "q4", "P3", "2h", "s2", "R1", "3/3", "9", and what follows a draw. Breaks and words such as "Delayed" are none. */
const PLAYED_PERIOD = /^(?:[a-z]{0,5} ?(\d+)(?:h|\/\d+)?|ot|so|et|pk)$/i;

interface Standing {
  live: boolean;
  gameTime: string;
  period?: string;
  timeRemaining?: string;
  score: { home?: number; away?: number } | null;
}

/**
 * Some feeds end a game by saying only that it is no longer live, and go on naming the period that was played last. In its
 * first period and without a point, it may still be waited for.
 */
function isPlayedOut({ live, gameTime, period = '', score }: Standing): boolean {
  const [code = ''] = period.split(' - ');
  const played = PLAYED_PERIOD.exec(code.trim());
  if (live || !played || Date.parse(gameTime) > serverNow()) return false;
  return Number(played[1] ?? 2) > 1 || Boolean(score?.home || score?.away);
}

/** The record of a game that is over says so in its period. */
export const withEnd = <Game extends Standing>(game: Game): Game =>
  isPlayedOut(game) ? { ...game, period: 'Final', timeRemaining: undefined } : game;
