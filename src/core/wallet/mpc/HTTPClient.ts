/*
 * Turns calls on wallets, approval keys and backups into HTTP requests and checked results. Each
 * endpoint method goes through `request`, which adds the bearer token, applies the time limit and
 * parses the outer envelope. The method then passes that envelope to `accept` when success is
 * enough, or to `readData` when the payload must match a schema. Failures come out as
 * NetworkError, except that a refused signature is a SigningError. The token can be replaced
 * between requests, while the address and time limit stay fixed.
 */
import * as v from 'valibot';
import { AnyText, FilledText, Flag, maybe, plainObject, validItems } from '@/core/schemas';
import { startTimeLimit } from '@/platform/timeLimit';
import { NetworkError, SigningError } from './errors';

/** One wallet as the service lists it. */
const ServerWallet = v.object({
  id: FilledText,
  /** Money can go only to a wallet that has one. */
  address: FilledText,
  /** A chain's name, such as "ethereum" or "solana". */
  chain: maybe(FilledText),
  curve: maybe(FilledText),
  publicKey: AnyText,
  approvalPublicKey: maybe(FilledText),
});
export type MPCServerWallet = v.InferOutput<typeof ServerWallet>;

const CreatedWallets = v.object({
  evmWalletId: FilledText,
  evmAddress: FilledText,
  evmPublicKey: AnyText,
  solanaWalletId: FilledText,
  solanaAddress: FilledText,
  solanaPublicKey: AnyText,
  suiWalletId: AnyText,
  suiAddress: AnyText,
  suiPublicKey: AnyText,
  /** The person had wallets before, and these are they. */
  alreadyExists: Flag,
});
export type CreatedWallets = v.InferOutput<typeof CreatedWallets>;

/** The device's own word for one action, signed with a wallet's approval key. */
export interface SignedApproval {
  /**
   * Left untyped because this client forwards it as JSON without reading it.
   */
  message: unknown;
  signature: string;
  publicKey: string;
}

/**
 * The exported key in encrypted form. ApprovalKeyring opens it with the same approval keypair that
 * signed the request.
 */
const ExportedKeyRecord = v.object({
  encryptedPrivateKey: FilledText,
  ephemeralPublicKey: FilledText,
  nonce: FilledText,
});
export type ExportedKeyRecord = v.InferOutput<typeof ExportedKeyRecord>;

const Signed = v.object({ signature: FilledText });
const BackupParams = v.object({ backup_secret: FilledText });
/**
 * These are the names on the wire; the methods below rename them to camel case for their callers.
 */
const Backup = v.object({ encrypted_key: FilledText, nonce: FilledText });

/**
 * The payload stays unknown at this stage, so a refusal can be reported before anything is
 * demanded of the data. Each method then applies its own schema.
 */
const Envelope = plainObject({ success: Flag, data: v.optional(v.unknown()), error: maybe(FilledText) });
type Envelope = v.InferOutput<typeof Envelope>;

interface HTTPClientOptions {
  baseUrl: string;
  authToken?: string;
  /** Milliseconds for a whole answer. Signing takes longer than anything else that the app asks for. */
  timeout?: number;
}

/** The wallet service's REST interface: one method for each endpoint, nothing repeated on its own. */
export class HTTPClient {
  private readonly baseUrl: string;
  private authToken: string;
  private readonly timeout: number;

  constructor({ baseUrl, authToken = '', timeout = 30000 }: HTTPClientOptions) {
    this.baseUrl = baseUrl.endsWith('/') ? baseUrl.slice(0, -1) : baseUrl;
    this.authToken = authToken;
    this.timeout = timeout;
  }

  setAuthToken(token: string): void {
    // The header is built anew for each request, so the next one carries this token; one already
    // sent keeps the old.
    this.authToken = token;
  }

  async createWallets(recoveryEmail: string): Promise<CreatedWallets> {
    const answer = await this.request('POST', '/api/v1/wallets', { recoveryEmail });
    return readData(CreatedWallets, answer, 'Failed to create wallets');
  }

  async listWallets(): Promise<MPCServerWallet[]> {
    const answer = await this.request('GET', '/api/v1/wallets');
    // A success without data is a person without wallets, so it reads as an empty list and not as
    // a failure.
    return readData(v.nullish(validItems(ServerWallet), []), answer, 'Failed to list wallets');
  }

  async getWallet(walletId: string): Promise<MPCServerWallet> {
    return readData(ServerWallet, await this.request('GET', walletPath(walletId)), 'Failed to get wallet');
  }

  async deleteWallet(walletId: string): Promise<void> {
    accept(await this.request('DELETE', walletPath(walletId)), 'Failed to delete wallet');
  }

  async signSimple(walletId: string, messageHash: string, approval?: SignedApproval): Promise<string> {
    // The envelope is taken apart here instead of going through `accept`, because a refusal must
    // reach the caller as SigningError. A bad status or a timeout still arrives as the
    // NetworkError that `request` throws.
    const { success, data, error } = await this.request('POST', `${walletPath(walletId)}/sign`, {
      messageHash,
      approval,
    });
    // A success whose data holds no filled signature counts as a refusal too, so the caller never
    // receives an empty one.
    if (!success || !v.is(Signed, data)) throw new SigningError(error ?? 'Signing failed');
    return data.signature;
  }

  async sendRecoveryEmail(walletId: string, email: string): Promise<void> {
    const answer = await this.request('POST', '/api/v1/recovery/send', { walletId, email });
    accept(answer, 'Failed to send recovery email');
  }

  async registerApprovalKey(walletId: string, approvalPublicKey: string, curve: string): Promise<void> {
    const answer = await this.request('POST', `${walletPath(walletId)}/approval-key`, {
      approvalPublicKey,
      curve,
    });
    accept(answer, 'Failed to register approval key');
  }

  async rotateApprovalKey(
    walletId: string,
    newApprovalPublicKey: string,
    approval: SignedApproval,
  ): Promise<void> {
    const answer = await this.request('POST', `${walletPath(walletId)}/approval-key/rotate`, {
      newApprovalPublicKey,
      approval,
    });
    accept(answer, 'Failed to rotate approval key');
  }

  async exportPrivateKey(walletId: string, approval: SignedApproval): Promise<ExportedKeyRecord> {
    const path = `${walletPath(walletId)}/export-key`;
    return readData(
      ExportedKeyRecord,
      await this.request('POST', path, { approval }),
      'Failed to export private key',
    );
  }

  async getBackupParams(): Promise<{ backupSecret: string }> {
    const answer = await this.request('GET', '/api/v1/auth/backup-params');
    return { backupSecret: readData(BackupParams, answer, 'Failed to get backup params').backup_secret };
  }

  async uploadApprovalKeyBackup(walletId: string, encrypted_key: string, nonce: string): Promise<void> {
    const path = `${walletPath(walletId)}/approval-key/backup`;
    accept(await this.request('POST', path, { encrypted_key, nonce }), 'Failed to upload backup');
  }

  /** The stored backup, or nothing when there is none. */
  async downloadApprovalKeyBackup(
    walletId: string,
  ): Promise<{ encryptedKey: string; nonce: string } | undefined> {
    try {
      const path = `${walletPath(walletId)}/approval-key/backup`;
      const { success, data } = await this.request('GET', path);
      // A refusal or a malformed backup reads as no backup at all; the reason the service gave is
      // not passed on.
      if (!success || !v.is(Backup, data)) return undefined;
      return { encryptedKey: data.encrypted_key, nonce: data.nonce };
    } catch (error) {
      // Only 404 means that nothing is stored. Other failures, such as a 403 or a timeout, are
      // passed on, so that they are not mistaken for an absent backup.
      if (error instanceof NetworkError && error.details?.status === 404) return undefined;
      throw error;
    }
  }

  private async request(method: string, path: string, body?: object): Promise<Envelope> {
    // The limit starts before the fetch and is released in `finally`, so it spans connecting,
    // waiting and reading the body, and its release happens on success and failure alike.
    const limit = startTimeLimit(this.timeout, undefined);
    try {
      const response = await fetch(this.baseUrl + path, {
        method,
        headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${this.authToken}` },
        body: body && JSON.stringify(body),
        signal: limit.signal,
      });
      if (!response.ok) {
        // The error body is read while the limit still runs. If time runs out here, the catch
        // below reports a timeout in place of the status.
        throw new NetworkError(`HTTP ${response.status}: ${response.statusText}`, {
          status: response.status,
          body: await response.text(),
        });
      }
      // A JSON `null` becomes an empty object, so it ends as an unsuccessful envelope with the
      // caller's own message. Text that is not JSON throws here and becomes "Network request
      // failed".
      return v.parse(Envelope, (await response.json()) ?? {});
    } catch (error) {
      // The order matters: a status error made above passes unchanged, then an expired limit is
      // told apart from the rest, since an aborted fetch would otherwise look like any network
      // failure.
      if (error instanceof NetworkError) throw error;
      if (limit.cause()) throw new NetworkError('Request timeout', { timeout: this.timeout });
      throw new NetworkError('Network request failed', { cause: error });
    } finally {
      limit.release();
    }
  }
}

/**
 * Encoding keeps an id within one path segment: "a/b" becomes "a%2Fb" and cannot address another
 * endpoint.
 */
const walletPath = (walletId: string) => `/api/v1/wallets/${encodeURIComponent(walletId)}`;

function accept({ success, error }: Envelope, message: string): void {
  // The service's own reason wins over the general message of the calling method.
  if (!success) throw new NetworkError(error ?? message);
}

/**
 * Checks success first and the shape second. A payload of the wrong shape gives the same general
 * message as a refusal without a reason, and the schema's findings are not passed on.
 */
function readData<Data>(schema: v.GenericSchema<unknown, Data>, answer: Envelope, message: string): Data {
  accept(answer, message);
  const read = v.safeParse(schema, answer.data);
  if (!read.success) throw new NetworkError(message);
  return read.output;
}
