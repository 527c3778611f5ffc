import { isRecord, readText } from '@/core/records';
import { TASK_BOT_URL } from '@/core/sdk/environment';
import type { SeasonXpCampaign } from '../season/campaigns';
import { requestSeasonXp, type SeasonXpSdk } from '../season/seasonXpRequest';

type ReviewPlatform = 'ios' | 'android';

export interface ReviewVerificationResult {
  verificationId: string;
  status: string;
  /** The same review had been submitted before. */
  duplicate: boolean;
  /** Where the task bot takes over. */
  telegramUrl: string;
}

/** The store that a mission wants the app to be reviewed in, whatever phone this is. */
export function getReviewPlatformForCampaign(campaign: SeasonXpCampaign): ReviewPlatform | null {
  const { actionRequirement, metadata, task, title } = campaign;
  if (actionRequirement?.actionType === 'review_ios') return 'ios';
  if (actionRequirement?.actionType === 'review_android') return 'android';
  const link = task.externalUrl?.toLowerCase() ?? '';
  const titles = `${title} ${task.title}`.toLowerCase();
  return (
    readPlatform(metadata) ??
    readPlatform(task.metadata) ??
    pickPlatform(link.includes('apps.apple.com'), link.includes('play.google.com')) ??
    pickPlatform(titles.includes('app store'), titles.includes('play store'))
  );
}

function readPlatform(metadata: SeasonXpCampaign['metadata']): ReviewPlatform | null {
  const platform = metadata?.canonicalReviewPlatform ?? metadata?.reviewPlatform;
  return platform === 'ios' || platform === 'android' ? platform : null;
}

const pickPlatform = (isApple: boolean, isGoogle: boolean): ReviewPlatform | null =>
  isApple ? 'ios' : isGoogle ? 'android' : null;

/** Registers that the person has reviewed the app; the task bot then looks at the review. */
export async function submitReviewVerificationForCampaign(
  sdk: SeasonXpSdk,
  campaign: SeasonXpCampaign,
): Promise<ReviewVerificationResult> {
  const platform = getReviewPlatformForCampaign(campaign);
  if (!platform) throw new Error('Review campaign platform could not be determined');
  const { id: campaignId, task, actionRequirement } = campaign;
  const actionType = actionRequirement?.actionType ?? task.type;
  const answer = await requestSeasonXp(
    sdk,
    '/xp/verifications/review',
    'Failed to submit review verification',
    { platform, metadata: { campaignId, taskId: task.id, actionType } },
  );
  const data = isRecord(answer) && answer.success === true && isRecord(answer.data) ? answer.data : {};
  const { id, status } = isRecord(data.verification) ? data.verification : {};
  const verificationId = readText(id);
  if (!verificationId) throw new Error('Invalid review verification response');
  return {
    verificationId,
    status: readText(status) ?? 'submitted',
    duplicate: Boolean(data.duplicate),
    telegramUrl: buildTelegramReviewVerificationUrl(campaign, verificationId),
  };
}

const ABSOLUTE_ADDRESS = /^[a-z][a-z\d+.-]*:\/\//i;

/** A mission may name a bot of its own. Its link may also be a page of the app, where no bot can be met. */
export function buildTelegramReviewVerificationUrl(
  { notification: { deepLink } }: SeasonXpCampaign,
  verificationId: string,
): string {
  const bot = deepLink && ABSOLUTE_ADDRESS.test(deepLink) ? deepLink : TASK_BOT_URL;
  return `${bot}${bot.includes('?') ? '&' : '?'}start=${encodeURIComponent(`xp_review_${verificationId}`)}`;
}
