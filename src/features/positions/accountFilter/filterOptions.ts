import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { getLinkedAccountStatus } from '@/core/trading/linked/linkedAccountStatus';
import { MANAGED_ACCOUNT_ID } from '@/core/trading/linked/linkedAccountStore';
import type { Translate } from '@/core/translate';
import { accountDetail, accountLabel } from '@/features/accounts/accountTexts';

export interface AccountFilterOption {
  /** What the portfolio's selection becomes. */
  key: string;
  name: string;
  detail: string;
  mark: 'all' | 'nuvra' | 'linked';
  /** Its key must be imported again before the account can trade. */
  attention: boolean;
}

interface LinkedAccounts {
  accounts: readonly LinkedPredictionAccount[];
  signerAvailability: Readonly<Record<string, boolean>>;
}

/** All that the portfolio can show: the managed account with the cash of all, that account alone, and each linked one. */
export function getAccountFilterOptions(
  { accounts, signerAvailability }: LinkedAccounts,
  t: Translate,
): AccountFilterOption[] {
  return [
    {
      key: 'all',
      name: t('accountFilter.all', 'All accounts'),
      detail: t('accountFilter.allShows', 'Cash of all accounts, Nuvra positions'),
      mark: 'all',
      attention: false,
    },
    {
      key: MANAGED_ACCOUNT_ID,
      name: accountLabel(null, accounts, t),
      detail: accountDetail(null, t),
      mark: 'nuvra',
      attention: false,
    },
    ...accounts.map((account): AccountFilterOption => {
      // Until somebody has looked for the key, it is not missing.
      const attention = signerAvailability[account.accountId] === false;
      return {
        key: account.accountId,
        name: accountLabel(account, accounts, t),
        detail: attention ? getLinkedAccountStatus(account, false, t).label : accountDetail(account, t),
        mark: 'linked',
        attention,
      };
    }),
  ];
}
