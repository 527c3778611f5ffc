/*
 * Stores signing keys as encrypted envelopes and opens one only for the length of a signing. An
 * import turns the material into a private key, encrypts it under a new random data key, hands
 * that data key to the protector and writes the envelope under the same entry key. Signing runs
 * the other way: the review comes first, then the envelope is read and compared with the request,
 * and only then is the data key unlocked. Crypto, storage and protector are passed in, and imports
 * and removals share a set that keeps them off the same entry.
 */
import type { TransactionSerializable } from 'viem';
import type { Review } from '@/core/wallet/signing/review';
import type { LinkedTypedData } from '../linkedAccountRecords';
import {
  associatedDataOf,
  type DeviceSignerDescriptor,
  descriptorOf,
  type Envelope,
  type EnvelopeMetadata,
  entryKeyOf,
  IV_BYTES,
  KEY_BYTES,
  readEnvelope,
  TAG_BYTES,
  writeEnvelope,
} from './envelope';
import {
  checkSignerAddress,
  openSigningKey,
  privateKeyOf,
  reviewRequests,
  type SignerMaterial,
  type SigningKey,
  type SigningRequest,
} from './signerKeys';
import { failingAs, vaultError } from './vaultErrors';

/** Chooses what the unlock prompt says. */
export type SigningReason =
  'ownership_signature' | 'order_signature' | 'order_cancellation' | 'transaction_signature';

/**
 * Says which stored key a caller means. The first two fields find the entry; all four must agree
 * with the envelope before anything is unlocked.
 */
export interface SignerBinding {
  userId: string;
  signerId: string;
  walletAccountId: string;
  expectedAddress: string;
}

interface CipherInput {
  key: Uint8Array;
  iv: Uint8Array;
  authenticatedData: Uint8Array;
}
/**
 * The tag is kept apart from the ciphertext. GCM adds no padding, so a key of 32 bytes gives a
 * ciphertext of 32 bytes, and both lengths are checked before storing.
 */
type Sealed = Pick<Envelope, 'ciphertext' | 'authenticationTag'>;

export interface VaultCrypto {
  randomBytes(count: number): Uint8Array;
  encrypt(input: CipherInput & { plaintext: Uint8Array }): Promise<Sealed>;
  /** Rejects when the tag does not verify. */
  decrypt(input: CipherInput & Sealed): Promise<Uint8Array>;
}

export interface EnvelopeStorage {
  read(entryKey: string): Promise<string | null>;
  write(entryKey: string, text: string): Promise<void>;
  remove(entryKey: string): Promise<void>;
}

/**
 * Holds the data keys, under the same entry keys as the envelopes. A null from unlock means that
 * there is none, and signing then fails as 'missing'.
 */
export interface KeyProtector {
  protect(entryKey: string, dataKey: Uint8Array): Promise<void>;
  unlock(entryKey: string, reason: SigningReason): Promise<Uint8Array | null>;
  remove(entryKey: string): Promise<void>;
}

interface VaultParts {
  crypto: VaultCrypto;
  envelopeStorage: EnvelopeStorage;
  keyProtector: KeyProtector;
  now?(): number;
}

/**
 * Without an expectedAddress, whatever address the material yields is accepted and recorded.
 */
interface SignerImport extends Omit<SignerBinding, 'expectedAddress'> {
  expectedAddress?: string;
  importMethod: EnvelopeMetadata['importMethod'];
  material: SignerMaterial;
  createdAt?: number;
  /** What is stored for this signer gives way. Until the new key is protected, it stays as it is. */
  replace?: boolean;
}

type Signing<Input> = SignerBinding & { reason: SigningReason } & Input;
type Reviewable<Input, Request> = Signing<Input> & { review: Review<Request> };

/**
 * Keeps private keys on the device, each encrypted under a data key that only the person's finger, face or passcode
 * releases. A key is in the clear for one operation, and overwritten afterwards. There is no backup.
 */
export class DeviceSignerVault {
  readonly #parts: VaultParts;
  /** The entries that are being imported or removed. */
  readonly #changing = new Set<string>();

  constructor(parts: VaultParts) {
    this.#parts = parts;
  }

  async importSigner(request: SignerImport): Promise<DeviceSignerDescriptor> {
    // Both 'private_key_import' and 'magic_export' call for a private key; only
    // 'seed_phrase_import' calls for a phrase.
    const wanted = request.importMethod === 'seed_phrase_import' ? 'seed_phrase' : 'private_key';
    if (request.material.kind !== wanted) throw vaultError('wrongMethod');
    const entryKey = entryKeyOf(request.userId, request.signerId);
    // Nothing is awaited between this check and the add, so two calls on one vault cannot both get
    // past it. The second fails at once instead of waiting.
    if (this.#changing.has(entryKey)) throw vaultError('beingImported');
    this.#changing.add(entryKey);
    try {
      // The await matters: without it, finally would release the entry while the import was still
      // running.
      return await failingAs('notSaved', () => this.#import(entryKey, request));
    } finally {
      this.#changing.delete(entryKey);
    }
  }

  /**
   * Needs no unlock, because the metadata lies in the envelope unencrypted. Gives null when
   * nothing is stored, while an unreadable envelope throws.
   */
  async readDescriptor(userId: string, signerId: string): Promise<DeviceSignerDescriptor | null> {
    const text = await this.#parts.envelopeStorage.read(entryKeyOf(userId, signerId));
    return text === null ? null : descriptorOf(readEnvelope(text));
  }

  async signMessage(request: Reviewable<{ message: string | Uint8Array }, string | Uint8Array>) {
    // What gets signed is the value that the review hands back, not the one in the request. A
    // refusal ends here, before storage is read or an unlock is asked for.
    const message = await request.review.pass(request.message);
    return this.#sign(request, (key) => key.signMessage(message));
  }

  async signTypedData(request: Reviewable<{ typedData: LinkedTypedData }, LinkedTypedData>) {
    const typedData = await request.review.pass(request.typedData);
    return this.#sign(request, (key) => key.signTypedData(typedData));
  }

  async signTransaction(
    request: Reviewable<{ transaction: TransactionSerializable }, TransactionSerializable>,
  ) {
    const transaction = await request.review.pass(request.transaction);
    return this.#sign(request, (key) => key.signTransaction(transaction));
  }

  /** One prompt for all of them. Gives the signatures by the ids of their requests. */
  async signBatch(batch: Signing<{ requests: readonly SigningRequest[] }>): Promise<Record<string, string>> {
    // All requests are reviewed before the single unlock, so one prompt never covers a batch that
    // was turned down.
    const signAll = await reviewRequests(batch.requests);
    if (!signAll) throw vaultError('badBatch');
    return this.#sign(batch, signAll);
  }

  async removeSigner(userId: string, signerId: string): Promise<void> {
    const entryKey = entryKeyOf(userId, signerId);
    if (this.#changing.has(entryKey)) throw vaultError('inUse');
    this.#changing.add(entryKey);
    try {
      // The data key goes first. If removing the envelope then fails, what is left can no longer
      // be decrypted, and the removal can be tried again.
      await this.#parts.keyProtector.remove(entryKey);
      await this.#parts.envelopeStorage.remove(entryKey);
    } catch {
      throw vaultError('notRemoved');
    } finally {
      this.#changing.delete(entryKey);
    }
  }

  async #import(entryKey: string, request: SignerImport): Promise<DeviceSignerDescriptor> {
    const { envelopeStorage, now = Date.now } = this.#parts;
    if (!request.replace && (await envelopeStorage.read(entryKey)) !== null) {
      throw vaultError('alreadyStored');
    }
    const privateKey = await failingAs('badMaterial', () => privateKeyOf(request.material));
    try {
      if (privateKey.length !== KEY_BYTES) throw vaultError('badMaterial');
      const { address } = await failingAs('badMaterial', () => openSigningKey(privateKey));
      const { expectedAddress } = request;
      // Compared before anything is stored, so a key for another address leaves the entry
      // untouched.
      if (expectedAddress !== undefined && (await checkSignerAddress(expectedAddress)) !== address) {
        throw vaultError('otherMaterial');
      }
      const metadata: EnvelopeMetadata = {
        schemaVersion: 1,
        algorithm: 'aes-256-gcm',
        userId: request.userId,
        signerId: request.signerId,
        walletAccountId: request.walletAccountId,
        namespace: 'eip155',
        signerAddress: address,
        importMethod: request.importMethod,
        createdAt: request.createdAt ?? now(),
      };
      await this.#store(entryKey, metadata, privateKey);
      return descriptorOf(metadata);
    } finally {
      privateKey.fill(0);
    }
  }

  async #store(entryKey: string, metadata: EnvelopeMetadata, plaintext: Uint8Array): Promise<void> {
    const { crypto, envelopeStorage, keyProtector } = this.#parts;
    // Every import draws a new data key and a new IV, also when it replaces a signer, so no pair
    // is carried over from an earlier envelope.
    const key = crypto.randomBytes(KEY_BYTES);
    try {
      const iv = crypto.randomBytes(IV_BYTES);
      if (key.length !== KEY_BYTES || iv.length !== IV_BYTES) throw vaultError('notEncrypted');
      const sealed = await crypto.encrypt({
        key,
        iv,
        plaintext,
        authenticatedData: associatedDataOf(metadata),
      });
      // readEnvelope refuses other lengths, so such a result would be stored but never opened. It
      // is caught before protect, while a signer that is being replaced is still intact.
      if (sealed.ciphertext.length !== KEY_BYTES || sealed.authenticationTag.length !== TAG_BYTES) {
        throw vaultError('notEncrypted');
      }
      // The envelope is written only once its data key is protected, so a failure here leaves no
      // new envelope that nothing can open.
      await keyProtector.protect(entryKey, key);
      try {
        await envelopeStorage.write(entryKey, writeEnvelope({ ...metadata, iv, ...sealed }));
      } catch {
        // No data key may outlive a missing envelope.
        await keyProtector.remove(entryKey).catch(() => undefined);
        throw vaultError('notSaved');
      }
    } finally {
      key.fill(0);
    }
  }

  async #sign<Result>(request: Signing<unknown>, action: (key: SigningKey) => Result): Promise<Result> {
    const entryKey = entryKeyOf(request.userId, request.signerId);
    const text = await this.#parts.envelopeStorage.read(entryKey);
    if (text === null) throw vaultError('missing');
    const envelope = readEnvelope(text);
    // These fields are still plain text from storage. Decryption authenticates the same metadata
    // later, so an envelope edited to match the request passes here but fails there.
    const isBound =
      envelope.userId === request.userId &&
      envelope.signerId === request.signerId &&
      envelope.walletAccountId === request.walletAccountId &&
      envelope.signerAddress === (await checkSignerAddress(request.expectedAddress));
    if (!isBound) throw vaultError('otherBinding');

    // Comes after the comparison, so a request for the wrong account or address never leads to an
    // unlock.
    const privateKey = await failingAs('notUnlocked', () =>
      this.#decrypt(entryKey, envelope, request.reason),
    );
    try {
      if (privateKey.length !== KEY_BYTES) throw vaultError('corrupted');
      const key = await failingAs('notUnlocked', () => openSigningKey(privateKey));
      // The address is worked out again from the decrypted key, so a signature cannot come from a
      // key other than the one the envelope names.
      if (key.address !== envelope.signerAddress) throw vaultError('corrupted');
      // Awaited so that the action has settled before finally overwrites the key bytes it works
      // with.
      return await failingAs('notSigned', () => action(key));
    } finally {
      privateKey.fill(0);
    }
  }

  async #decrypt(entryKey: string, envelope: Envelope, reason: SigningReason): Promise<Uint8Array> {
    const { crypto, keyProtector } = this.#parts;
    const key = await keyProtector.unlock(entryKey, reason);
    if (!key) throw vaultError('missing');
    try {
      if (key.length !== KEY_BYTES) throw vaultError('corrupted');
      const { iv, ciphertext, authenticationTag } = envelope;
      // Takes the whole envelope but picks only the metadata, in a fixed order, which gives the
      // same bytes as when the key was stored.
      const authenticatedData = associatedDataOf(envelope);
      return await failingAs('corrupted', () =>
        crypto.decrypt({ key, iv, ciphertext, authenticationTag, authenticatedData }),
      );
    } finally {
      // Runs once decryption has settled, whether it succeeded or not; the caller overwrites the
      // private key itself.
      key.fill(0);
    }
  }
}
