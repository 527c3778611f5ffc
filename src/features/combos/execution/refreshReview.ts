import { noteOwner } from '@/core/session/owner';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { getComboDisplayError } from '../draft/comboErrors';
import { validateActiveComboDraft } from '../draft/validateActiveComboDraft';
import { cancelPendingCombo } from './cancelPendingCombo';
import { type ComboExecution, shouldRefreshComboQuote } from './comboExecution';
import { useComboPlacementStore } from './placementStore';

const { getState: readDraft } = useComboBuilderStore;

/** What "try again" does: reads the pending execution anew, drops an expired quote, or checks the picks once more. */
export async function refreshReview(
  shown: ComboExecution | undefined,
  refetch: () => Promise<unknown>,
  feature: string,
): Promise<void> {
  // The press that runs deals with the quote itself.
  if (useComboPlacementStore.getState().phase !== 'idle') return;
  const owner = noteOwner({ account: () => readDraft().scope });
  useComboPlacementStore.setState({ lastError: null });
  if (readDraft().pendingExecutionId !== null) {
    if (!shouldRefreshComboQuote(shown?.quote, shown?.status)) {
      await refetch();
      return;
    }
    try {
      if (!(await cancelPendingCombo(owner, feature))) return;
    } catch (error) {
      if (owner.isCurrent()) useComboPlacementStore.setState({ lastError: getComboDisplayError(error, '') });
      return;
    }
  }
  await validateActiveComboDraft(readDraft().scope);
}
