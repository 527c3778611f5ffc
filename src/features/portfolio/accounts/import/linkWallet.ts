import { getAccessToken } from '@/core/session';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { matchesLinkedAccountSigner } from '@/core/trading/linked/linkedAccountStatus';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { createLinkedPredictionAccountsApi } from '@/core/trading/linked/linkedPredictionAccountsApi';
import { reviewOwnershipProof } from '@/core/trading/linked/linkedReviews';
import { changeLinkedAccounts } from '@/core/trading/linked/loadLinkedAccounts';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { noteAccountChoice } from '@/features/accounts/picker/chooseAccount';
import { t } from '@/ui/language';
import { ensureAccountsReady } from '../ensureAccountsReady';
import { WalletImportError } from '../failures';
import { createImportedWalletProof } from '../importedWalletProof';
import { changeOnce } from '../lostAnswer';
import {
  createTransientLinkedPredictionSigner,
  type TransientLinkedPredictionSigner,
} from '../transientSigner';
import { createLinkedWalletApi, type WalletLink } from '../walletLinks';
import {
  assertWanted,
  type DeviceKey,
  type ImportRun,
  markSignersAvailable,
  withDeviceKey,
} from './importRun';

const unknownOutcome = () =>
  t(
    'connectedAccounts.failure.unknown',
    'Nuvra could not confirm whether this wallet was linked. Check your connection and your accounts before you try again.',
  );
const OWNERSHIP = 'linked-account-ownership';

interface WalletLinking extends ImportRun {
  refreshProfile(): Promise<void>;
  onLinked(wallet: WalletLink): void;
}

/** Links a wallet to the person's profile, with all Polymarket accounts that it owns. Returns how many those are. */
export async function linkWallet(run: WalletLinking): Promise<number> {
  assertWanted(run);
  const signer = await createTransientLinkedPredictionSigner(run.material, run.signerAddress);
  return withDeviceKey(run, async (key) => {
    run.onLinked(await proveWallet(run, key));
    assertWanted(run);
    await run.refreshProfile();
    assertWanted(run);
    const linked = await linkDetectedAccounts(run, signer);
    if (linked) await tradeWith(run, linked, signer);
    return linked?.accounts.length ?? 0;
  });
}

async function proveWallet(run: ImportRun, key: DeviceKey): Promise<WalletLink> {
  const { material, signerAddress, owner, userId } = run;
  const api = createLinkedWalletApi(getAccessToken);
  const proof = await createImportedWalletProof(material);
  try {
    assertWanted(run);
    const challenge = await owner.settle(api.challenge(proof.address, proof.solanaAddress));
    if (challenge.userId !== userId || !sameEvmAddress(challenge.address, signerAddress)) {
      throw new WalletImportError(
        t('connectedAccounts.failure.otherProfile', 'The wallet proof does not match your profile.'),
      );
    }
    assertWanted(run);
    const signatures = await proof.sign(challenge.message);
    assertWanted(run);
    await key.store();
    assertWanted(run);
    const wallet = await changeOnce(
      owner,
      () => api.link(challenge.challengeId, signatures),
      async () => (await api.list()).find(({ address }) => sameEvmAddress(address, signerAddress)),
      unknownOutcome(),
    );
    key.keep();
    return wallet;
  } finally {
    proof.clear();
  }
}

interface LinkedAccounts {
  accounts: readonly LinkedPredictionAccount[];
  primary: LinkedPredictionAccount;
}

/** Undefined when the wallet owns no account. */
async function linkDetectedAccounts(
  run: ImportRun,
  signer: TransientLinkedPredictionSigner,
): Promise<LinkedAccounts | undefined> {
  const { signerAddress, owner, userId } = run;
  const api = createLinkedPredictionAccountsApi(getAccessToken);
  const { candidates, ownershipProof } = await owner.settle(api.discover(signerAddress));
  assertWanted(run);
  if (candidates.length === 0) return undefined;
  const candidate = candidates.find(
    (one) => one.signingEligibility === 'eligible' && sameEvmAddress(one.signerAddress, signerAddress),
  );
  if (!candidate) {
    throw new WalletImportError(
      t(
        'connectedAccounts.failure.unsupported',
        'No supported Polymarket account was found for this wallet.',
      ),
    );
  }
  const requests = ownershipProof
    ? [
        {
          id: OWNERSHIP,
          kind: 'typed_data',
          typedData: ownershipProof.typedData,
          review: reviewOwnershipProof,
        } as const,
      ]
    : [];
  const signature = (await signer.signBatch({ userId, signerAddress, requests }))[OWNERSHIP];
  if (!signature)
    throw new WalletImportError(
      t('connectedAccounts.failure.notProven', 'The imported wallet could not prove account ownership.'),
    );
  assertWanted(run);

  const accounts = await changeOnce(
    owner,
    () => api.linkAllDetected(signerAddress, signature),
    async () => {
      const listed = await api.list();
      const own = listed.filter((account) => matchesLinkedAccountSigner(account, signerAddress));
      return own.length > 0 ? own : undefined;
    },
    unknownOutcome(),
  );
  assertWanted(run);
  const primary =
    accounts.find(({ accountAddress }) => sameEvmAddress(accountAddress, candidate.accountAddress)) ??
    accounts[0];
  if (!primary)
    throw new WalletImportError(
      t('connectedAccounts.failure.noneLinked', 'No Polymarket account was linked.'),
    );
  return { accounts, primary };
}

async function tradeWith(
  { owner, userId, signerAddress }: ImportRun,
  { accounts: linked, primary }: LinkedAccounts,
  signer: TransientLinkedPredictionSigner,
): Promise<void> {
  const { selectTradingAccount } = useLinkedPredictionAccountStore.getState();
  const ids = linked.map(({ accountId }) => accountId);
  const add = (accounts: readonly LinkedPredictionAccount[]) => [
    ...accounts.filter(({ accountId }) => !ids.includes(accountId)),
    ...linked,
  ];
  changeLinkedAccounts(userId, add, signerAddress);
  markSignersAvailable(userId, ids);
  const isLastChoice = noteAccountChoice();
  selectTradingAccount(primary);
  const fresh = await owner.settle(ensureAccountsReady(linked, signer));
  const ready = fresh.find(({ accountId }) => accountId === primary.accountId);
  if (ready && isLastChoice()) selectTradingAccount(ready);
}
