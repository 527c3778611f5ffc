import { hexToBytes } from '@noble/hashes/utils.js';
import { Review } from '@/core/wallet/signing/review';
import type { LinkedTypedData } from '../linkedAccountRecords';
import { matchesLinkedAccountSigner } from '../linkedAccountStatus';
import { useLinkedPredictionAccountStore } from '../linkedAccountStore';
import type { SignerBinding, SigningReason } from './DeviceSignerVault';
import { createNativeDeviceSignerVault } from './nativeVault';
import type { SignerMaterial, SigningRequest } from './signerKeys';
import { isDeviceSignerVaultError, vaultError } from './vaultErrors';

/** One key serves all accounts of its address, and only the person who imported it. */
interface Signer {
  userId: string;
  signerAddress: string;
}

const vault = createNativeDeviceSignerVault();

/** What this device has just written itself. */
const OWN_WORDS = new Review<string | Uint8Array>('cancellation', () => []);

/** Keeps and uses the keys of linked accounts. They stay on the device when the person signs out. */
export const linkedPredictionAccountSigner = {
  /**
   * `created` is false when the key was here already; the material is then not looked at. With `isProven`, when the
   * person has just shown that the material is this signer's, it replaces the stored key, which may be unable to sign.
   */
  async import({
    material,
    isProven = false,
    ...signer
  }: Signer & { material: SignerMaterial; isProven?: boolean }): Promise<{ created: boolean }> {
    const binding = bindingOf(signer);
    const stored = await readStored(binding).catch((error) => {
      if (isProven) return 'damaged' as const;
      throw error;
    });
    const isReadable = stored !== null && stored !== 'damaged';
    if (isReadable && stored.signerAddress !== binding.expectedAddress) throw vaultError('otherSavedSigner');
    if (isReadable && !isProven) return { created: false };
    const importMethod = material.kind === 'seed_phrase' ? 'seed_phrase_import' : 'private_key_import';
    await vault.importSigner({ ...binding, importMethod, material, replace: stored !== null });
    return { created: !isReadable };
  },

  /** Asks for no unlock, so a key whose keychain item is gone counts until it is first used. */
  async isAvailable(userId: string, signerAddress: string): Promise<boolean> {
    const stored = await readStored(bindingOf({ userId, signerAddress }));
    return stored !== null && stored !== 'damaged';
  },

  signTypedData: ({
    typedData,
    reason,
    review,
    ...signer
  }: Signer & {
    typedData: LinkedTypedData;
    reason: SigningReason;
    review: Review<LinkedTypedData>;
  }): Promise<string> =>
    signAs(signer, (binding) => vault.signTypedData({ ...binding, typedData, reason, review })),

  async signTransferMessage({
    hashToSign,
    review,
    ...signer
  }: Signer & { hashToSign: string; review: Review<string | Uint8Array> }): Promise<string> {
    const message = bytesOfHash(hashToSign);
    return signAs(signer, (binding) =>
      vault.signMessage({ ...binding, message, review, reason: 'transaction_signature' }),
    );
  },

  signBatch: (request: Signer & { requests: readonly SigningRequest[] }): Promise<Record<string, string>> =>
    signAs(request, (binding) =>
      vault.signBatch({ ...binding, requests: request.requests, reason: 'transaction_signature' }),
    ),

  /** The signature goes nowhere: what counts is that the person has unlocked the key under this prompt. */
  async confirmCancellation(request: Signer & { accountId: string }): Promise<void> {
    const message = `Nuvra Polymarket order cancellation\nAccount: ${request.accountId}`;
    await signAs(request, (binding) =>
      vault.signMessage({ ...binding, message, review: OWN_WORDS, reason: 'order_cancellation' }),
    );
  },

  remove: (userId: string, signerAddress: string): Promise<void> =>
    vault.removeSigner(userId, bindingOf({ userId, signerAddress }).signerId),
};

export function bytesOfHash(hash: string): Uint8Array {
  if (!/^0x([0-9a-f]{2})+$/i.test(hash)) throw new Error('The hash to sign is not valid hexadecimal.');
  return hexToBytes(hash.slice(2));
}

function bindingOf({ userId, signerAddress }: Signer): SignerBinding {
  const address = signerAddress.toLowerCase();
  return {
    userId,
    signerId: `linked-polymarket:${address}`,
    walletAccountId: `linked-polymarket-signer:${address}`,
    expectedAddress: address,
  };
}

const isKeyLost = (error: unknown): boolean =>
  isDeviceSignerVaultError(error) && (error.code === 'CORRUPTED' || error.code === 'NEEDS_REIMPORT');

async function readStored({ userId, signerId }: SignerBinding) {
  try {
    return await vault.readDescriptor(userId, signerId);
  } catch (error) {
    if (isKeyLost(error)) return 'damaged';
    throw error;
  }
}

/** What is left of a key that can never sign again goes, or a new import would find it and restore nothing. */
async function signAs<Result>(
  signer: Signer,
  sign: (binding: SignerBinding) => Promise<Result>,
): Promise<Result> {
  const binding = bindingOf(signer);
  try {
    return await sign(binding);
  } catch (error) {
    if (isKeyLost(error)) {
      await vault.removeSigner(binding.userId, binding.signerId).catch(() => undefined);
      markSignerUnavailable(signer.userId, signer.signerAddress);
    }
    throw error;
  }
}

/** Notes in the store that this device cannot sign for the accounts of this key. Other accounts keep their mark. */
export function markSignerUnavailable(userId: string, signerAddress: string): void {
  const { accounts, signerAvailability, setSignerAvailability } = useLinkedPredictionAccountStore.getState();
  const lost = accounts
    .filter((account) => matchesLinkedAccountSigner(account, signerAddress))
    .map(({ accountId }) => [accountId, false]);
  setSignerAvailability(userId, { ...signerAvailability, ...Object.fromEntries(lost) });
}
