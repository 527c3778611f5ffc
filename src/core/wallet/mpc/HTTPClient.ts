import { isRecord, readText } from '@/core/records';
import { NetworkError, SigningError } from './errors';

/** One wallet as the service lists it. */
export interface MPCServerWallet {
  id: string;
  address: string;
  /** A chain's name, such as "ethereum" or "solana". */
  chain: string;
  curve?: string;
  publicKey: string;
  approvalPublicKey?: string;
}

export interface CreatedWallets {
  evmWalletId: string;
  evmAddress: string;
  evmPublicKey: string;
  solanaWalletId: string;
  solanaAddress: string;
  solanaPublicKey: string;
  suiWalletId: string;
  suiAddress: string;
  suiPublicKey: string;
  /** The person had wallets before, and these are they. */
  alreadyExists?: boolean;
}

/** The device's own word for one action, signed with a wallet's approval key. */
export interface SignedApproval {
  message: unknown;
  signature: string;
  publicKey: string;
}

export interface ExportedKeyRecord {
  encryptedPrivateKey: string;
  ephemeralPublicKey: string;
  nonce: string;
}

interface Envelope<Data> {
  success: boolean;
  data?: Data;
  error?: string;
}

interface HTTPClientOptions {
  baseUrl: string;
  authToken?: string;
  /** Milliseconds until the head of the answer must be here. */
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
    this.authToken = token;
  }

  async createWallets(recoveryEmail: string): Promise<CreatedWallets> {
    const answer = await this.request<CreatedWallets>('POST', '/api/v1/wallets', { recoveryEmail });
    const created = dataOf(answer, 'Failed to create wallets');
    const { evmWalletId, evmAddress, solanaWalletId, solanaAddress } = created;
    if (![evmWalletId, evmAddress, solanaWalletId, solanaAddress].every(readText)) {
      throw new NetworkError('Failed to create wallets');
    }
    return created;
  }

  async listWallets(): Promise<MPCServerWallet[]> {
    const answer = await this.request('GET', '/api/v1/wallets');
    accept(answer, 'Failed to list wallets');
    const wallets = answer.data ?? [];
    if (!Array.isArray(wallets)) throw new NetworkError('Failed to list wallets');
    return wallets.filter(isWallet);
  }

  async getWallet(walletId: string): Promise<MPCServerWallet> {
    const wallet = dataOf(await this.request('GET', walletPath(walletId)), 'Failed to get wallet');
    if (!isWallet(wallet)) throw new NetworkError('Failed to get wallet');
    return wallet;
  }

  async deleteWallet(walletId: string): Promise<void> {
    accept(await this.request('DELETE', walletPath(walletId)), 'Failed to delete wallet');
  }

  async signSimple(walletId: string, messageHash: string, approval?: SignedApproval): Promise<string> {
    const answer = await this.request<{ signature: string }>('POST', `${walletPath(walletId)}/sign`, {
      messageHash,
      approval,
    });
    if (!answer.success || !answer.data?.signature) throw new SigningError(answer.error ?? 'Signing failed');
    return answer.data.signature;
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
    const answer = await this.request<ExportedKeyRecord>('POST', path, { approval });
    return dataOf(answer, 'Failed to export private key');
  }

  async getBackupParams(): Promise<{ backupSecret: string }> {
    const answer = await this.request<{ backup_secret: string }>('GET', '/api/v1/auth/backup-params');
    return { backupSecret: dataOf(answer, 'Failed to get backup params').backup_secret };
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
      const answer = await this.request<{ encrypted_key: string; nonce: string }>('GET', path);
      if (!answer.success || !answer.data) return undefined;
      return { encryptedKey: answer.data.encrypted_key, nonce: answer.data.nonce };
    } catch (error) {
      if (error instanceof NetworkError && error.details?.status === 404) return undefined;
      throw error;
    }
  }

  private async request<Data>(method: string, path: string, body?: object): Promise<Envelope<Data>> {
    const abort = new AbortController();
    let timedOut = false;
    const timer = setTimeout(() => {
      timedOut = true;
      abort.abort();
    }, this.timeout);
    try {
      const response = await fetch(this.baseUrl + path, {
        method,
        headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${this.authToken}` },
        body: body && JSON.stringify(body),
        signal: abort.signal,
      });
      clearTimeout(timer);
      if (!response.ok) {
        throw new NetworkError(`HTTP ${response.status}: ${response.statusText}`, {
          status: response.status,
          body: await response.text(),
        });
      }
      return ((await response.json()) ?? {}) as Envelope<Data>;
    } catch (error) {
      if (error instanceof NetworkError) throw error;
      if (timedOut) throw new NetworkError('Request timeout', { timeout: this.timeout });
      throw new NetworkError('Network request failed', { cause: error });
    } finally {
      clearTimeout(timer);
    }
  }
}

/** Money can go only to a wallet that has an address. */
const isWallet = (wallet: unknown): wallet is MPCServerWallet =>
  isRecord(wallet) && Boolean(readText(wallet.id) && readText(wallet.address));

const walletPath = (walletId: string) => `/api/v1/wallets/${encodeURIComponent(walletId)}`;

function accept(answer: Envelope<unknown>, message: string): void {
  if (!answer.success) throw new NetworkError(answer.error ?? message);
}

function dataOf<Data>(answer: Envelope<Data>, message: string): Data {
  if (!answer.success || !answer.data) throw new NetworkError(answer.error ?? message);
  return answer.data;
}
