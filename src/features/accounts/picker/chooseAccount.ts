import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { ensureLinkedPredictionAccountsReady } from '@/core/trading/linked/linkedAccountReadiness';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { matchesLinkedAccountSigner } from '@/core/trading/linked/linkedAccountStatus';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { createLinkedPredictionAccountsApi } from '@/core/trading/linked/linkedPredictionAccountsApi';
import { refreshLinkedAccounts } from '@/core/trading/linked/loadLinkedAccounts';

/** Only the last choice counts: a slow one must not change whose cash is spent after the person has chosen anew. */
let choices = 0;

/** For whoever chooses a trading account: says later whether this choice still counts. */
export function noteAccountChoice(): () => boolean {
  choices += 1;
  const choice = choices;
  return () => choice === choices;
}

export function chooseManagedAccount(): void {
  noteAccountChoice();
  const { useMpcForTrading: selectManaged } = useLinkedPredictionAccountStore.getState();
  selectManaged();
}

/**
 * Readies the account with all others of its key, then trades with it. False when a later choice has won, or when it has
 * been unlinked meanwhile.
 */
export async function chooseLinkedAccount(
  userId: string,
  account: LinkedPredictionAccount,
): Promise<boolean> {
  const isLastChoice = noteAccountChoice();
  const owner = noteOwner();
  const api = createLinkedPredictionAccountsApi(getAccessToken);
  const { accounts: known, selectTradingAccount } = useLinkedPredictionAccountStore.getState();
  const accounts = known.filter((other) => matchesLinkedAccountSigner(other, account.signerAddress));
  const wantedId = account.accountId;
  await owner.settle(ensureLinkedPredictionAccountsReady({ userId, accounts, api, wantedId }));
  const fresh = await owner.settle(refreshLinkedAccounts(userId, api));
  const ready = fresh.find(({ accountId }) => accountId === wantedId);
  if (!ready || !isLastChoice()) return false;
  selectTradingAccount(ready);
  return true;
}
