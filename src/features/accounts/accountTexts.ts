import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { getLinkedAccountDisplayLabel } from '@/core/trading/linked/linkedAccountStatus';
import type { Translate } from '@/core/translate';

/** What a person calls an account; null is the managed one. */
export const accountLabel = (
  account: LinkedPredictionAccount | null,
  accounts: readonly LinkedPredictionAccount[],
  t: Translate,
): string =>
  account ? getLinkedAccountDisplayLabel(account, accounts, t) : t('accounts.managed', 'Nuvra account');

/** What tells it from the others. */
export const accountDetail = (account: LinkedPredictionAccount | null, t: Translate): string =>
  account
    ? `${account.accountAddress.slice(0, 7)}…${account.accountAddress.slice(-5)}`
    : t('accounts.managedDetail', 'Managed by Nuvra');
