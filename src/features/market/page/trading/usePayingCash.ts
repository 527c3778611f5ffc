import { parseNumeric } from '@/core/records';
import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import { useLinkedPredictionAccountBalance } from '@/core/trading/linked/useLinkedPredictionAccountBalance';

/** The dollars of the account that would pay for a trade on this platform; none until they have been read. */
export function usePayingCash(platform: string, isActive: boolean) {
  const canBeLinked = platform === 'polymarket';
  const linked = useLinkedPredictionAccountBalance({ scope: 'trading', enabled: isActive && canBeLinked });
  const payer = canBeLinked ? linked.account : null;
  const isLinked = payer !== null;
  const managed = usePredictionCashBalance(!isLinked, isActive);
  return {
    /** Null for the managed account. */
    payer,
    isLinked,
    spendable: parseNumeric(isLinked ? linked.balance : managed.data?.availableTotalUsd),
  };
}
