/*
 * Supplies the three device parts a DeviceSignerVault works with: an AES-GCM cipher, a store for
 * the encrypted envelope text, and a keychain item that holds the data key behind an unlock
 * prompt. Envelope and data key lie in separate stores under names made from one entry key, and
 * signing needs both. Keychain failures become vault errors here, so callers can tell a dismissed
 * prompt from a keychain that failed.
 */
import { concatBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { translate } from '@/core/translate';
import { decryptAesGcm, encryptAesGcm, randomBytes } from '@/platform/crypto';
import { keychain, type UnlockPrompt } from '@/platform/keychain';
import { secrets } from '@/platform/secrets';
import {
  DeviceSignerVault,
  type EnvelopeStorage,
  type KeyProtector,
  type SigningReason,
  type VaultCrypto,
} from './DeviceSignerVault';
import { decodeBase64, TAG_BYTES } from './envelope';
import { vaultError } from './vaultErrors';

export const DeviceSignerVaultCrypto: VaultCrypto = {
  randomBytes,
  // The cipher returns ciphertext and tag in one piece, with the tag last. A 32-byte key seals to
  // 32 + TAG_BYTES bytes, and the cut from the end gives back the 32.
  async encrypt({ key, iv, plaintext, authenticatedData }) {
    const sealed = await encryptAesGcm({ key, iv, data: plaintext, additionalData: authenticatedData });
    return { ciphertext: sealed.slice(0, -TAG_BYTES), authenticationTag: sealed.slice(-TAG_BYTES) };
  },
  // Joins the parts in the order `encrypt` cut them. The metadata is authenticated too, so an
  // envelope with one edited field does not decrypt.
  decrypt: ({ key, iv, ciphertext, authenticationTag, authenticatedData: additionalData }) =>
    decryptAesGcm({ key, iv, data: concatBytes(ciphertext, authenticationTag), additionalData }),
};

const ON_THIS_DEVICE = { thisDeviceOnly: true };

export const SecureStoreDeviceSignerEnvelopeStorage: EnvelopeStorage = {
  read: (entryKey) => secrets.get(entryKey, ON_THIS_DEVICE),
  write: (entryKey, text) => secrets.set(entryKey, text, ON_THIS_DEVICE),
  remove: (entryKey) => secrets.remove(entryKey, ON_THIS_DEVICE),
};

/**
 * `unlock` compares this name with the stored item. With another name here, keys already stored
 * would count as missing, and signing would then remove them.
 */
const DATA_KEY_ACCOUNT = 'nuvra-device-signer-dek-v1';
/** Android asks for an unlock when a key is stored, too. */
const storingPrompt = (): UnlockPrompt => ({
  title: translate('signer.prompt.storing', 'Keep this key on your phone'),
  description: translate('signer.prompt.storingDetail', 'Unlock your phone to store the key encrypted.'),
  cancel: translate('common.cancel', 'Cancel'),
});

const serviceOf = (entryKey: string) => `${entryKey}.dek`;

/**
 * There is no default case: under strict null checks a new signing reason does not compile until
 * it has its own prompt.
 */
function promptOf(reason: SigningReason): UnlockPrompt {
  const cancel = translate('common.cancel', 'Cancel');
  switch (reason) {
    case 'ownership_signature':
      return {
        title: translate('signer.prompt.ownership', 'Confirm wallet ownership'),
        description: translate('signer.prompt.ownershipDetail', 'Unlock this signer to confirm the account.'),
        cancel,
      };
    case 'order_signature':
      return {
        title: translate('signer.prompt.order', 'Confirm prediction order'),
        description: translate(
          'signer.prompt.orderDetail',
          'Unlock this signer to approve the reviewed order.',
        ),
        cancel,
      };
    case 'order_cancellation':
      return {
        title: translate('signer.prompt.cancellation', 'Confirm order cancellation'),
        description: translate(
          'signer.prompt.cancellationDetail',
          'Unlock this signer to cancel the selected order.',
        ),
        cancel,
      };
    case 'transaction_signature':
      return {
        title: translate('signer.prompt.transaction', 'Confirm transaction'),
        description: translate(
          'signer.prompt.transactionDetail',
          'Unlock this signer to approve the reviewed transaction.',
        ),
        cancel,
      };
  }
}

/**
 * Always throws, so a `catch` with it never yields a value. "Fingerprint operation Canceled"
 * becomes `cancelled`, while "Keystore is busy" becomes the given failure.
 */
const failAs = (failure: 'notProtected' | 'notUnlocked') => (error: unknown) => {
  const isCancelled = /cancel|user.*auth/is.test(error instanceof Error ? error.message : String(error));
  throw vaultError(isCancelled ? 'cancelled' : failure);
};

export const KeychainDeviceSignerKeyProtector: KeyProtector = {
  async protect(entryKey, dataKey) {
    // Asked before anything is stored. A check that itself fails counts as no device lock.
    if (!(await keychain.canAuthenticate().catch(() => false))) throw vaultError('noDeviceLock');
    const item = { account: DATA_KEY_ACCOUNT, secret: base64.encode(dataKey) };
    await keychain
      .set(serviceOf(entryKey), item, { ...ON_THIS_DEVICE, prompt: storingPrompt() })
      .catch(failAs('notProtected'));
  },
  async unlock(entryKey, reason) {
    const item = await keychain
      .get(serviceOf(entryKey), { prompt: promptOf(reason) })
      .catch(failAs('notUnlocked'));
    // An absent item is passed on as it came, for the vault to judge; only one under another
    // account name is refused here.
    if (item && item.account !== DATA_KEY_ACCOUNT) throw vaultError('missing');
    return item && decodeBase64(item.secret);
  },
  remove: (entryKey) => keychain.remove(serviceOf(entryKey)),
};

/** A vault over this device's cipher, secure storage and keychain. */
export const createNativeDeviceSignerVault = (): DeviceSignerVault =>
  new DeviceSignerVault({
    crypto: DeviceSignerVaultCrypto,
    envelopeStorage: SecureStoreDeviceSignerEnvelopeStorage,
    keyProtector: KeychainDeviceSignerKeyProtector,
  });
