import * as v from 'valibot';
import { FilledText } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import { createPendingMoneyStore } from '@/core/stores/pendingMoney';
import { readOldSafe } from '@/core/trading/setup/oldSafe';
import { getCurrentPendingChainOperationScope } from '@/core/wallet/operations/pendingOperations';
import { showErrorToast, showSuccessToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';

/** By then the network has taken what was sent. */
const SETTLED_MS = 3 * 60_000;

/** A move out of an old Safe of whose end the person has not heard. It outlives its screen, and the app. */
const stored = createPendingMoneyStore({
  name: 'old Safe move',
  key: (scope: string) => `@nuvra/old-safe/move:${encodeURIComponent(scope)}`,
  schema: v.object({ safe: FilledText, startedAt: v.number() }),
});

let movesInWork = 0;

/** Runs a move with a record of it. It stays until `forgetSafeMove`, or until a toast has told of the end. */
export async function whileMoving<Result>(safe: string, move: () => Promise<Result>): Promise<Result> {
  const scope = getCurrentPendingChainOperationScope();
  movesInWork += 1;
  try {
    await stored.write(scope, { safe, startedAt: serverNow() });
    return await move();
  } finally {
    movesInWork -= 1;
  }
}

/** For whoever has told of its end. */
export const forgetSafeMove = (): Promise<void> =>
  stored.remove(getCurrentPendingChainOperationScope()).catch(() => undefined);

/** Tells how a move has ended whose screen is gone. What is left in the Safe tells it. */
export async function tellOfSafeMove(): Promise<void> {
  if (movesInWork > 0) return;
  const owner = noteOwner();
  const record = await owner.settle(stored.read(getCurrentPendingChainOperationScope()));
  if (!record) return;
  const left = await owner.settle(readOldSafe(record.safe));
  if (movesInWork > 0 || (left && serverNow() - record.startedAt < SETTLED_MS)) return;
  await owner.settle(forgetSafeMove());
  if (left) showErrorToast(describeMoveFailure());
  else {
    const description = t('oldSafe.movedDetail', 'You can trade with it now.');
    showSuccessToast(t('oldSafe.moved', 'Moved to your trading wallet'), { description });
  }
}

export const describeMoveFailure = () =>
  t(
    'prediction.funding.withdraw.moveFailed',
    'Not everything could be moved. What has moved is in your trading wallet.',
  );
