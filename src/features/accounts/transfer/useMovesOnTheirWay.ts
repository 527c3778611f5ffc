import { usePredictionClock } from '@/core/markets/usePredictionClock';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { dropMove, type OpenMove, useOpenMoves } from '@/core/trading/linked/transfers/openMoves';
import { nameMoveRoute } from '@/core/trading/linked/transfers/tellOfMove';
import {
  formatPredictionTransferAmount,
  isTransferPreparationExpired,
} from '@/core/trading/linked/transfers/transferRules';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { type Translate, useTranslation } from '@/ui/language';
import { openAccountTransfer } from '../accountSheets';
import { describeOpenMove } from './OpenMoves';

/** By then the backend has long told how any other move has ended. */
const LATE_MS = 15 * 60_000;

function describe(
  move: OpenMove,
  now: number,
  t: Translate,
): Pick<MoneyOnItsWay, 'stage' | 'detail' | 'onDismiss'> {
  const { title, body } = describeOpenMove(move, t);
  const isLate = isTransferPreparationExpired(move, now - LATE_MS);
  // Perhaps nobody will ever say how it has ended, as when its account has been unlinked.
  const onDismiss = isLate ? () => dropMove(move.key) : undefined;
  if (move.status === 'support_required') return { stage: 'stuck', detail: body, onDismiss };
  return isLate
    ? { stage: 'stuck', detail: describeOpenMove({ ...move, status: undefined }, t).body, onDismiss }
    : { stage: 'moving', detail: title };
}

/** The person's moves of cash between their accounts, until they have ended. */
export function useMovesOnTheirWay(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const { accounts } = useLinkedAccounts();
  const now = usePredictionClock(useIsScreenShown());
  return useOpenMoves().map((move) => {
    const source = accounts.find(({ accountId }) => accountId === move.sourceId) ?? null;
    return {
      id: `move:${move.key}`,
      title: nameMoveRoute(move),
      amount: `$${formatPredictionTransferAmount(move.amountRaw)}`,
      ...describe(move, now, t),
      action: t('chat.message.details', 'Details'),
      open: () =>
        void openAccountTransfer({ source, destinationId: move.destinationId, moveKey: move.key }).catch(
          () => undefined,
        ),
    };
  });
}
