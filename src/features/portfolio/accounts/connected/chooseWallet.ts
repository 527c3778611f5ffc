import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { getLinkedAccountSelectionIntent } from '@/core/trading/linked/linkedAccountStatus';
import {
  MANAGED_ACCOUNT_ID,
  useLinkedPredictionAccountStore,
} from '@/core/trading/linked/linkedAccountStore';
import { chooseManagedAccount, noteAccountChoice } from '@/features/accounts/picker/chooseAccount';

/** What an account that was chosen still needs before it can trade. */
interface ChosenAccount {
  account: LinkedPredictionAccount;
  needs: 'key' | 'authentication';
}

/** Shows an account, or all of them, and trades with it if this device can sign for it. */
export function chooseWallet(choice: string): ChosenAccount | undefined {
  const { accounts, signerAvailability, selectPortfolio, selectTradingAccount } =
    useLinkedPredictionAccountStore.getState();
  if (choice === 'all') {
    selectPortfolio('all');
    return undefined;
  }
  if (choice === MANAGED_ACCOUNT_ID) {
    chooseManagedAccount();
    return undefined;
  }
  const account = accounts.find(({ accountId }) => accountId === choice);
  if (!account) return undefined;
  if (getLinkedAccountSelectionIntent(account, signerAvailability[choice] === true) !== 'trade') {
    selectPortfolio(choice);
    return { account, needs: 'key' };
  }
  noteAccountChoice();
  selectTradingAccount(account);
  const isReady = account.providerAuthentication === 'ready' || !account.signerAddress;
  return isReady ? undefined : { account, needs: 'authentication' };
}
