import type { Sandbox } from '../../sandbox.ts';
import { xpOf } from '../people/xpLedger.ts';

/** The running XP programme: what it pays, and its tiers. */

interface ActionRule {
  baseXp: number;
  sqrtMultiplier: number;
  maxXp: number;
}

const rules: Record<string, ActionRule> = {
  prediction_trade: { baseXp: 5, sqrtMultiplier: 2, maxXp: 100 },
  hip4_trade: { baseXp: 10, sqrtMultiplier: 5, maxXp: 100 },
  combo_execution: { baseXp: 15, sqrtMultiplier: 5, maxXp: 150 },
  deposit: { baseXp: 5, sqrtMultiplier: 1, maxXp: 50 },
};

export const SEASON = {
  id: 'season-one',
  name: 'Season One',
  status: 'active',
  config: { xLinkXp: 50, actionXpRules: rules },
};

/** What an action of this size earns; nothing below a dollar. */
export function ruledXp(action: string, usd: number): number {
  if (action === 'x_link') return SEASON.config.xLinkXp;
  const rule = rules[action];
  if (!rule || usd < 1) return 0;
  return Math.min(rule.maxXp, rule.baseXp + Math.floor(rule.sqrtMultiplier * Math.sqrt(usd)));
}

const TIERS = [
  { tier: 'bronze', minXp: 0 },
  { tier: 'silver', minXp: 490 },
  { tier: 'gold', minXp: 1500 },
  { tier: 'platinum', minXp: 5000 },
  { tier: 'diamond', minXp: 10_000 },
] as const;

/** The weight of everybody else in the season's airdrop. */
const CROWD_WEIGHT = 100_000;

/** Where somebody stands, worked out from the one log of XP. */
export function standingOf(sandbox: Sandbox, personId: string) {
  const xp = xpOf(sandbox, personId);
  const place = TIERS.findLastIndex(({ minXp }) => xp >= minXp);
  const { tier, minXp } = TIERS[place] ?? TIERS[0];
  const next = TIERS[place + 1];
  return {
    xp,
    weight: xp,
    tier,
    nextTier: next?.tier ?? null,
    xpToNextTier: next ? next.minXp - xp : 0,
    progressToNextTier: next ? (xp - minXp) / (next.minXp - minXp) : 1,
  };
}

export function allocationOf(sandbox: Sandbox, personId: string) {
  const userWeight = xpOf(sandbox, personId);
  const seasonTotalWeight = CROWD_WEIGHT + userWeight;
  return { userWeight, seasonTotalWeight, sharePercent: (userWeight / seasonTotalWeight) * 100 };
}
