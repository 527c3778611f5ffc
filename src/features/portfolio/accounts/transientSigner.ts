import { AccountSetupError, type ReadinessSigner } from '@/core/trading/linked/linkedAccountReadiness';
import { openSigningKey, privateKeyOf, reviewRequests } from '@/core/trading/linked/signer/signerKeys';
import { failingAs, vaultError } from '@/core/trading/linked/signer/vaultErrors';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import type { ImportMaterial } from './importedWalletProof';

export type TransientLinkedPredictionSigner = ReadinessSigner;

/**
 * Signs with a key that was just typed, in place of the device's signer: an import sets accounts up without another
 * unlock. It ends with the import.
 */
export async function createTransientLinkedPredictionSigner(
  material: ImportMaterial,
  signerAddress: string,
): Promise<TransientLinkedPredictionSigner> {
  const key = await failingAs('badMaterial', async () => openSigningKey(await privateKeyOf(material)));
  const assertOwn = (address: string) => {
    if (!sameEvmAddress(address, key.address)) throw vaultError('otherMaterial');
  };
  assertOwn(signerAddress);
  return {
    isAvailable: async () => true,
    async signBatch({ signerAddress: asked, requests }) {
      assertOwn(asked);
      const signAll = await reviewRequests(requests);
      if (!signAll) throw new AccountSetupError('The account setup signing request is invalid.');
      return failingAs('notSigned', () => signAll(key));
    },
  };
}
