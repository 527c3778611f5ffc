import type { Sandbox } from '@sandbox/sandbox.ts';
import { actionDraft, comboLeg } from '@/core/predictions/assistant/assistantRecords.fixture';
import { comboPicks } from '@/features/combos/execution/combo.fixture';
import { type AskNuvraComboDraft, getReadyAskNuvraComboDraft } from '../followUps/comboDrafts';

/** A draft of three picks for $5, as the assistant prepares it. */
export function draftCombo(sandbox: Sandbox): AskNuvraComboDraft {
  const comboLegs = comboPicks(sandbox, 3).map(({ side, display, sourceSurface: _, ...ids }) => {
    const { marketTitle, outcomeLabel } = display;
    return comboLeg({ ...ids, comboSide: side, marketTitle, outcomeLabel });
  });
  const artifact = actionDraft({ readiness: 'ready', amount: '5', comboLegs }, { action: 'review_combo' });
  const draft = getReadyAskNuvraComboDraft(artifact);
  if (!draft) throw new Error('The draft is not ready');
  return draft;
}
