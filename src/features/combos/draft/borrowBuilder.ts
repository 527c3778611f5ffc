import { type AddPicksResult, useComboBuilderStore } from './comboDraftStore';
import { type ComboDraftPick, type ComboPickInput, comboSelectionKey } from './comboPick';

const { getState, setState, subscribe } = useComboBuilderStore;

const isAmong = (picks: readonly ComboDraftPick[]) => {
  const names = new Set(picks.map((pick) => comboSelectionKey([pick])));
  return (pick: ComboDraftPick) => names.has(comboSelectionKey([pick]));
};

/**
 * Puts a ready combo into the builder. `giveBack` takes it out again and leaves the builder as it was, unless somebody has
 * gone on with the ready one.
 */
export function borrowBuilder(inputs: readonly ComboPickInput[]): {
  result: AddPicksResult;
  giveBack: () => void;
} {
  const lent = getState();
  const { scope, actions } = lent;
  const result = actions.replacePicks(inputs);
  const borrowed = getState().picks;
  // Then it is their own, and must not come back once it is bought.
  const wasThere = comboSelectionKey(lent.picks) === comboSelectionKey(borrowed);
  function tryGivingBack(): boolean {
    const now = getState();
    // A quote may still be signed, or lapse.
    if (now.pendingExecutionId !== null && now.scope === scope) return false;
    if (now.scope === scope && now.picks.every(isAmong(borrowed))) {
      setState({ ...lent, maxLegCount: now.maxLegCount });
      actions.reconcile();
    }
    return true;
  }
  function giveBack(): void {
    if (result.state !== 'applied' || wasThere || tryGivingBack()) return;
    const stop = subscribe(() => {
      if (getState().pendingExecutionId !== null && getState().scope === scope) return;
      stop();
      tryGivingBack();
    });
  }
  return { result, giveBack };
}
