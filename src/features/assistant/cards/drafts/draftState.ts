import type {
  AssistantActionDraftArtifact,
  AssistantArtifact,
} from '@/core/predictions/assistant/assistantRecords';
import { getReadyAskNuvraComboDraft } from '../../followUps/comboDrafts';
import { selectionFromDraft } from '../../trade/tradeComposer';
import { getAssistantArtifactFreshness } from '../pieces/freshness';

export const isComboIdeaArtifact = (artifact: AssistantArtifact): artifact is AssistantActionDraftArtifact =>
  artifact.kind === 'action_draft' && artifact.action === 'review_combo';

/**
 * What a press on a draft does. "pending" shows the order that was sent from it, "refresh" has it prepared anew; with
 * "blocked" and "open" it does nothing: the answer may not start anything, or the draft is open already.
 */
export type DraftState = 'pending' | 'blocked' | 'refresh' | 'open' | 'ready';

interface DraftSituation {
  active: boolean;
  economicActionsEnabled: boolean;
  pendingOrderSourceIds?: readonly string[];
}

export function getDraftState(
  draft: AssistantActionDraftArtifact,
  { active, economicActionsEnabled, pendingOrderSourceIds = [] }: DraftSituation,
  now: number,
): DraftState {
  if (pendingOrderSourceIds.includes(draft.id)) return 'pending';
  if (!economicActionsEnabled) return 'blocked';
  if (isOutdated(draft, now) || !canBeOpened(draft)) return 'refresh';
  return active ? 'open' : 'ready';
}

const isOutdated = ({ expiresAt, observedAt }: AssistantActionDraftArtifact, now: number): boolean =>
  Date.parse(expiresAt) <= now || getAssistantArtifactFreshness(observedAt, now).state === 'refresh_required';

function canBeOpened(draft: AssistantActionDraftArtifact): boolean {
  if (draft.action === 'review_prediction_trade') return selectionFromDraft(draft) !== null;
  return !isComboIdeaArtifact(draft) || getReadyAskNuvraComboDraft(draft) !== null;
}
