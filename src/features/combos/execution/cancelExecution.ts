import type { WorkOwner } from '@/core/session/owner';
import { t } from '@/ui/language';
import { getComboDisplayError } from '../draft/comboErrors';
import { type ComboExecution, UNSIGNED_STATUSES } from './comboExecution';
import { cancelComboExecution, createComboKey, getComboExecution } from './comboRfq';
import { isExecutionGone, keepExecution } from './useComboExecution';

/** When the execution is read after the cancellation. */
const READ_AFTER_MS = [0, 400, 800, 1500, 3000];

/**
 * Cancels an execution and gives it as it stands then: ended, or past stopping, because its signature is being worked
 * on. Undefined when the backend knows it no more. Throws, in words for people, while nobody can say.
 */
export async function cancelExecution(
  executionId: string,
  linkedAccountId: string | null,
  owner: WorkOwner,
): Promise<ComboExecution | undefined> {
  let failure: unknown;
  try {
    await owner.settle(cancelComboExecution(executionId, createComboKey(), linkedAccountId));
  } catch (error) {
    owner.assertCurrent();
    // A lost answer may have done its work.
    failure = error;
  }

  for (const wait of READ_AFTER_MS) {
    if (wait > 0) await owner.settle(new Promise((resolve) => setTimeout(resolve, wait)));
    let last: ComboExecution;
    try {
      last = await owner.settle(getComboExecution(executionId, linkedAccountId));
    } catch (error) {
      owner.assertCurrent();
      if (isExecutionGone(error)) return undefined;
      failure ??= error;
      continue;
    }
    await keepExecution(last, linkedAccountId);
    owner.assertCurrent();
    if (!UNSIGNED_STATUSES.has(last.status)) return last;
  }
  throw new Error(
    getComboDisplayError(
      failure,
      t('combo.cancelFailed', 'The pending Combo could not be canceled. Try again.'),
    ),
  );
}
