import { defineState, type Sandbox } from '../../sandbox.ts';
import { firstSteps } from '../people/firstSteps.ts';
import { awardXp } from '../people/xpLedger.ts';

const DAY = 86_400_000;

interface CheckIns {
  /** Days in a row, up to the last check-in. */
  streak: number;
  /** Counted from 1970, in UTC. */
  lastDay: number | null;
  lastAt: number | null;
}

const state = defineState(() => ({ people: new Map<string, CheckIns>(), daysAhead: 0 }));

const today = (sandbox: Sandbox) => Math.floor(sandbox.now() / DAY) + state(sandbox).daysAhead;

/** For check-ins it is the next UTC day; for everything else time goes on as before. */
export function beginNextDay(sandbox: Sandbox): void {
  state(sandbox).daysAhead += 1;
}

/** Somebody has been here so many days in a row, up to yesterday. None: they have never checked in. */
export function giveStreak(sandbox: Sandbox, personId: string, streak: number): void {
  const lastDay = streak > 0 ? today(sandbox) - 1 : null;
  state(sandbox).people.set(personId, { streak, lastDay, lastAt: lastDay && lastDay * DAY });
}

function recordOf(sandbox: Sandbox, personId: string): CheckIns {
  const { people } = state(sandbox);
  const known = people.get(personId);
  if (known) return known;
  // People who have the app's greetings behind them have been rewarded today, too.
  const fresh: CheckIns = firstSteps(sandbox).areDue
    ? { streak: 0, lastDay: null, lastAt: null }
    : { streak: 1, lastDay: today(sandbox), lastAt: sandbox.now() };
  people.set(personId, fresh);
  return fresh;
}

/** Where somebody's streak stands; a missed day has ended it. */
export function checkInsOf(sandbox: Sandbox, personId: string) {
  const { streak, lastDay, lastAt } = recordOf(sandbox, personId);
  const missed = lastDay === null ? Number.POSITIVE_INFINITY : today(sandbox) - lastDay;
  return {
    isClaimed: missed <= 0,
    streak: missed <= 1 ? streak : 0,
    lastAt,
    lastDayKey: lastDay === null ? null : new Date(lastDay * DAY).toISOString().slice(0, 10),
  };
}

/** The day's reward, once a day (UTC); a missed day starts the streak anew. */
export function checkIn(sandbox: Sandbox, personId: string) {
  const { isClaimed, streak: previous } = checkInsOf(sandbox, personId);
  if (isClaimed) return { awarded: false, xp: 0, previous, streak: previous };
  const streak = previous + 1;
  state(sandbox).people.set(personId, { streak, lastDay: today(sandbox), lastAt: sandbox.now() });
  const xp = Math.min(10 + streak * 2, 50);
  awardXp(sandbox, personId, 'daily_check_in', xp, `Day ${streak}`);
  return { awarded: true, xp, previous, streak };
}
