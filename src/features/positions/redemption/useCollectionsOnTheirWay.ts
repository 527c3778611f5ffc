import { formatUsd } from '@/core/figures';
import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { usePredictionPositions } from '@/core/positions/usePredictionPositions';
import { usePolymarketTradingStore } from '@/core/trading/tradingStore';
import { openPositionMarket } from '@/frame/routes/openMarket';
import { useTranslation } from '@/ui/language';

/** Winnings that have been sent for: they are no longer in play, and not yet among the cash. */
export function useCollectionsOnTheirWay(): MoneyOnItsWay[] {
  const { t } = useTranslation();
  const pending = usePolymarketTradingStore(({ pendingRedemptions }) => pendingRedemptions);
  const { data: held = [] } = usePredictionPositions('polymarket', {
    managedAccount: true,
    refetchInterval: false,
  });
  return [...pending.values()]
    .filter(({ kind, phase, isTold }) => kind === 'claim' && phase === 'confirming' && !isTold)
    .map(({ key, conditionId, tokenId, eventTitle, amount }) => ({
      id: `collect:${key}`,
      title: eventTitle || t('trade.notice.collectSubmitted', 'Collect submitted'),
      amount: amount > 0 ? formatUsd(amount) : undefined,
      stage: 'moving',
      detail: t('relay.status.unconfirmed', 'Not confirmed yet'),
      action: t('chat.message.details', 'Details'),
      open: () =>
        void openPositionMarket({ conditionId, ...held.find((record) => record.tokenId === tokenId) }),
    }));
}
