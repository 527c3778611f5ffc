/*
 * Fetches the campaigns and XP events of a season and turns what the server sends into one settled
 * shape. An answer passes from the request to a check of its envelope, then through a valibot
 * schema, and campaigns go on to a step that merges the present and the earlier field names.
 * Reward and user state are read first and handed to the task, so that both levels of a campaign
 * tell the same story. Nothing is kept between calls. The filter for the other platform's store
 * works on finished campaigns and has to be applied separately by the caller.
 */
import * as v from 'valibot';
import { numberOrZero } from '@/core/markets/numbers';
import { isRecord } from '@/core/records';
import { AnyText, anyRecord, Figure, IdText, knownItems, maybe, orNull, plainObject } from '@/core/schemas';
import { requestSeasonXp, type SeasonXpSdk } from './seasonXpRequest';

/**
 * Both the type below and the runtime lookup in `readRequirement` come from this list, so a new
 * action is added here once. An action that is missing here leaves its campaign in place but with
 * a null `actionRequirement`.
 */
const CAMPAIGN_ACTIONS = [
  'swap',
  'onramp',
  'prediction_trade',
  'combo_execution',
  'custom',
  'review_ios',
  'review_android',
] as const;

type CampaignActionType = (typeof CAMPAIGN_ACTIONS)[number];

type Metadata = Record<string, unknown>;

interface CampaignActionRequirement {
  actionType: CampaignActionType;
  minAmountUsd?: number | null;
  maxCompletionsPerUser?: number | null;
}

interface CampaignRewards {
  xpPoints: number;
  cashBonusUsd: number;
  /**
   * Passed on as it was sent, so it may still be a text such as "500". The other two cash figures
   * are converted to numbers.
   */
  totalCashBudgetUsd: number | string | null;
  cashCommittedUsd: number;
}

interface CampaignUserState {
  completed: boolean;
  /** "available", "awaiting_review", "completed", "claimed", or whatever else the server says. */
  status: string;
  completedCount: number;
  verificationData: unknown;
  verificationStatus: string | null;
  verificationId: string | null;
}

interface CampaignTask {
  id: string;
  title: string;
  description?: string;
  points: number;
  type?: string;
  requiresVerification?: boolean;
  externalUrl?: string;
  isDaily?: boolean;
  requirements?: unknown;
  /** Kept even when no campaign can ask for it. */
  actionType?: string;
  isAction?: boolean;
  completed: boolean;
  completedCount: number;
  /**
   * Narrower than the status in the user state: a status outside this set shows up here as
   * "pending", while the user state keeps the server's word.
   */
  status: 'pending' | 'awaiting_review' | 'completed' | 'claimed';
  verificationData: unknown;
  actionEvent: unknown;
  startsAt: string | null;
  endsAt: string | null;
  campaignId: string;
  createdBy?: string | null;
  metadata: Metadata | null;
}

/** A mission of the season, with how far the person is. */
export interface SeasonXpCampaign {
  id: string;
  title: string;
  description?: string;
  /** "active" while it runs. */
  status: string;
  startsAt: string | null;
  endsAt: string | null;
  actionRequirement: CampaignActionRequirement | null;
  rewards: CampaignRewards;
  notification: { deepLink: string | null };
  task: CampaignTask;
  userState: CampaignUserState;
  completionCount: number;
  createdBy: string;
  metadata: Metadata | null;
}

/** Figures came as texts once. */
const Amount = maybe(v.union([v.number(), v.string()]));
const Name = maybe(v.string());
const Metadata = maybe(anyRecord());
const Anything = v.optional(v.unknown());

/**
 * Spread into both `actionRequirement` and the earlier `action`, so the two spellings accept the
 * same limits and can stand in for one another.
 */
const limits = { minAmountUsd: Figure, maxCompletionsPerUser: Figure };
const cash = { cashBonusUsd: Amount, totalCashBudgetUsd: Amount, cashCommittedUsd: Amount };

const RawTask = plainObject({
  id: Name,
  title: Name,
  description: Name,
  points: Figure,
  type: Name,
  requiresVerification: maybe(v.boolean()),
  externalUrl: Name,
  isDaily: maybe(v.boolean()),
  requirements: Anything,
  actionType: Name,
  isAction: maybe(v.boolean()),
  verificationData: Anything,
  actionEvent: Anything,
  startsAt: Name,
  endsAt: Name,
  campaignId: Name,
  createdBy: Name,
  metadata: Metadata,
});

/** As servers send it: of today, or of earlier days with `action` and `reward`. */
const RawCampaign = v.object({
  id: IdText,
  title: Name,
  description: Name,
  status: AnyText,
  startsAt: Name,
  endsAt: Name,
  actionRequirement: maybe(plainObject({ actionType: Name, ...limits })),
  action: maybe(plainObject({ type: Name, deepLink: Name, externalUrl: Name, ...limits })),
  rewards: maybe(plainObject({ xpPoints: Amount, ...cash })),
  reward: maybe(plainObject({ xp: Amount, ...cash })),
  notification: maybe(plainObject({ deepLink: Name })),
  task: RawTask,
  userState: maybe(
    plainObject({
      completed: maybe(v.boolean()),
      status: Name,
      completedCount: Amount,
      verificationData: Anything,
      verificationStatus: Name,
      verificationId: Name,
    }),
  ),
  completionCount: Figure,
  createdBy: Name,
  metadata: Metadata,
});
/**
 * The campaign after parsing, which is what the readers below take. It shares its name with the
 * schema, as types and values live in separate namespaces.
 */
type RawCampaign = v.InferOutput<typeof RawCampaign>;
/**
 * The shape before parsing, for code that builds server answers by hand, such as the fixtures.
 */
export type RawSeasonXpCampaign = v.InferInput<typeof RawCampaign>;

const SeasonXpEvent = v.object({
  id: IdText,
  /** "daily_check_in", "x_link", … */
  actionType: AnyText,
  reason: Name,
  amountXp: Figure,
  occurredAt: Name,
});
/** Something that has earned XP. */
export type SeasonXpEvent = v.InferOutput<typeof SeasonXpEvent>;

export interface SeasonXpEventsPage {
  items: SeasonXpEvent[];
  nextCursor: string | null;
}

/**
 * Takes the list from `data.campaigns` or, where that is null or absent, from `campaigns` at the
 * top level. An empty list is a valid answer and gives an empty result; anything but an array
 * throws.
 */
export async function fetchSeasonXpCampaigns(sdk: SeasonXpSdk): Promise<SeasonXpCampaign[]> {
  const answer = await requestSeasonXp(sdk, '/xp/campaigns', 'Failed to fetch Season XP campaigns');
  // An answer that is no record becomes an empty one, so it ends in the error below and not in a
  // failed destructuring.
  const { data, campaigns } = isRecord(answer) ? answer : {};
  const list = (isRecord(data) ? data.campaigns : undefined) ?? campaigns;
  if (!Array.isArray(list)) throw new Error('Invalid Season XP campaigns response');
  return normalizeSeasonXpCampaigns(list);
}

/**
 * Unlike the campaigns, events need a truthy `success` as well as a `data` record: `{ success:
 * false, data: { items: [] } }` throws. Pass `nextCursor` on as the sign of further pages; this
 * function itself asks for one page.
 */
export async function fetchSeasonXpEvents(sdk: SeasonXpSdk, limit = 20): Promise<SeasonXpEventsPage> {
  const answer = await requestSeasonXp(sdk, `/xp/events?limit=${limit}`, 'Failed to fetch Season XP events');
  const data = isRecord(answer) && answer.success && isRecord(answer.data) ? answer.data : {};
  if (!Array.isArray(data.items)) throw new Error('Invalid Season XP events response');
  return {
    items: v.parse(knownItems(SeasonXpEvent), data.items),
    nextCursor: v.parse(orNull(IdText), data.nextCursor),
  };
}

/** One record for each campaign, whichever way the server writes it. One without a task is left out. */
export const normalizeSeasonXpCampaigns = (campaigns: readonly unknown[]): SeasonXpCampaign[] =>
  v.parse(knownItems(RawCampaign), campaigns).map(normalizeCampaign);

/**
 * Rewards and user state must be read before the task, which copies from both. An empty title
 * counts as missing because of `||`, so the task's title takes its place, whereas the `??` fields
 * fall back only on null or undefined.
 */
function normalizeCampaign(raw: RawCampaign): SeasonXpCampaign {
  const rewards = readRewards(raw);
  const userState = readUserState(raw.userState);
  return {
    id: raw.id,
    title: raw.title || raw.task.title || '',
    description: raw.description,
    status: raw.status,
    startsAt: raw.startsAt ?? null,
    endsAt: raw.endsAt ?? null,
    actionRequirement: readRequirement(raw),
    rewards,
    notification: { deepLink: raw.notification?.deepLink ?? raw.action?.deepLink ?? null },
    task: readTask(raw, rewards.xpPoints, userState),
    userState,
    completionCount: raw.completionCount ?? 0,
    createdBy: raw.createdBy ?? 'system',
    metadata: raw.metadata ?? null,
  };
}

/**
 * The first action named wins, even when it is unknown: "review" in `actionRequirement` with
 * "swap" in the task gives null, not "swap". Each limit falls back on its own, and a limit of 0 is
 * kept.
 */
function readRequirement({ actionRequirement, action, task }: RawCampaign): CampaignActionRequirement | null {
  const asked = actionRequirement?.actionType ?? action?.type ?? task.actionType ?? task.type;
  const actionType = CAMPAIGN_ACTIONS.find((known) => known === asked);
  if (!actionType) return null;
  return {
    actionType,
    minAmountUsd: actionRequirement?.minAmountUsd ?? action?.minAmountUsd,
    maxCompletionsPerUser: actionRequirement?.maxCompletionsPerUser ?? action?.maxCompletionsPerUser,
  };
}

/**
 * A source is skipped only when it is null or undefined, so an `xpPoints` of 0 hides a `reward.xp`
 * of 40. XP is made whole and not negative: 40.9 gives 40 and -5 gives 0.
 */
function readRewards({ rewards, reward, task }: RawCampaign): CampaignRewards {
  const xp = numberOrZero(rewards?.xpPoints ?? reward?.xp ?? task.points);
  return {
    xpPoints: Math.max(0, Math.floor(xp)),
    cashBonusUsd: numberOrZero(rewards?.cashBonusUsd ?? reward?.cashBonusUsd),
    totalCashBudgetUsd: rewards?.totalCashBudgetUsd ?? reward?.totalCashBudgetUsd ?? null,
    cashCommittedUsd: numberOrZero(rewards?.cashCommittedUsd ?? reward?.cashCommittedUsd),
  };
}

/**
 * Without any state from the server this gives `completed: false` and "available". A status that
 * was sent is not matched against `completed`, so "claimed" can stand beside `completed: false`.
 */
function readUserState(raw: RawCampaign['userState']): CampaignUserState {
  const completed = raw?.completed === true;
  return {
    completed,
    status: raw?.status ?? (completed ? 'completed' : 'available'),
    completedCount: numberOrZero(raw?.completedCount),
    verificationData: raw?.verificationData ?? null,
    verificationStatus: raw?.verificationStatus ?? null,
    verificationId: raw?.verificationId ?? null,
  };
}

/**
 * "pending" is not listed because it is what `readTask` falls back on.
 */
const TASK_STATUSES = ['completed', 'awaiting_review', 'claimed'] as const;

/**
 * The campaign's XP replaces the task's points only when it is above 0: with `rewards.xpPoints` 0
 * and `task.points` 15, the campaign says 0 and the task 15. `createdBy` may stay empty here,
 * although the campaign itself then says "system".
 */
function readTask(raw: RawCampaign, xpPoints: number, userState: CampaignUserState): CampaignTask {
  const { task } = raw;
  return {
    id: task.id ?? '',
    title: task.title ?? '',
    description: task.description,
    points: xpPoints > 0 ? xpPoints : (task.points ?? 0),
    type: task.type,
    requiresVerification: task.requiresVerification,
    externalUrl: task.externalUrl ?? raw.action?.externalUrl ?? undefined,
    isDaily: task.isDaily,
    requirements: task.requirements,
    actionType: task.actionType,
    isAction: task.isAction,
    completed: userState.completed,
    completedCount: userState.completedCount,
    status: TASK_STATUSES.find((status) => status === userState.status) ?? 'pending',
    verificationData: task.verificationData ?? null,
    actionEvent: task.actionEvent ?? null,
    startsAt: task.startsAt ?? null,
    endsAt: task.endsAt ?? null,
    campaignId: task.campaignId ?? raw.id,
    createdBy: task.createdBy ?? raw.createdBy,
    metadata: task.metadata ?? null,
  };
}

/** A phone can't open the other kind's store: the campaigns that lead to Apple's are left out. */
export const filterCampaignsByPlatform = (campaigns: readonly SeasonXpCampaign[]): SeasonXpCampaign[] =>
  campaigns.filter(({ task }) => !task.externalUrl?.includes('https://apps.apple.com/'));
