/*
 * Coordinates the remote wallet service, the device's wallet records and the optional approval
 * keys. Signing calls settle the wallet's curve first, then obtain an approval if a PIN was given,
 * and send both hash and approval to the service. Curves are read from the local record where
 * possible and fetched otherwise. Work on approval keys goes to an ApprovalKeyring that is loaded
 * on first need and shares this object's HTTP client and storage. A new session token discards
 * that keyring, so the next use builds a fresh one.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import type { Reviewed } from '../signing/review';
import type { ApprovalKeyring, ExportedKey } from './approval/ApprovalKeyring';
import { hasApprovalKey } from './approval/approvalKeyRecords';
import { type Curve, curveOfWallet } from './curves';
import { StorageError } from './errors';
import type { EvmTransactionRequest, SignedEvmTransaction } from './evm/transaction';
import { type CreatedWallets, HTTPClient, type MPCServerWallet, type SignedApproval } from './HTTPClient';
import {
  deleteWalletMeta,
  loadWalletMeta,
  storeWalletMeta,
  type TextStorage,
  type WalletMeta,
  walletsOf,
} from './walletRecords';

interface MPCWalletOptions {
  apiUrl: string;
  authToken: string;
  timeout?: number;
  storage: TextStorage;
  debug?: boolean;
}

export interface WalletStatus {
  hasServerWallets: boolean;
  /**
   * True as soon as one wallet has its approval key here, not when all of them do.
   */
  hasLocalKeys: boolean;
  /**
   * True when the service lists wallets and not one of them has a key on this device, even after
   * recovery was tried.
   */
  needsRecovery: boolean;
  wallets: MPCServerWallet[];
  /**
   * Present only when this very call brought keys back.
   */
  recoveredWallets?: string[];
}

/**
 * A person's wallets on the wallet service: makes them, lists them and has them sign. The keys themselves
 * never come here. With a PIN, a wallet also has an approval key on this device (`ApprovalKeyring`).
 */
export class MPCWallet {
  private readonly storage: TextStorage;
  /**
   * The keyring uses this same client, so a token set here also applies to the keyring's requests.
   */
  private readonly httpClient: HTTPClient;
  private readonly debug: boolean;
  private keyring: Promise<ApprovalKeyring> | undefined;

  constructor({ apiUrl, authToken, timeout, storage, debug = false }: MPCWalletOptions) {
    this.storage = storage;
    this.debug = debug;
    this.httpClient = new HTTPClient({ baseUrl: apiUrl, authToken, timeout });
  }

  setAuthToken(token: string): void {
    this.httpClient.setAuthToken(token);
    // Another session has another backup secret: the keyring holds it only in memory.
    this.keyring = undefined;
  }

  /**
   * Without a PIN, only the wallets' records are stored. With one, new wallets also get approval
   * keys, while wallets that already existed must have theirs on this device or the call fails.
   */
  async createWallet({
    pin,
    recoveryEmail,
  }: {
    pin?: string;
    recoveryEmail: string;
  }): Promise<CreatedWallets> {
    this.log('Creating all wallets (EVM, Solana, SUI)');
    const created = await this.httpClient.createWallets(recoveryEmail);
    if (pin) {
      if (created.alreadyExists) {
        this.log('Wallets already exist, skipping key generation');
        // These two ids are the ones under which `createKeysForNewWallets` stores keys; the SUI
        // wallet shares the Solana key.
        const ids = [created.evmWalletId, created.solanaWalletId];
        const haveKeys = await Promise.all(ids.map((id) => hasApprovalKey(this.storage, id)));
        // Both keys must be here. No fresh pair is made for existing wallets, because the service
        // would not know its public half; the way back is recovery.
        if (haveKeys.every(Boolean)) return created;
        throw new StorageError(
          'Wallets exist on server but no local approval keys found. Please recover your wallet using your backup.',
        );
      }
      await (await this.approvalKeys()).createKeysForNewWallets(created, pin);
      return created;
    }
    // Taken once, so all records of one creation carry the same time.
    const createdAt = Date.now();
    for (const meta of walletsOf(created)) await storeWalletMeta(this.storage, { ...meta, createdAt });
    return created;
  }

  /** What the service and this device hold of the wallets; brings missing approval keys back from the backup. */
  async getWalletStatus({
    autoRecover = true,
    pin,
  }: {
    autoRecover?: boolean;
    pin?: string;
  } = {}): Promise<WalletStatus> {
    const wallets = await this.listWallets();
    const missing: string[] = [];
    // Collects the wallets without a key here; recovery below touches no others, so a key already
    // present is not overwritten.
    for (const { id } of wallets) if (!(await hasApprovalKey(this.storage, id))) missing.push(id);
    const recoveredWallets: string[] = [];
    if (autoRecover && pin) {
      for (const id of missing) {
        // Each wallet is tried on its own: a failure is logged and the next one still gets its
        // turn. A `false`, meaning no backup, leaves the wallet out of the recovered list.
        try {
          if (await this.recoverApprovalKey(id, pin)) recoveredWallets.push(id);
        } catch (error) {
          this.log('Recovery failed for wallet', id, error instanceof Error ? error.message : 'unknown');
        }
      }
    }
    const hasServerWallets = wallets.length > 0;
    // With three wallets and two keys absent, 2 < 3 gives true. With all three absent and none
    // recovered, 3 < 3 gives false and recovery is needed. With no wallets, 0 < 0 is false too,
    // but `needsRecovery` stays false because there is nothing to recover.
    const hasLocalKeys = missing.length < wallets.length || recoveredWallets.length > 0;
    return {
      hasServerWallets,
      hasLocalKeys,
      needsRecovery: hasServerWallets && !hasLocalKeys,
      wallets,
      ...(recoveredWallets.length > 0 && { recoveredWallets }),
    };
  }

  listWallets(): Promise<MPCServerWallet[]> {
    return this.httpClient.listWallets();
  }

  getWallet(walletId: string): Promise<MPCServerWallet> {
    return this.httpClient.getWallet(walletId);
  }

  async deleteWallet(walletId: string): Promise<void> {
    // The service goes first: if it refuses, the approval key and the record are still here and
    // the wallet remains usable.
    await this.httpClient.deleteWallet(walletId);
    await (await this.approvalKeys()).forget(walletId);
    await deleteWalletMeta(this.storage, walletId);
  }

  /** Signs bytes, given as base64: ed25519 wallets sign them whole, secp256k1 wallets their SHA-256 digest. */
  async signTransaction({
    walletId,
    transaction: { request: transaction },
    pin,
  }: {
    walletId: string;
    transaction: Reviewed<string>;
    pin?: string;
  }): Promise<{ signature: string }> {
    const { curve } = await this.resolveWalletCurve(walletId);
    // The approval covers this digest for both curves, even when an ed25519 wallet sends the whole
    // bytes for signing.
    const digest = base64.encode(sha256(base64.decode(transaction)));
    const approval = await this.maybeApproval(walletId, digest, pin);
    // The four bytes "aGFzaA==" go to an ed25519 wallet as they are. A secp256k1 wallet gets their
    // 32-byte digest instead, which is 44 characters of base64.
    const messageHash = curve === 'secp256k1' ? digest : transaction;
    const signature = await this.httpClient.signSimple(walletId, messageHash, approval);
    this.log('Signing complete');
    return { signature };
  }

  signMessage({
    walletId,
    message,
    pin,
  }: {
    walletId: string;
    message: Reviewed<string | Uint8Array>;
    pin?: string;
  }): Promise<{ signature: string }> {
    // Text is turned into its UTF-8 bytes and raw bytes stay as they are; "hash" becomes
    // "aGFzaA==". No chain's message prefix is added here, so a caller that needs one must include
    // it.
    const transaction = message.as((text) =>
      base64.encode(typeof text === 'string' ? utf8ToBytes(text) : text),
    );
    return this.signTransaction({ walletId, transaction, pin });
  }

  /**
   * Signs a hash exactly as given, in base64 and without hashing again, whatever the wallet's
   * curve.
   */
  async signHash(walletId: string, { request: hash }: Reviewed<string>, pin?: string): Promise<string> {
    // The result is not used, but the call stops the signing of a wallet whose curve cannot be
    // settled.
    await this.resolveWalletCurve(walletId);
    const approval = await this.maybeApproval(walletId, hash, pin);
    return this.httpClient.signSimple(walletId, hash, approval);
  }

  async signEVMTransaction(
    walletId: string,
    { request: transaction }: Reviewed<EvmTransactionRequest>,
    pin?: string,
  ): Promise<SignedEvmTransaction> {
    const { createSignedTransaction, getTransactionHash } = await import('./evm/transaction');
    const { curve, chain } = await this.resolveWalletCurve(walletId);
    // Checked before the PIN is used or the service is asked to sign, since the transaction format
    // below needs a secp256k1 signature.
    if (curve !== 'secp256k1') {
      throw new Error(`Wallet ${walletId} is not an EVM wallet (chain: ${chain ?? curve})`);
    }
    // One value serves both the approval and the signing request; if they differed, the approval
    // would vouch for something else than what is signed.
    const hash = base64.encode(getTransactionHash(transaction));
    const approval = await this.maybeApproval(walletId, hash, pin);
    const signature = await this.httpClient.signSimple(walletId, hash, approval);
    // The signature belongs to the hash of this very object, so the transaction must not change
    // between hashing and this step.
    return createSignedTransaction(transaction, base64.decode(signature));
  }

  async recoverApprovalKey(walletId: string, pin: string): Promise<boolean> {
    return (await this.approvalKeys()).recoverFromService(walletId, pin);
  }

  async createBackup(walletId: string, pin: string, password: string): Promise<string> {
    return (await this.approvalKeys()).createEmailBackup(walletId, pin, password);
  }

  sendRecoveryEmail(walletId: string, email: string): Promise<void> {
    return this.httpClient.sendRecoveryEmail(walletId, email);
  }

  async recoverFromBackup({
    backupData,
    password,
    newPin,
  }: {
    backupData: string | { encryptedApprovalKey: string };
    password: string;
    newPin: string;
  }): Promise<void> {
    // No wallet id is asked for, because the backup itself names its wallet once it is opened.
    const backup = typeof backupData === 'string' ? backupData : backupData.encryptedApprovalKey;
    await (await this.approvalKeys()).recoverFromEmailBackup(backup, password, newPin);
  }

  async rotateApprovalKey(options: { walletId: string; currentPin: string; newPin: string }): Promise<void> {
    await (await this.approvalKeys()).rotate(options);
  }

  async changePIN(walletId: string, oldPin: string, newPin: string): Promise<void> {
    await (await this.approvalKeys()).changePIN(walletId, oldPin, newPin);
  }

  async exportPrivateKey(walletId: string, pin: string): Promise<ExportedKey> {
    return (await this.approvalKeys()).exportPrivateKey(walletId, pin);
  }

  hasLocalKey(walletId: string): Promise<boolean> {
    return hasApprovalKey(this.storage, walletId);
  }

  getLocalWalletMeta(walletId: string): Promise<WalletMeta | undefined> {
    return loadWalletMeta(this.storage, walletId);
  }

  /**
   * Tests a PIN by opening the approval key with it. False means that the key could not be opened
   * for whatever reason, which includes an absent key as well as a wrong PIN.
   */
  async verifyPIN(walletId: string, pin: string): Promise<boolean> {
    try {
      await (await this.approvalKeys()).load(walletId, pin);
      return true;
    } catch {
      return false;
    }
  }

  /** The curve decides how a wallet's messages are prepared. Asked of the service at most once for each wallet. */
  private async resolveWalletCurve(walletId: string): Promise<{ curve: Curve; chain: string | undefined }> {
    const known = await loadWalletMeta(this.storage, walletId);
    // A record with a curve answers without a request, so later signatures need no extra round
    // trip.
    if (known?.curve) return { curve: known.curve, chain: known.chain };
    const wallet = await this.httpClient.getWallet(walletId);
    const curve = curveOfWallet(wallet);
    // There is no default, because a wrong curve would send a digest where whole bytes are due, or
    // the reverse.
    if (!curve) throw new StorageError(`Wallet curve unknown: ${walletId}`);
    // The record is written only when the service names a chain; otherwise the curve is returned
    // without being kept.
    if (wallet.chain) {
      await storeWalletMeta(this.storage, {
        walletId: wallet.id,
        address: wallet.address,
        chain: wallet.chain,
        curve,
        mpcPublicKey: wallet.publicKey,
        approvalPublicKey: wallet.approvalPublicKey,
        createdAt: Date.now(),
      });
    }
    return { curve, chain: wallet.chain };
  }

  private async maybeApproval(
    walletId: string,
    hash: string,
    pin: string | undefined,
  ): Promise<SignedApproval | undefined> {
    // Without a PIN the approval is undefined and the keyring is not even loaded; the request then
    // goes out with no approval field.
    return pin ? (await this.approvalKeys()).approveSigning(walletId, hash, pin) : undefined;
  }

  /** The approval keys need the curves' arithmetic, so they are loaded only for somebody who has a PIN. */
  private approvalKeys(): Promise<ApprovalKeyring> {
    // The promise is stored, not the finished keyring, so calls that overlap during loading share
    // one keyring and thus one backup secret.
    this.keyring ??= import('./approval/ApprovalKeyring').then(
      ({ ApprovalKeyring }) =>
        new ApprovalKeyring(this.httpClient, this.storage, (...words) => this.log(...words)),
    );
    return this.keyring;
  }

  /** Steps only: never a key, a PIN or the backup secret. */
  private log(...words: unknown[]): void {
    if (this.debug) console.warn('[MPC SDK]', ...words);
  }
}
