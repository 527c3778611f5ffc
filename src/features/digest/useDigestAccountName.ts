import { getLinkedAccountDisplayLabel } from '@/core/trading/linked/linkedAccountStatus';
import { MANAGED_ACCOUNT_ID, useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { useTranslation } from '@/ui/language';

/** Names the accounts of whose positions a digest tells. */
export function useDigestAccountName(): (accountId: string) => string {
  const { t } = useTranslation();
  const { accounts } = useLinkedAccounts();
  return (accountId) =>
    accountId === MANAGED_ACCOUNT_ID
      ? t('dock.managedAccount', 'Nuvra account')
      : getLinkedAccountDisplayLabel({ accountId }, accounts, t);
}
