import type { AssistantContextItem } from '@/core/predictions/assistant/assistantProtocol';
import type { AssistantActionDraftArtifact } from '@/core/predictions/assistant/assistantRecords';
import { contextsForAssistantComboArtifact } from '../followUps/comboDrafts';
import { contextForAssistantArtifact, describeAssistantTradeDraftIntent } from '../followUps/followUps';

/** One whose time can't be read has not expired. */
export const hasDraftExpired = ({ expiresAt }: AssistantActionDraftArtifact, now: number): boolean =>
  Date.parse(expiresAt ?? '') <= now;

/** Asks the assistant, in the words that it understands, to prepare a draft anew without changing what was wanted. */
export function buildRefreshPrompt({ action, title, payload }: AssistantActionDraftArtifact): string {
  const { readiness, amount, unavailableCode, outcomeSide, missingFields } = payload;
  const isUnavailable = readiness === 'unavailable';
  if (action === 'review_combo') {
    if (isUnavailable) {
      return 'Refresh these exact Combo picks and explain which one is no longer eligible. Do not substitute a different outcome.';
    }
    const stake = amount ? ` with a $${amount} stake` : '';
    return `Refresh these exact Combo picks and rebuild the review${stake}. Preserve every selected outcome and do not add recommendations.`;
  }
  if (action === 'review_prediction_trade') {
    if (isUnavailable) {
      const reason = unavailableCode || 'live market unavailable';
      return `This exact trade is unavailable (${reason}). Find the closest active alternatives and compare their current price, liquidity, spread, and resolution wording. Do not silently substitute a market.`;
    }
    const side = outcomeSide || 'selected outcome';
    const missing = missingFields?.join(', ') || 'none';
    return `Refresh this exact market and complete a ${side} BUY${describeAssistantTradeDraftIntent(payload)}. Ask only for genuinely missing inputs: ${missing}. Preserve every specified input and do not infer an unspecified size unit or execution type.`;
  }
  return `Refresh this exact ${title.toLowerCase()} action using current Nuvra data.`;
}

export function contextsForRefresh(
  draft: AssistantActionDraftArtifact,
  attached: AssistantContextItem[],
): AssistantContextItem[] {
  if (draft.action === 'review_combo') return contextsForAssistantComboArtifact(draft);
  const context = contextForAssistantArtifact(draft);
  return context ? [context] : attached;
}
