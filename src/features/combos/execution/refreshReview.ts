import { useComboBuilderStore } from '../draft/comboDraftStore';
import { validateActiveComboDraft } from '../draft/validateActiveComboDraft';
import { type ComboExecution, shouldRefreshComboQuote } from './comboExecution';
import { dropQuote } from './dropQuote';
import { useComboPlacementStore } from './placementStore';

const { getState: readDraft } = useComboBuilderStore;

/** What "try again" does: reads the pending execution anew, drops a quote that can't be signed any more, or checks the picks once more. */
export async function refreshReview(
  shown: ComboExecution | undefined,
  needsFreshQuote: boolean,
  refetch: () => Promise<unknown>,
  feature: string,
): Promise<void> {
  // The press that runs deals with the quote itself.
  if (useComboPlacementStore.getState().phase !== 'idle') return;
  useComboPlacementStore.setState({ lastError: null });
  if (readDraft().pendingExecutionId !== null) {
    if (!needsFreshQuote && !shouldRefreshComboQuote(shown?.quote, shown?.status)) {
      await refetch();
      return;
    }
    if (!(await dropQuote(feature))) return;
  }
  await validateActiveComboDraft(readDraft().scope);
}
