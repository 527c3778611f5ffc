import * as v from 'valibot';
import { isFiniteNumber, isRecord } from '@/core/records';
import {
  AnyText,
  Figure,
  FilledText,
  Flag,
  KnownFigure,
  maybe,
  orNull,
  plainObject,
  validValues,
} from '@/core/schemas';
import { formatNumber } from '@/platform/formats';
import { requestSeasonXp, type SeasonXpSdk } from './seasonXpRequest';
import { toWhole } from './toWhole';

/** How much XP an action earns by its size. */
const ActionXpRule = v.object({
  baseXp: KnownFigure,
  sqrtMultiplier: KnownFigure,
  /** The most that one action earns. */
  maxXp: KnownFigure,
});

/** The running XP programme and its rules. */
export const SeasonXpSeason = v.looseObject({
  /** XP is awarded only while it is "active". */
  status: AnyText,
  config: maybe(
    plainObject({
      /** For linking an X account. */
      xLinkXp: Figure,
      actionXpRules: maybe(validValues(ActionXpRule)),
    }),
  ),
});
export type SeasonXpSeason = v.InferOutput<typeof SeasonXpSeason>;

const standing = {
  xp: Figure,
  /** Sets the share of the airdrop. */
  weight: Figure,
  tier: AnyText,
  nextTier: orNull(FilledText),
  xpToNextTier: Figure,
  /** From 0 to 1. */
  progressToNextTier: Figure,
};
/** Where somebody stands in the season. A figure that is missing is not known. */
export const SeasonStanding = plainObject(standing);
export type SeasonStanding = v.InferOutput<typeof SeasonStanding>;

const MaybeText = maybe(v.string());

const CheckIns = plainObject({
  claimedToday: Flag,
  /** Days in a row. */
  currentStreak: Figure,
  lastClaimedAt: MaybeText,
  /** The UTC day of the last claim: "2026-03-01". */
  lastClaimedDayKey: MaybeText,
});

export const SeasonXpBalance = plainObject({
  ...standing,
  lastEventAt: MaybeText,
  dailyCheckIn: v.fallback(CheckIns, { claimedToday: false }),
  airdropAllocation: maybe(
    plainObject({
      userWeight: Figure,
      /** The weight of everybody together. */
      seasonTotalWeight: Figure,
      sharePercent: Figure,
    }),
  ),
});
export type SeasonXpBalance = v.InferOutput<typeof SeasonXpBalance>;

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
  return readData(SeasonXpBalance, answer, 'Invalid Season XP balance response');
}

export async function fetchSeasonXpSeason(sdk: SeasonXpSdk): Promise<SeasonXpSeason> {
  const answer = await requestSeasonXp(sdk, '/xp/season', 'Failed to fetch Season XP season');
  return readData(SeasonXpSeason, answer, 'Invalid Season XP season response');
}

function readData<Data>(schema: v.GenericSchema<unknown, Data>, answer: unknown, failure: string): Data {
  const data = v.safeParse(schema, isRecord(answer) && answer.success ? answer.data : undefined);
  if (data.success) return data.output;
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
  if (!rule || rule.maxXp <= 0) return null;
  if (!isFiniteNumber(amountUsd) || amountUsd < SEASON_XP_MIN_ACTION_USD) return null;
  const earned = rule.baseXp + Math.floor(rule.sqrtMultiplier * Math.sqrt(amountUsd));
  return toEarnedXp(Math.min(rule.maxXp, earned));
}

const toEarnedXp = (xp = 0): number | null => (xp > 0 ? Math.trunc(xp) : null);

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

/** How much of the way to the next tier is done: 1 at the top, and nothing while that is not known. */
export const selectTierProgress = (standing: SeasonStanding): number | undefined =>
  isAtTop(standing) ? 1 : standing.progressToNextTier;

/** Whoever still lacks XP for a tier is not at the top, even if it is not named. */
export const isAtTop = ({ nextTier, xpToNextTier = 0 }: SeasonStanding): boolean =>
  nextTier === null && xpToNextTier <= 0;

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
