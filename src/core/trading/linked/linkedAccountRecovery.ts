import { getLinkedAccountSelectionIntent } from './linkedAccountStatus';
import { useLinkedPredictionAccountStore } from './linkedAccountStore';

/** The parameters of "/connected-accounts" that open the key import of one account and return afterwards. */
type ReimportParams = { reimport: '1'; accountId: string; returnAfterReimport: '1' };

let openScreen: ((params?: ReimportParams) => void) | undefined;

/** The core cannot navigate: the shell hands it the way to the connected accounts at the start. */
export function provideConnectedAccountsScreen(open: typeof openScreen): void {
  openScreen = open;
}

export const openConnectedAccounts = (): void => openScreen?.();

/**
 * Sends the person to import a missing key again: that of this account, or of the trading account. Returns whether
 * it navigated.
 */
export function openLinkedPredictionAccountRecovery(accountId?: string): boolean {
  const { accounts, tradingAccount, signerAvailability } = useLinkedPredictionAccountStore.getState();
  const account = accountId ? accounts.find((one) => one.accountId === accountId) : tradingAccount;
  if (!account || !openScreen) return false;
  const isAvailable = signerAvailability[account.accountId] === true;
  if (getLinkedAccountSelectionIntent(account, isAvailable) === 'trade') return false;
  openScreen({ reimport: '1', accountId: account.accountId, returnAfterReimport: '1' });
  return true;
}
