/*
 * Keeps a log of the experience points that each person earns and tells subscribers of new awards.
 * `xpFor` works out the points for a dollar amount but records nothing; `awardXp` records whatever
 * number it is given. Which awards have been shown is kept apart from the log, in a set of the
 * award objects themselves.
 */
import { type Json, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';

type Action = 'swap' | 'onramp' | 'offramp';

/**
 * `min` belongs to a tier and `max` does not, so a swap of exactly $100 earns at 1.5. A `max` of
 * null means no upper end.
 */
export const XP_CONFIG = {
  capPerActionXp: 500,
  tiers: {
    swap: [
      { min: 1, max: 100, xpPerDollar: 1 },
      { min: 100, max: 1000, xpPerDollar: 1.5 },
      { min: 1000, max: null, xpPerDollar: 2 },
    ],
    onramp: [{ min: 10, max: null, xpPerDollar: 2 }],
    offramp: [{ min: 10, max: null, xpPerDollar: 0.5 }],
  },
};

export interface XpLog {
  id: string;
  action: string;
  xp: number;
  reason: string;
  createdAt: string;
  /** Where in the app its notice leads. */
  deepLink?: string;
}

const logs = defineState(() => new Map<string, XpLog[]>());

/** What a person has earned, newest first. */
export function xpLogsOf(sandbox: Sandbox, personId: string): readonly XpLog[] {
  return logs(sandbox).get(personId) ?? [];
}

export const xpOf = (sandbox: Sandbox, personId: string): number =>
  xpLogsOf(sandbox, personId).reduce((sum, { xp }) => sum + xp, 0);

export function awardXp(
  sandbox: Sandbox,
  personId: string,
  action: string,
  xp: number,
  reason: string,
  deepLink?: string,
): void {
  const before = xpLogsOf(sandbox, personId);
  // The log only grows, so its length gives each award of a person a different number.
  const id = stableId('xp', personId, before.length);
  const log = { id, action, xp, reason, createdAt: new Date(sandbox.now()).toISOString(), deepLink };
  logs(sandbox).set(personId, [log, ...before]);
  // Called after the award is stored, so a listener that asks for the total finds it included.
  for (const listener of listeners(sandbox)) listener(personId, log);
}

type Listener = (personId: string, award: XpLog) => void;

const listeners = defineState(() => new Set<Listener>());
const acknowledged = defineState(() => new Set<XpLog>());

export function subscribeToAwards(sandbox: Sandbox, listener: Listener): () => void {
  listeners(sandbox).add(listener);
  return () => void listeners(sandbox).delete(listener);
}

/** The awards that no app has shown to the person yet, oldest first. */
export function unacknowledgedAwards(sandbox: Sandbox, personId: string): XpLog[] {
  // `filter` makes a new array, so `reverse` leaves the stored order alone.
  return xpLogsOf(sandbox, personId)
    .filter((award) => !acknowledged(sandbox).has(award))
    .reverse();
}

export function acknowledgeAwards(sandbox: Sandbox, personId: string, ids: readonly string[]): void {
  for (const award of xpLogsOf(sandbox, personId)) {
    if (ids.includes(award.id)) acknowledged(sandbox).add(award);
  }
}

export function xpFor(action: string, usd: number): Json & { xp: number } {
  // Own keys only: an action such as "toString" would otherwise find an inherited member instead
  // of no tiers.
  const tiers = Object.hasOwn(XP_CONFIG.tiers, action) ? XP_CONFIG.tiers[action as Action] : [];
  // One tier prices the whole amount: a swap of $150 earns 225, not 100 plus 75. One of $400 would
  // earn 600 and is cut to 500; below the lowest `min` it is 0.
  const tier = tiers.find(({ min, max }) => usd >= min && (max === null || usd < max));
  return tier
    ? { xp: Math.min(Math.floor(usd * tier.xpPerDollar), XP_CONFIG.capPerActionXp), tier }
    : { xp: 0 };
}
