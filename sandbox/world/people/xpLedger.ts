import { type Json, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';

type Action = 'swap' | 'onramp' | 'offramp';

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
): void {
  const before = xpLogsOf(sandbox, personId);
  const id = stableId('xp', personId, before.length);
  const log = { id, action, xp, reason, createdAt: new Date(sandbox.now()).toISOString() };
  logs(sandbox).set(personId, [log, ...before]);
}

export function xpFor(action: string, usd: number): Json & { xp: number } {
  const tiers = Object.hasOwn(XP_CONFIG.tiers, action) ? XP_CONFIG.tiers[action as Action] : [];
  const tier = tiers.find(({ min, max }) => usd >= min && (max === null || usd < max));
  return tier
    ? { xp: Math.min(Math.floor(usd * tier.xpPerDollar), XP_CONFIG.capPerActionXp), tier }
    : { xp: 0 };
}
