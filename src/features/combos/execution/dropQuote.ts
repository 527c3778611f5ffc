import { noteOwner } from '@/core/session/owner';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { getComboDisplayError } from '../draft/comboErrors';
import { cancelPendingCombo } from './cancelPendingCombo';
import { useComboPlacementStore } from './placementStore';

const { getState: readPlacement, setState: setPlacement } = useComboPlacementStore;

/**
 * Gives up what nobody has signed, so that picks and stake can be changed. False when that did not work; why, if it
 * is worth saying, is the placement's `lastError`. Never throws.
 */
export async function dropQuote(feature: string): Promise<boolean> {
  // The press that runs deals with the quote itself.
  if (readPlacement().phase !== 'idle') return false;
  const owner = noteOwner({ account: () => useComboBuilderStore.getState().scope });
  setPlacement({ phase: 'canceling', lastError: null, agreed: null });
  try {
    return await cancelPendingCombo(owner, feature);
  } catch (error) {
    if (owner.isCurrent()) setPlacement({ lastError: getComboDisplayError(error, '') });
    return false;
  } finally {
    if (readPlacement().phase === 'canceling') setPlacement({ phase: 'idle' });
  }
}
