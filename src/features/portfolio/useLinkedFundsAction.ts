import { openLinkedPredictionAccountRecovery } from '@/core/trading/linked/linkedAccountRecovery';
import { getLinkedAccountCapability } from '@/core/trading/linked/linkedAccountStatus';
import {
  useLinkedAccounts,
  useLinkedPredictionTradingAccount,
} from '@/core/trading/linked/linkedAccountStore';
import { openAccountFunding, openTradingAccountPicker } from '@/features/accounts/accountSheets';

/** Funds the linked account that trades. False when there is none: the money then goes to the managed account. */
export function useLinkedFundsAction(): () => boolean {
  const account = useLinkedPredictionTradingAccount();
  const { signerAvailability } = useLinkedAccounts();
  return () => {
    if (!account) return false;
    const hasKey = signerAvailability[account.accountId];
    if (hasKey === undefined) void openTradingAccountPicker().catch(() => undefined);
    else if (getLinkedAccountCapability(account, hasKey) === 'reimport_required') {
      openLinkedPredictionAccountRecovery(account.accountId);
    } else void openAccountFunding(account).catch(() => undefined);
    return true;
  };
}
