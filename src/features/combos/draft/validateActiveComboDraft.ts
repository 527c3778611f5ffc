import * as v from 'valibot';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { useComboBuilderStore } from './comboDraftStore';
import { comboSelectionKey } from './comboPick';
import { LegValidation } from './legValidation';

/** By account and picks. */
const running = new Map<string, Promise<void>>();

/**
 * Asks the backend whether the picks can still be combined, and writes the answer onto them. Returns nothing when
 * there is nothing to ask, or the draft is not `expectedScope`'s. The promise never fails.
 */
export function validateActiveComboDraft(expectedScope?: string | null): Promise<void> | undefined {
  const read = useComboBuilderStore.getState;
  read().actions.reconcile();
  const { scope, picks, pendingExecutionId, actions } = read();
  if (!scope || (expectedScope && expectedScope !== scope)) return undefined;
  if (picks.length === 0 || pendingExecutionId !== null) return undefined;
  const key = `${scope}:${comboSelectionKey(picks)}`;
  const known = running.get(key);
  if (known) return known;

  actions.beginValidation();
  // Whoever changes the picks meanwhile has the new ones checked.
  const isCurrent = () => `${read().scope}:${comboSelectionKey(read().picks)}` === key;
  async function validate(): Promise<void> {
    const legs = picks.map(({ conditionId, comboPositionId: positionId }) => ({ conditionId, positionId }));
    try {
      const result = v.parse(LegValidation, await getPredictionsClient().validateComboLegs({ legs }));
      if (isCurrent()) actions.applyValidation(result);
    } catch {
      if (isCurrent()) actions.setValidationUnknown();
    }
  }
  const validation = validate().finally(() => running.delete(key));
  running.set(key, validation);
  return validation;
}
