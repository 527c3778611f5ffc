import { parseNumeric } from '@/core/records';
import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';

/**
 * The dollars that a dock shows: the backend's figure for the managed account, the caller's own for a linked one.
 * Until `loaded`, `balance` is only a stand-in. `active` keeps the backend's figure fresh.
 */
export function usePredictionAccountBarBalance(
  linkedAccount: LinkedPredictionAccount | null | undefined,
  active: boolean,
  localBalance: string | null | undefined,
  localBalanceLoaded: boolean,
): { balance: number; loaded: boolean } {
  const cash = usePredictionCashBalance(!linkedAccount, !linkedAccount && active);
  const local = parseNumeric(localBalance);
  if (linkedAccount) return { balance: local ?? 0, loaded: localBalanceLoaded && local !== undefined };
  const remote = parseNumeric(cash.data?.availableTotalUsd);
  return { balance: remote ?? local ?? 0, loaded: remote !== undefined };
}
