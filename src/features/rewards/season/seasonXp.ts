import { isFiniteNumber, isRecord } from '@/core/records';
import { formatNumber } from '@/platform/formats';
import { requestSeasonXp, type SeasonXpSdk } from './seasonXpRequest';
import { toWhole } from './toWhole';

/** How much XP an action earns by its size. */
interface ActionXpRule {
  baseXp: number;
  sqrtMultiplier: number;
  /** The most that one action earns. */
  maxXp: number;
}

/** The running XP programme and its rules. */
export interface SeasonXpSeason {
  /** XP is awarded only while it is "active". */
  status: string;
  config?: {
    /** For linking an X account. */
    xLinkXp?: number;
    actionXpRules?: Record<string, ActionXpRule>;
  };
  [field: string]: unknown;
}

/** Where somebody stands in the season. */
export interface SeasonStanding {
  xp: number;
  /** Sets the share of the airdrop. */
  weight: number;
  tier: string;
  nextTier: string | null;
  xpToNextTier: number;
  /** From 0 to 1. */
  progressToNextTier: number;
}

export interface SeasonXpBalance extends SeasonStanding {
  lastEventAt?: string | null;
  dailyCheckIn: {
    claimedToday: boolean;
    /** Days in a row. */
    currentStreak: number;
    lastClaimedAt?: string | null;
    /** The UTC day of the last claim: "2026-03-01". */
    lastClaimedDayKey?: string | null;
  };
  airdropAllocation?: {
    userWeight: number;
    /** The weight of everybody together. */
    seasonTotalWeight: number;
    sharePercent: number;
  };
}

export interface SeasonXpProfileProgress {
  level: number;
  xp: number;
  /** The XP at which the next level is reached. */
  nextLevelXp: number;
}

export interface SeasonAirdropAllocation {
  weightLabel: string;
  shareLabel: string;
  poolWeightLabel: string;
}

/** A smaller action earns nothing. */
export const SEASON_XP_MIN_ACTION_USD = 1;

export const SEASON_XP_TIER_MILESTONES = [
  { tier: 'bronze', minXp: 0, displayLevel: 1 },
  { tier: 'silver', minXp: 490, displayLevel: 3 },
  { tier: 'gold', minXp: 1500, displayLevel: 5 },
  { tier: 'platinum', minXp: 5000, displayLevel: 7 },
  { tier: 'diamond', minXp: 10_000, displayLevel: 9 },
] as const;

const LEVEL_OF_TIER = new Map<string, number>(
  SEASON_XP_TIER_MILESTONES.map(({ tier, displayLevel }) => [tier, displayLevel]),
);

const OG_XP = 1200;

export async function fetchSeasonXpBalance(sdk: SeasonXpSdk): Promise<SeasonXpBalance> {
  const answer = await requestSeasonXp(sdk, '/xp/me', 'Failed to fetch Season XP balance');
  return readData<SeasonXpBalance>(answer, 'Invalid Season XP balance response');
}

export async function fetchSeasonXpSeason(sdk: SeasonXpSdk): Promise<SeasonXpSeason> {
  const answer = await requestSeasonXp(sdk, '/xp/season', 'Failed to fetch Season XP season');
  return readData<SeasonXpSeason>(answer, 'Invalid Season XP season response');
}

/** The fields are taken on trust: what is missing or odd counts as nothing in the figures below. */
function readData<Data>(answer: unknown, failure: string): Data {
  if (isRecord(answer) && answer.success && answer.data) return answer.data as Data;
  throw new Error(failure);
}

export const selectSeasonXpAvailable = (season: SeasonXpSeason | null | undefined): boolean =>
  season?.status === 'active';

/** What an action earns in this season, or null when that is nothing. Linking X has no size. */
export function selectXpForAction(
  season: SeasonXpSeason | null | undefined,
  action: string,
  amountUsd?: number | null,
): number | null {
  if (!season || !selectSeasonXpAvailable(season)) return null;
  const { xLinkXp, actionXpRules = {} } = season.config ?? {};
  if (action === 'x_link') return toEarnedXp(xLinkXp);
  const rule = Object.hasOwn(actionXpRules, action) ? actionXpRules[action] : undefined;
  if (!isRecord(rule) || !isFiniteNumber(rule.baseXp) || !isFiniteNumber(rule.sqrtMultiplier)) return null;
  if (!isFiniteNumber(rule.maxXp) || rule.maxXp <= 0) return null;
  if (!isFiniteNumber(amountUsd) || amountUsd < SEASON_XP_MIN_ACTION_USD) return null;
  const earned = rule.baseXp + Math.floor(rule.sqrtMultiplier * Math.sqrt(amountUsd));
  return toEarnedXp(Math.min(rule.maxXp, earned));
}

const toEarnedXp = (xp: unknown): number | null => (isFiniteNumber(xp) && xp > 0 ? Math.trunc(xp) : null);

export function selectSeasonXpProfileProgress(
  balance: SeasonXpBalance | null | undefined,
): SeasonXpProfileProgress {
  if (!balance) return { level: 1, xp: 0, nextLevelXp: 1 };
  const xp = toWhole(balance.xp);
  const missing = toWhole(balance.xpToNextTier);
  return {
    level: LEVEL_OF_TIER.get(balance.tier) ?? 1,
    xp,
    nextLevelXp: missing > 0 ? xp + missing : Math.max(1, xp),
  };
}

/** Whether somebody has been around long enough for the "OG" mark. */
export const selectSeasonXpOgStatus = (balance: SeasonXpBalance | null | undefined): boolean =>
  toWhole(balance?.xp) >= OG_XP;

/** Somebody's part of the airdrop, in words. */
export function selectSeasonAirdropAllocation(
  balance: SeasonXpBalance | null | undefined,
): SeasonAirdropAllocation {
  const allocation = balance?.airdropAllocation;
  const weight = toWhole(allocation?.userWeight ?? balance?.weight);
  const poolWeight = toWhole(allocation?.seasonTotalWeight ?? weight);
  const ownShare = poolWeight > 0 ? (weight / poolWeight) * 100 : 0;
  const share = isFiniteNumber(allocation?.sharePercent) ? allocation.sharePercent : ownShare;
  return {
    weightLabel: formatNumber(weight),
    shareLabel: `${share.toFixed(2)}%`,
    poolWeightLabel: formatNumber(poolWeight),
  };
}
