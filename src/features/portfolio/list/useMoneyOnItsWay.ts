import type { MoneyOnItsWay } from '@/core/moneyOnItsWay';
import { useMovesOnTheirWay } from '@/features/accounts/transfer/useMovesOnTheirWay';
import { useDepositsOnTheirWay } from '@/features/deposit/receipts/useDepositsOnTheirWay';
import { useCollectionsOnTheirWay } from '@/features/positions/redemption/useCollectionsOnTheirWay';
import { usePaymentsOnTheirWay } from '@/features/ramp/payments/usePaymentsOnTheirWay';
import { useSendsOnTheirWay } from '@/features/send/pending/useSendsOnTheirWay';
import { useCashOutOnItsWay } from '@/features/transfers/cashOut/useCashOutOnItsWay';
import { useTransfersOnItsWay } from '@/features/transfers/relay/useTransfersOnItsWay';
import { useStrayUsdcOnItsWay } from '@/features/transfers/strayUsdc/useStrayUsdcOnItsWay';
import { useExchangeMoveOnItsWay } from '@/features/transfers/venueDeposit/useExchangeMoveOnItsWay';
import { useLinkedOlderDollars } from '../data/useLinkedOlderDollars';

/** All money that is on its way somewhere. Each way that money takes adds its own. */
export function useMoneyOnItsWay(): readonly MoneyOnItsWay[] {
  const sends = useSendsOnTheirWay();
  // The receipt of a send that came back offers to convert what it came back as.
  const hasReturn = sends.some(({ stage }) => stage === 'returned');
  return [
    ...useDepositsOnTheirWay(),
    ...usePaymentsOnTheirWay(),
    ...useTransfersOnItsWay().filter(({ id }) => id !== 'usdce' || !hasReturn),
    ...useCashOutOnItsWay(),
    ...sends,
    ...useMovesOnTheirWay(),
    ...useExchangeMoveOnItsWay(),
    ...useStrayUsdcOnItsWay(),
    ...useLinkedOlderDollars(),
    ...useCollectionsOnTheirWay(),
  ];
}
