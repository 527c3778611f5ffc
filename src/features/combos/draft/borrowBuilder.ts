import { type AddPicksResult, useComboBuilderStore } from './comboDraftStore';
import { type ComboDraftPick, type ComboPickInput, comboSelectionKey } from './comboPick';

const { getState, subscribe } = useComboBuilderStore;

const isAmong = (picks: readonly ComboDraftPick[]) => {
  const names = new Set(picks.map((pick) => comboSelectionKey([pick])));
  return (pick: ComboDraftPick) => names.has(comboSelectionKey([pick]));
};

/**
 * Puts a ready combo into the builder. `giveBack` brings back what somebody had collected there before, unless they have
 * gone on with the other one.
 */
export function borrowBuilder(inputs: readonly ComboPickInput[]): {
  result: AddPicksResult;
  giveBack: () => void;
} {
  const { picks: collected, scope, actions } = getState();
  const result = actions.replacePicks(inputs);
  const borrowed = getState().picks;
  function tryGivingBack(): boolean {
    const now = getState();
    // A quote may still be signed, or lapse.
    if (now.pendingExecutionId !== null && now.scope === scope) return false;
    if (now.scope === scope && now.picks.every(isAmong(borrowed))) actions.replacePicks(collected);
    return true;
  }
  function giveBack(): void {
    if (result.state !== 'applied' || collected.length === 0 || tryGivingBack()) return;
    const stop = subscribe(() => {
      if (getState().pendingExecutionId !== null && getState().scope === scope) return;
      stop();
      tryGivingBack();
    });
  }
  return { result, giveBack };
}
