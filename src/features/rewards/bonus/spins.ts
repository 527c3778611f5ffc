import { deviceHome } from '@/core/stores/homes';
import { isClaimed, isOnItsWay, type SurpriseBonusRecord } from './bonusRecords';

export type SpinOutcome = 'win' | 'lose';

/** The last time that somebody turned the wheel. */
export interface Spin {
  at: number;
  outcome: SpinOutcome;
}

const DAY_MS = 86_400_000;
const dayOf = (moment: number) => Math.floor(moment / DAY_MS);
/** Everybody's next day begins at midnight UTC. */
export const nextDayAfter = (moment: number): number => (dayOf(moment) + 1) * DAY_MS;

/** It outlives a sign-out, which would otherwise be worth another spin. */
const keyOf = (subject: string) => `surprise-bonus.spin:${subject}`;

/** One number is kept: when it was, below zero for a spin that won nothing. */
export async function readSpin(subject: string): Promise<Spin | undefined> {
  const text = await deviceHome.async.getItem(keyOf(subject)).catch(() => null);
  const number = Number(text);
  return number ? { at: Math.abs(number), outcome: number > 0 ? 'win' : 'lose' } : undefined;
}

export const saveSpin = (subject: string, { at, outcome }: Spin): Promise<void> =>
  deviceHome.async.setItem(keyOf(subject), String(outcome === 'win' ? at : -at));

const claimableBonuses = (bonuses: readonly SurpriseBonusRecord[], now: number) =>
  bonuses.filter(({ status, expiresAt }) => status === 'pending' && (expiresAt ?? Infinity) > now);

/** A spin wins exactly when something can be claimed. */
export function newSpin(bonuses: readonly SurpriseBonusRecord[], now: number): Spin {
  return {
    outcome: claimableBonuses(bonuses, now).length > 0 ? 'win' : 'lose',
    // No older than what it wins, even where the device's clock is behind.
    at: Math.max(now, ...bonuses.map(({ createdAt }) => createdAt ?? 0)),
  };
}

/** Where somebody stands today: whether they have spun, and what came of it. */
export function readStanding(bonuses: readonly SurpriseBonusRecord[], spin: Spin | undefined, now: number) {
  // A clock that was far ahead when they spun must not lock the wheel for months.
  const isToday = spin !== undefined && dayOf(spin.at) >= dayOf(now) && spin.at < now + DAY_MS;
  if (!isToday) return { hasCompletedSpin: false, outcome: 'lose' as const };
  const { at, outcome } = spin;
  const claimable = claimableBonuses(bonuses, now);
  const won = claimable.filter(({ createdAt }) => outcome === 'win' && (createdAt ?? 0) <= at);
  // What has arrived since then is worth another spin, once the last win is claimed.
  if (claimable.length > 0 && won.length === 0) return { hasCompletedSpin: false, outcome: 'lose' as const };
  const timeOfClaim = (bonus: SurpriseBonusRecord) => bonus.claimedAt ?? (isOnItsWay(bonus) ? now : 0);
  const claimed = bonuses.filter(
    (bonus) => isClaimed(bonus) && outcome === 'win' && dayOf(timeOfClaim(bonus)) >= dayOf(at),
  );
  return {
    hasCompletedSpin: true,
    outcome,
    pendingBonus: won.sort((one, other) => (one.expiresAt ?? Infinity) - (other.expiresAt ?? Infinity))[0],
    claimedBonus: claimed.sort((one, other) => timeOfClaim(other) - timeOfClaim(one))[0],
  };
}
