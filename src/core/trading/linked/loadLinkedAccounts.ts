import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { noteFirstList, noteLinkedAccounts } from './knownAccounts';
import type { LinkedPredictionAccount } from './linkedAccountRecords';
import { useLinkedPredictionAccountStore } from './linkedAccountStore';
import { createLinkedPredictionAccountsApi } from './linkedPredictionAccountsApi';
import { linkedPredictionAccountSigner } from './signer/linkedPredictionAccountSigner';

/** Counts what was linked and unlinked here: a list that was asked for before is out of date. */
let changes = 0;

/**
 * Notes in the store what has just been linked, with the key at this address, or unlinked. Returns the accounts that there
 * are now.
 */
export function changeLinkedAccounts(
  userId: string,
  change: (accounts: readonly LinkedPredictionAccount[]) => readonly LinkedPredictionAccount[],
  broughtKey?: string,
): readonly LinkedPredictionAccount[] {
  changes += 1;
  const { accounts, setAccounts } = useLinkedPredictionAccountStore.getState();
  const changed = change(accounts);
  setAccounts(userId, changed);
  const linked = changed.filter((account) => !accounts.includes(account));
  const unlinked = accounts.filter(({ accountId }) => !changed.some((one) => one.accountId === accountId));
  void noteLinkedAccounts(userId, linked, { unlinked, broughtKey });
  return changed;
}

/** Lists the accounts into the store. The selection stays as it is. */
export async function refreshLinkedAccounts(
  userId: string,
  api = createLinkedPredictionAccountsApi(getAccessToken),
): Promise<LinkedPredictionAccount[]> {
  const owner = noteOwner();
  const noted = changes;
  const accounts = await owner.settle(api.list());
  await owner.settle(noteFirstList(userId, accounts));
  if (changes !== noted) return refreshLinkedAccounts(userId, api);
  useLinkedPredictionAccountStore.getState().setAccounts(userId, accounts);
  return accounts;
}

/** Lists the accounts into the store, and then which of their keys this device holds. */
export async function loadLinkedAccounts(
  userId: string,
  api = createLinkedPredictionAccountsApi(getAccessToken),
): Promise<LinkedPredictionAccount[]> {
  const owner = noteOwner();
  const accounts = await refreshLinkedAccounts(userId, api);
  const checks = accounts.map(async ({ accountId, signerAddress }) => {
    // What the device cannot read, it cannot sign with. The other accounts load all the same.
    const isHeld = signerAddress
      ? await linkedPredictionAccountSigner.isAvailable(userId, signerAddress).catch(() => false)
      : false;
    return [accountId, isHeld] as const;
  });
  const availability = Object.fromEntries(await owner.settle(Promise.all(checks)));
  useLinkedPredictionAccountStore.getState().setSignerAvailability(userId, availability);
  return accounts;
}
