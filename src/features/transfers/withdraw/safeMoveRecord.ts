import { FilledText } from '@/core/schemas';
import { readOldSafe } from '@/core/trading/setup/oldSafe';
import { showErrorToast, showSuccessToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { keepUntoldMoves } from '../untoldMoves';

/** Out of an old Safe, by its address. What is left there tells how the move has ended. */
export const safeMoves = keepUntoldMoves({
  name: 'old Safe move',
  key: 'old-safe/move',
  schema: FilledText,
  hasMoved: async (safe) => !(await readOldSafe(safe)),
  tell(hasMoved) {
    if (!hasMoved) return showErrorToast(describeMoveFailure());
    const description = t('oldSafe.movedDetail', 'You can trade with it now.');
    showSuccessToast(t('oldSafe.moved', 'Moved to your trading wallet'), { description });
  },
});

export const describeMoveFailure = () =>
  t(
    'prediction.funding.withdraw.moveFailed',
    'Not everything could be moved. What has moved is in your trading wallet.',
  );
