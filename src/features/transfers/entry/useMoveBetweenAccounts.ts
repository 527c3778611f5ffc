import { useLinkedPredictionAccountBalance } from '@/core/trading/linked/useLinkedPredictionAccountBalance';
import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';
import { openAccountTransfer } from '@/features/accounts/accountSheets';

/** Opens the transfer between the person's accounts, out of the one that new trades use. */
export function useMoveBetweenAccounts(): () => void {
  const linked = useLinkedPredictionAccountBalance({ scope: 'trading' });
  const source = linked.account;
  const managed = useUnifiedTradingSetup('polymarket', { enabled: !source });
  const { balance } = source ? linked : managed;
  return () => void openAccountTransfer({ source, balance }).catch(() => undefined);
}
