/*
 * Manages the life of approval keys, the device-held keypairs that vouch for a wallet's actions.
 * Private keys are stored under the PIN through the record functions, and their public halves are
 * registered with the service. Opening a key first settles any unfinished rotation, so that
 * signing, export and backup use the key the service has. Recovered keys from either kind of
 * backup pass through `adopt`, which compares them with the service's present key before storing.
 * The backup secret is fetched on first need and reused by later uploads and recoveries.
 */
import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import { base58, base64 } from '@scure/base';
import { type Curve, curveOfWallet, deriveChainFromWalletId } from '../curves';
import { StorageError } from '../errors';
import type { CreatedWallets, HTTPClient, SignedApproval } from '../HTTPClient';
import {
  loadWalletMeta,
  storeWalletMeta,
  type TextStorage,
  type WalletMeta,
  walletsOf,
} from '../walletRecords';
import {
  adoptNextApprovalKey,
  changeApprovalKeyPIN,
  deleteApprovalKey,
  hasApprovalKey,
  loadApprovalKey,
  nextOf,
  storeApprovalKey,
} from './approvalKeyRecords';
import { type ApprovalKeypair, arithmeticOf, generateKeypair, restoreKeypair } from './approvalKeys';
import { createExportApproval, createRotationApproval, createSigningApproval } from './approvals';
import {
  createEmailBackup,
  decryptApprovalKeyFromBackup,
  deriveBackupEncryptionKey,
  encryptApprovalKeyForBackup,
  restoreFromEmailBackup,
} from './backups';
import { decryptExportedKey } from './exportedKey';

export interface ExportedKey {
  /**
   * The raw key in the clear; the holder of this object is responsible for it.
   */
  privateKey: Uint8Array;
  privateKeyHex: string;
  curve: Curve;
  /** The form in which wallet apps take it. */
  importKey: string;
}

/**
 * The approval keys of a person's wallets: made, kept under the PIN, backed up, recovered and changed. One
 * keyring serves one session, whose backup secret it holds in memory only.
 */
export class ApprovalKeyring {
  private readonly service: HTTPClient;
  private readonly storage: TextStorage;
  private readonly log: (...words: unknown[]) => void;
  /**
   * Stays undefined until a fetch succeeds, so a failed one is tried again at the next need.
   */
  private backupSecret: string | undefined;

  constructor(service: HTTPClient, storage: TextStorage, log: (...words: unknown[]) => void) {
    this.service = service;
    this.storage = storage;
    this.log = log;
  }

  /** Opens the wallet's approval key with the PIN. */
  async load(walletId: string, pin: string): Promise<ApprovalKeypair> {
    // Must come first: after a lost answer the service may already hold the new key, and an
    // approval by the old one would no longer match.
    await this.settleRotation(walletId);
    return loadApprovalKey(this.storage, walletId, pin);
  }

  /** Gives new wallets their keys. The SUI wallet shares the Solana wallet's. */
  async createKeysForNewWallets(created: CreatedWallets, pin: string): Promise<void> {
    // The order below matters. Private keys are stored before the service learns of their public
    // halves, so a registered key can always be found on this device, and backups come last
    // because the wallets work without them.
    const evmKey = generateKeypair('secp256k1');
    const solanaKey = generateKeypair('ed25519');
    await storeApprovalKey(this.storage, created.evmWalletId, evmKey, pin);
    await storeApprovalKey(this.storage, created.solanaWalletId, solanaKey, pin);
    // The Ethereum wallet takes the secp256k1 key and the others the ed25519 key.
    const equipped = walletsOf(created).map((meta) => ({
      meta,
      keypair: meta.chain === 'ethereum' ? evmKey : solanaKey,
    }));
    for (const { meta, keypair } of equipped) {
      const approvalPublicKey = base64.encode(keypair.publicKey);
      await storeWalletMeta(this.storage, { ...meta, approvalPublicKey, createdAt: Date.now() });
    }
    for (const { meta, keypair } of equipped) {
      // Registered one after another; the first refusal ends the method, before any backup is
      // sent. Keys and records already stored stay on the device.
      await this.service.registerApprovalKey(meta.walletId, base64.encode(keypair.publicKey), keypair.curve);
    }
    for (const { meta, keypair } of equipped) {
      // Deliberately not awaited, so creation does not wait for backups. The upload catches its
      // own errors, which keeps this from causing an unhandled rejection.
      void this.uploadApprovalKeyBackup(meta.walletId, keypair.privateKey);
    }
  }

  async approveSigning(walletId: string, hash: string, pin: string): Promise<SignedApproval> {
    return createSigningApproval(walletId, hash, await this.load(walletId, pin));
  }

  /** Brings the key back from the service's backup; false when there is none to bring. */
  async recoverFromService(walletId: string, pin: string): Promise<boolean> {
    const secret = await this.ensureBackupSecret();
    // An unavailable secret counts as no backup and gives false, whereas a backup that cannot be
    // decrypted throws.
    if (!secret) return false;
    const backup = await this.service.downloadApprovalKeyBackup(walletId);
    if (!backup) return false;
    // The decryption key comes from the secret and the wallet id together, exactly as at upload; a
    // change to either derivation alone would make stored backups unreadable.
    const privateKey = await decryptApprovalKeyFromBackup(
      base64.decode(backup.encryptedKey),
      base64.decode(backup.nonce),
      deriveBackupEncryptionKey(secret, walletId),
    );
    // The backup yields bare private key bytes, so the curve needed to rebuild the pair is asked
    // of the service.
    const wallet = await this.service.getWallet(walletId);
    const curve = curveOfWallet(wallet);
    if (!curve) throw new StorageError(`Wallet curve unknown: ${walletId}`);
    await this.adopt(walletId, restoreKeypair(privateKey, curve), pin);
    return true;
  }

  async createEmailBackup(walletId: string, pin: string, password: string): Promise<string> {
    // Supplies the chain that goes into the backup, and fails before the key is opened when the
    // wallet has no record here.
    const { chain } = await this.requireMeta(walletId);
    return createEmailBackup(await this.load(walletId, pin), walletId, chain, password);
  }

  async recoverFromEmailBackup(backup: string, password: string, newPin: string): Promise<void> {
    // The password opens the backup, and the new PIN protects the key from then on; the old PIN is
    // not needed.
    const { walletId, keypair } = await restoreFromEmailBackup(backup, password);
    await this.adopt(walletId, keypair, newPin);
  }

  /** Replaces the wallet's approval key by a new one, vouched for by the present one. */
  async rotate({
    walletId,
    currentPin,
    newPin,
  }: {
    walletId: string;
    currentPin: string;
    newPin: string;
  }): Promise<void> {
    // Only the check counts here: without a record the rotation stops before a new key exists.
    await this.requireMeta(walletId);
    const current = await this.load(walletId, currentPin);
    const next = generateKeypair(current.curve);
    const approvalPublicKey = base64.encode(next.publicKey);
    // The present key signs the approval for its successor, so it has to be opened with the
    // current PIN before anything changes.
    const approval = createRotationApproval(walletId, next.publicKey, current);
    // The new key is saved beside the present one before the service hears of it. If the request
    // fails or its answer is lost, both keys are still here and `settleRotation` can find out
    // which one counts.
    await storeApprovalKey(this.storage, nextOf(walletId), next, newPin);
    await this.service.rotateApprovalKey(walletId, approvalPublicKey, approval);
    await this.finishRotation(walletId, approvalPublicKey);
  }

  async changePIN(walletId: string, oldPin: string, newPin: string): Promise<void> {
    // The change must apply to the key that is in force. If a pending key is adopted here, it
    // opens with the PIN given at that rotation, so that is the old PIN to pass.
    await this.settleRotation(walletId);
    await changeApprovalKeyPIN(this.storage, walletId, oldPin, newPin);
  }

  async exportPrivateKey(walletId: string, pin: string): Promise<ExportedKey> {
    await this.requireMeta(walletId);
    const keypair = await this.load(walletId, pin);
    // One keypair does two jobs: it signs the request for the export and then opens the encrypted
    // answer.
    const sealed = await this.service.exportPrivateKey(walletId, createExportApproval(walletId, keypair));
    const privateKey = await decryptExportedKey(sealed, keypair);
    const privateKeyHex = bytesToHex(privateKey);
    const { curve } = keypair;
    // For ed25519 the 32 private bytes are followed by the 32 public ones, and the 64 bytes are
    // written in base58. For secp256k1 the 32 bytes become 64 hex digits after "0x", 66 characters
    // in all.
    const importKey =
      curve === 'ed25519'
        ? base58.encode(concatBytes(privateKey, arithmeticOf(curve).getPublicKey(privateKey)))
        : `0x${privateKeyHex}`;
    return { privateKey, privateKeyHex, curve, importKey };
  }

  forget(walletId: string): Promise<void> {
    return deleteApprovalKey(this.storage, walletId);
  }

  /**
   * Keeps a key that has come back, with the wallet's present record from the service. A rotation makes no new backup:
   * a key from before it would take the place of the only one that still signs.
   */
  private async adopt(walletId: string, keypair: ApprovalKeypair, pin: string): Promise<void> {
    const wallet = await this.service.getWallet(walletId);
    const approvalPublicKey = base64.encode(keypair.publicKey);
    // Compared as base64 text, so both sides must use the same encoding. When the service names no
    // approval key there is nothing to compare with, and the recovered key is accepted.
    if (wallet.approvalPublicKey && wallet.approvalPublicKey !== approvalPublicKey) {
      throw new StorageError('This backup is older than the present approval key');
    }
    // Nothing is written until the comparison has passed, so an outdated backup cannot replace a
    // working key.
    await storeApprovalKey(this.storage, walletId, keypair, pin);
    // The curve is taken from the recovered pair, not from the service. The chain is derived from
    // the wallet id, with the service's curve as a help and the pair's own as a fallback.
    await storeWalletMeta(this.storage, {
      walletId: wallet.id,
      address: wallet.address,
      chain: deriveChainFromWalletId(wallet.id, wallet.curve ?? keypair.curve),
      curve: keypair.curve,
      mpcPublicKey: wallet.publicKey,
      approvalPublicKey,
      createdAt: Date.now(),
    });
  }

  /** A rotation whose answer was lost: the service tells which key it has. */
  private async settleRotation(walletId: string): Promise<void> {
    // In the usual case no key is pending and this returns without a request, so opening a key
    // stays local. With one pending, the service must be reachable, and its failure is passed to
    // the caller.
    if (!(await hasApprovalKey(this.storage, nextOf(walletId)))) return;
    const { approvalPublicKey } = await this.service.getWallet(walletId);
    // If the service names no key, the pending one is left alone and the question is put again
    // next time.
    if (approvalPublicKey) await this.finishRotation(walletId, approvalPublicKey);
  }

  private async finishRotation(walletId: string, approvalPublicKey: string): Promise<void> {
    // The service's public key decides whether the pending key takes over. When it does not, the
    // record must keep the old public key, hence the early return.
    if (!(await adoptNextApprovalKey(this.storage, walletId, approvalPublicKey))) return;
    const meta = await loadWalletMeta(this.storage, walletId);
    // Only the public key changes in the record; address, chain, curve and creation time are
    // carried over.
    if (meta) await storeWalletMeta(this.storage, { ...meta, approvalPublicKey });
  }

  private async requireMeta(walletId: string): Promise<WalletMeta> {
    const meta = await loadWalletMeta(this.storage, walletId);
    if (!meta) throw new StorageError(`Wallet metadata not found: ${walletId}`);
    return meta;
  }

  private async ensureBackupSecret(): Promise<string | undefined> {
    try {
      // The service is asked only while no secret is held; after that the same one is returned for
      // the keyring's whole life.
      this.backupSecret ??= (await this.service.getBackupParams()).backupSecret;
      return this.backupSecret;
    } catch (error) {
      this.log('Failed to fetch backup params (backup feature may be disabled):', messageOf(error));
      // Turning the failure into undefined lets uploads be skipped and recovery answer false,
      // where a throw would break both.
      return undefined;
    }
  }

  /** Never fails its caller: a wallet without a backup is still a wallet. */
  private async uploadApprovalKeyBackup(walletId: string, privateKey: Uint8Array): Promise<void> {
    try {
      const secret = await this.ensureBackupSecret();
      if (!secret) {
        this.log('Backup secret not available, skipping backup upload');
        return;
      }
      // Bound to the wallet id, so two wallets that share an approval key still get backups under
      // different encryption keys.
      const key = deriveBackupEncryptionKey(secret, walletId);
      const { ciphertext, nonce } = await encryptApprovalKeyForBackup(privateKey, key);
      // The nonce travels with the ciphertext because `recoverFromService` needs both to decrypt.
      await this.service.uploadApprovalKeyBackup(walletId, base64.encode(ciphertext), base64.encode(nonce));
    } catch (error) {
      // Logs the wallet id and the error's message, not the key or the secret, and then resolves
      // normally.
      this.log('Backup upload failed', walletId, messageOf(error));
    }
  }
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : 'unknown');
