import { numberOrZero } from '@/core/markets/numbers';
import { isRecord } from '@/core/records';
import { requestSeasonXp, type SeasonXpSdk } from './seasonXpRequest';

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

type Figure = number | string | null;

interface RawRewards {
  cashBonusUsd?: Figure;
  totalCashBudgetUsd?: Figure;
  cashCommittedUsd?: Figure;
}

interface RawRequirement {
  minAmountUsd?: number | null;
  maxCompletionsPerUser?: number | null;
}

/** As servers send it: of today, or of earlier days with `action` and `reward`. */
export interface RawSeasonXpCampaign {
  id: string;
  title: string;
  description?: string;
  status: string;
  startsAt?: string | null;
  endsAt?: string | null;
  actionRequirement?: (RawRequirement & { actionType?: string | null }) | null;
  action?:
    | (RawRequirement & { type?: string | null; deepLink?: string | null; externalUrl?: string | null })
    | null;
  rewards?: (RawRewards & { xpPoints?: Figure }) | null;
  reward?: (RawRewards & { xp?: Figure }) | null;
  notification?: { deepLink?: string | null } | null;
  task: {
    id: string;
    title: string;
    description?: string;
    points: number;
    type?: string;
    requiresVerification?: boolean;
    externalUrl?: string | null;
    isDaily?: boolean;
    requirements?: unknown;
    actionType?: string;
    isAction?: boolean;
    verificationData?: unknown;
    actionEvent?: unknown;
    startsAt?: string | null;
    endsAt?: string | null;
    campaignId?: string | null;
    createdBy?: string | null;
    metadata?: Metadata | null;
  };
  userState?: {
    completed?: boolean;
    status?: string | null;
    completedCount?: Figure;
    verificationData?: unknown;
    verificationStatus?: string | null;
    verificationId?: string | null;
  } | null;
  completionCount?: number | null;
  createdBy?: string | null;
  metadata?: Metadata | null;
}

/** Something that has earned XP. */
export interface SeasonXpEvent {
  id: string;
  /** "daily_check_in", "x_link", … */
  actionType: string;
  reason?: string;
  amountXp: number;
  occurredAt: string;
}

export interface SeasonXpEventsPage {
  items: SeasonXpEvent[];
  nextCursor: string | null;
}

export async function fetchSeasonXpCampaigns(sdk: SeasonXpSdk): Promise<SeasonXpCampaign[]> {
  const answer = await requestSeasonXp(sdk, '/xp/campaigns', 'Failed to fetch Season XP campaigns');
  const { data, campaigns } = isRecord(answer) ? answer : {};
  const list = (isRecord(data) ? data.campaigns : undefined) ?? campaigns;
  if (!Array.isArray(list)) throw new Error('Invalid Season XP campaigns response');
  return normalizeSeasonXpCampaigns(list);
}

export async function fetchSeasonXpEvents(sdk: SeasonXpSdk, limit = 20): Promise<SeasonXpEventsPage> {
  const answer = await requestSeasonXp(sdk, `/xp/events?limit=${limit}`, 'Failed to fetch Season XP events');
  const data = isRecord(answer) && answer.success && isRecord(answer.data) ? answer.data : {};
  if (!Array.isArray(data.items)) throw new Error('Invalid Season XP events response');
  return { items: data.items, nextCursor: (data.nextCursor as string | null | undefined) ?? null };
}

/** One record for each campaign, whichever way the server writes it. Fails when one has no task. */
export const normalizeSeasonXpCampaigns = (campaigns: readonly RawSeasonXpCampaign[]): SeasonXpCampaign[] =>
  campaigns.map(normalizeCampaign);

function normalizeCampaign(raw: RawSeasonXpCampaign): SeasonXpCampaign {
  const rewards = readRewards(raw);
  const userState = readUserState(raw.userState ?? {});
  return {
    id: raw.id,
    title: raw.title,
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

function readRequirement({
  actionRequirement,
  action,
  task,
}: RawSeasonXpCampaign): CampaignActionRequirement | null {
  const asked = actionRequirement?.actionType ?? action?.type ?? task.actionType ?? task.type;
  const actionType = CAMPAIGN_ACTIONS.find((known) => known === asked);
  if (!actionType) return null;
  return {
    actionType,
    minAmountUsd: actionRequirement?.minAmountUsd ?? action?.minAmountUsd,
    maxCompletionsPerUser: actionRequirement?.maxCompletionsPerUser ?? action?.maxCompletionsPerUser,
  };
}

function readRewards({ rewards, reward, task }: RawSeasonXpCampaign): CampaignRewards {
  const xp = numberOrZero(rewards?.xpPoints ?? reward?.xp ?? task.points);
  return {
    xpPoints: Math.max(0, Math.floor(xp)),
    cashBonusUsd: numberOrZero(rewards?.cashBonusUsd ?? reward?.cashBonusUsd),
    totalCashBudgetUsd: rewards?.totalCashBudgetUsd ?? reward?.totalCashBudgetUsd ?? null,
    cashCommittedUsd: numberOrZero(rewards?.cashCommittedUsd ?? reward?.cashCommittedUsd),
  };
}

function readUserState(raw: NonNullable<RawSeasonXpCampaign['userState']>): CampaignUserState {
  const completed = Boolean(raw.completed);
  return {
    completed,
    status: raw.status ?? (completed ? 'completed' : 'available'),
    completedCount: numberOrZero(raw.completedCount),
    verificationData: raw.verificationData ?? null,
    verificationStatus: raw.verificationStatus ?? null,
    verificationId: raw.verificationId ?? null,
  };
}

const TASK_STATUSES = ['completed', 'awaiting_review', 'claimed'] as const;

function readTask(raw: RawSeasonXpCampaign, xpPoints: number, userState: CampaignUserState): CampaignTask {
  const { task } = raw;
  return {
    id: task.id,
    title: task.title,
    description: task.description,
    points: xpPoints > 0 ? xpPoints : task.points,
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
