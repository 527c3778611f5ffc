import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import { useLinkedPredictionAccountBalance } from '@/core/trading/linked/useLinkedPredictionAccountBalance';
import { readPositionNumber } from '@/features/positions/snapshot/positionRecords';

/** The dollars of the account that would pay for a trade on this platform; none until they have been read. */
export function usePayingCash(platform: string, isActive: boolean) {
  const canBeLinked = platform === 'polymarket';
  const linked = useLinkedPredictionAccountBalance({ scope: 'trading', enabled: isActive && canBeLinked });
  const isLinked = canBeLinked && linked.account !== null;
  const managed = usePredictionCashBalance(!isLinked, isActive);
  return {
    isLinked,
    spendable: readPositionNumber(isLinked ? linked.balance : managed.data?.availableTotalUsd),
  };
}
