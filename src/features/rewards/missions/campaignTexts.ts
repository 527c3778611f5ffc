import { formatUsd, formatWholeUsd } from '@/core/figures';
import { t } from '@/ui/language';
import type { SeasonXpCampaign } from '../season/campaigns';
import { toWhole } from '../season/toWhole';

export interface CampaignAction {
  kind:
    | 'none'
    | 'swap'
    | 'onramp'
    | 'prediction_trade'
    | 'combo_execution'
    | 'verify_with_bot'
    | 'open_external';
  label: string;
  disabled: boolean;
}

export const isCampaignAwaitingReview = ({ userState, task }: SeasonXpCampaign): boolean =>
  userState.status === 'awaiting_review' || task.status === 'awaiting_review';

export const isCampaignCompleted = ({ userState, task }: SeasonXpCampaign): boolean =>
  userState.completed || task.completed || ['completed', 'claimed'].includes(userState.status);

const offer = (kind: CampaignAction['kind'], label: string): CampaignAction => ({
  kind,
  label,
  disabled: false,
});
const refuse = (label: string): CampaignAction => ({ kind: 'none', label, disabled: true });

/** What the button of a mission does. */
export function getCampaignAction(campaign: SeasonXpCampaign): CampaignAction {
  if (isCampaignAwaitingReview(campaign)) return refuse(t('missions.awaitingReview', 'Awaiting review'));
  if (isCampaignCompleted(campaign)) return refuse(t('missions.completed', 'Completed'));
  const { actionRequirement, task } = campaign;
  switch (actionRequirement?.actionType) {
    case 'swap':
      return offer('swap', t('missions.swap', 'Swap now'));
    case 'onramp':
      return offer('onramp', t('missions.addFunds', 'Add funds'));
    case 'prediction_trade':
      return offer('prediction_trade', t('missions.trade', 'Trade predictions'));
    case 'combo_execution':
      return offer('combo_execution', t('missions.buildCombo', 'Build combo'));
    case 'review_ios':
    case 'review_android':
      return offer('verify_with_bot', t('missions.complete', 'Complete'));
    case 'custom':
      return offer('open_external', t('missions.start', 'Start'));
  }
  if (task.requiresVerification || task.type === 'review') {
    return offer('verify_with_bot', t('missions.complete', 'Complete'));
  }
  if (task.externalUrl) return offer('open_external', t('missions.open', 'Open'));
  return refuse(t('missions.unavailable', 'Unavailable'));
}

/** "$5 + 100 XP" */
export function getCampaignRewardLabel({ rewards, task }: SeasonXpCampaign): string {
  const xp = `${toWhole(rewards.xpPoints || task.points)} XP`;
  const { cashBonusUsd: cash } = rewards;
  if (!(cash > 0)) return xp;
  const dollars = Number.isInteger(cash) ? formatWholeUsd(cash) : formatUsd(cash);
  return xp === '0 XP' ? dollars : `${dollars} + ${xp}`;
}

/** What has to be kept to, or null. */
export function getCampaignRequirementLabel({ actionRequirement }: SeasonXpCampaign): string | null {
  const { minAmountUsd, maxCompletionsPerUser } = actionRequirement ?? {};
  if (typeof minAmountUsd === 'number' && minAmountUsd > 0) {
    return t('missions.minimum', 'Minimum {{amount}}', { amount: `$${minAmountUsd}` });
  }
  if (typeof maxCompletionsPerUser === 'number' && maxCompletionsPerUser > 1) {
    return t('missions.atMost', '{{times}} completions max', { times: maxCompletionsPerUser });
  }
  return null;
}

export const getCampaignStatusLabel = ({ completionCount }: SeasonXpCampaign): string =>
  t('missions.completions', '{{times}} completed', { times: completionCount });
