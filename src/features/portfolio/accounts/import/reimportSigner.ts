/*
 * Puts the checks before storage: the imported address must control the target account, and a
 * signer must open from the material, before the device key is stored. Then the accounts of that
 * address are noted, marked as having a signer and set up with the transient signer. Each step
 * reads the accounts from the store anew, so it sees what changed during an await.
 */
import { noteLinkedAccounts } from '@/core/trading/linked/knownAccounts';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import {
  getLinkedAccountDisplayLabel,
  matchesLinkedAccountSigner,
} from '@/core/trading/linked/linkedAccountStatus';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { noteAccountChoice } from '@/features/accounts/picker/chooseAccount';
import { t } from '@/ui/language';
import { ensureAccountsReady } from '../ensureAccountsReady';
import { WalletImportError } from '../failures';
import { createTransientLinkedPredictionSigner } from '../transientSigner';
import { assertWanted, type ImportRun, markSignersAvailable, withDeviceKey } from './importRun';

/** Brings the key of a linked account back to this device, and trades with that account from now on. */
export async function reimportSigner(run: ImportRun, target: LinkedPredictionAccount): Promise<void> {
  const { material, signerAddress, owner, userId } = run;
  const store = () => useLinkedPredictionAccountStore.getState();
  const ofSigner = () =>
    store().accounts.filter((account) => matchesLinkedAccountSigner(account, signerAddress));
  assertWanted(run);
  if (!matchesLinkedAccountSigner(target, signerAddress)) {
    const account = getLinkedAccountDisplayLabel(target, store().accounts, t);
    throw new WalletImportError(
      t(
        'connectedAccounts.failure.otherWallet',
        'This wallet does not control {{account}}. Import the original wallet for this account.',
        { account },
      ),
    );
  }
  // Throws when the material yields another address than `signerAddress`, which has to happen
  // while nothing is stored yet.
  const signer = await createTransientLinkedPredictionSigner(material, signerAddress);
  assertWanted(run);

  const isLastChoice = noteAccountChoice();
  await withDeviceKey(run, async (key) => {
    await key.store();
    // Comes before the owner check and the account setup, which can throw, so their failure finds
    // the key already kept.
    key.keep();
    owner.assertCurrent();
    await owner.settle(noteLinkedAccounts(userId, ofSigner(), { broughtKey: signerAddress }));
    markSignersAvailable(
      userId,
      ofSigner().map(({ accountId }) => accountId),
    );
    const accounts = await owner.settle(ensureAccountsReady(ofSigner(), signer));
    // One key may control several accounts, but only the target is selected. When it is missing
    // from the result, nothing is selected here.
    const ready = accounts.find(({ accountId }) => accountId === target.accountId);
    if (ready && isLastChoice()) store().selectTradingAccount(ready);
  });
}
