import { usePredictionClock } from '@/core/markets/usePredictionClock';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { useTranslation } from '@/ui/language';
import { isMoveLate } from '../untoldMoves';
import { exchangeMoves, nameExchangeMove } from './exchangeMoves';
import { openExchangeMove } from './openExchangeMove';

/** The person's move within the exchange, until they have heard how it ended. */
export function useExchangeMoveOnItsWay(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const now = usePredictionClock(useIsScreenShown());
  const untold = exchangeMoves.useUntold();
  if (!untold) return [];
  const isLate = isMoveLate(untold, now);
  const { amount, route } = nameExchangeMove(untold.move);
  return [
    {
      id: `exchange-move:${untold.startedAt}`,
      title: route,
      amount,
      stage: isLate ? 'stuck' : 'moving',
      detail: isLate
        ? t(
            'relay.status.doNotResend',
            'This takes longer than usual. Don’t send this amount again: it may still arrive.',
          )
        : t('relay.status.unconfirmed', 'Not confirmed yet'),
      action: t('chat.message.details', 'Details'),
      open: () => openExchangeMove(untold),
    },
  ];
}
