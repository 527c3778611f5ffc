import type { WorkOwner } from '@/core/session/owner';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { noteFinishedKey, noteUnfinishedKey, runKeyImport } from '@/core/trading/linked/signer/keyImports';
import {
  linkedPredictionAccountSigner,
  markSignerUnavailable,
} from '@/core/trading/linked/signer/linkedPredictionAccountSigner';
import { t } from '@/ui/language';
import { WalletImportError } from '../failures';
import type { ImportMaterial } from '../importedWalletProof';
import { UnknownOutcomeError } from '../lostAnswer';

/** One press on the import button, from the checked text to its end. */
export interface ImportRun {
  material: ImportMaterial;
  /** The address that the material controls. */
  signerAddress: string;
  /** Who is importing, and the id under which their keys are kept. */
  owner: WorkOwner;
  userId: string;
  /** False once the person has given it up. */
  isWanted(): boolean;
}

export class ImportCancelledError extends WalletImportError {
  override name = 'ImportCancelledError';
  constructor() {
    super(t('connectedAccounts.failure.cancelled', 'Wallet import was cancelled. Please try again.'));
  }
}

export function assertWanted({ owner, isWanted }: ImportRun): void {
  if (!owner.isCurrent() || !isWanted()) throw new ImportCancelledError();
}

export interface DeviceKey {
  /** Puts the key on this device. Whatever was stored for its address gives way: it may be unable to sign. */
  store(): Promise<void>;
  /** From now on it stays, even if the rest of the import fails. */
  keep(): void;
}

/**
 * Runs an import that puts a key on this device. A failure before `keep` takes it away again, and so does somebody
 * leaving at any moment: under their own id, although they are signed out by then. A key that was here before stays.
 */
export const withDeviceKey = <Result>(
  { userId, signerAddress, material, owner }: ImportRun,
  work: (key: DeviceKey) => Promise<Result>,
): Promise<Result> =>
  runKeyImport(async () => {
    const signer = { userId, signerAddress };
    let isNew = false;
    let isKept = false;
    try {
      const result = await work({
        async store() {
          isNew = !(await linkedPredictionAccountSigner
            .isAvailable(userId, signerAddress)
            .catch(() => false));
          if (isNew) noteUnfinishedKey(signer);
          await linkedPredictionAccountSigner.import({ ...signer, material, isProven: true });
        },
        keep() {
          isKept = true;
        },
      });
      owner.assertCurrent();
      if (isNew) noteFinishedKey(signer);
      return result;
    } catch (error) {
      // The wallet may be linked, and then it needs its key.
      const stays = owner.isCurrent() && (isKept || error instanceof UnknownOutcomeError);
      if (isNew) await (stays ? noteFinishedKey(signer) : removeKey(signer));
      throw error;
    }
  });

async function removeKey(signer: { userId: string; signerAddress: string }): Promise<void> {
  try {
    await linkedPredictionAccountSigner.remove(signer.userId, signer.signerAddress);
    markSignerUnavailable(signer.userId, signer.signerAddress);
    noteFinishedKey(signer);
  } catch {
    // The note stays, and the next start tries again.
  }
}

/** Notes in the store that this device can sign for these accounts. Other accounts keep their mark. */
export function markSignersAvailable(userId: string, accountIds: readonly string[]): void {
  const { signerAvailability, setSignerAvailability } = useLinkedPredictionAccountStore.getState();
  const held = Object.fromEntries(accountIds.map((id) => [id, true]));
  setSignerAvailability(userId, { ...signerAvailability, ...held });
}
