import { isRecord, parseJson, readText } from '@/core/records';
import { env } from '@/core/sdk/environment';
import { noteOwner } from '@/core/session/owner';
import { onSignedOut } from '@/core/signOut';
import { curveOfWallet } from './mpc/curves';
import type { EvmTransactionRequest, SignedEvmTransaction } from './mpc/evm/transaction';
import type { CreatedWallets, MPCServerWallet } from './mpc/HTTPClient';
import type { MPCWallet } from './mpc/MPCWallet';
import { isMPCUnauthorizedError, MPCAuthExpiredError } from './mpcErrors';
import type { MPCWalletInfo, MPCWalletPair } from './mpcStore';
import { getExtendedMobileStorageAdapter, getMobileStorageAdapter } from './secureStoreAdapter';
import type { Reviewed } from './signing/review';
import type { WalletChain } from './walletChain';

type TokenSource = () => Promise<string | null>;
type WalletIds = Record<WalletChain, string | null>;

const WALLET_IDS = 'wallet_ids';
const NO_WALLETS: WalletIds = { evm: null, solana: null };

/**
 * The app's one way to the wallet service. Every call goes out with the session's present token, and knows by
 * id which of the person's wallets are the app's EVM and Solana wallet.
 */
export class MPCWalletConnector {
  private static instance: MPCWalletConnector | null = null;

  private mpcClient: MPCWallet | null = null;
  private tokenSource: TokenSource | null = null;
  private lastToken: string | null = null;
  private walletIds = NO_WALLETS;
  /** All wallets of the person, as the service has listed them last. */
  private listed: readonly MPCServerWallet[] = [];
  /** Grows with every reset, so that what was begun before does not come back after it. */
  private resets = 0;
  private readonly storage = getMobileStorageAdapter();
  private readonly extendedStorage = getExtendedMobileStorageAdapter();

  static getInstance(): MPCWalletConnector {
    MPCWalletConnector.instance ??= new MPCWalletConnector();
    return MPCWalletConnector.instance;
  }

  static resetInstance(): void {
    MPCWalletConnector.instance = null;
  }

  async init(tokenSource: TokenSource): Promise<void> {
    const { resets } = this;
    this.tokenSource = tokenSource;
    if (!this.mpcClient) {
      // Loaded when there is somebody to sign for: the first screen does without it.
      const { MPCWallet } = await import('./mpc/MPCWallet');
      if (resets !== this.resets) return;
      this.mpcClient ??= new MPCWallet({
        apiUrl: env.MPC_API_URL,
        authToken: '',
        storage: this.storage,
        timeout: 60000,
      });
    }
    const idsBefore = this.walletIds;
    const stored = await this.storage.get(WALLET_IDS);
    // Ids that were found meanwhile are newer than the stored ones.
    if (stored !== null && resets === this.resets && this.walletIds === idsBefore) {
      this.walletIds = readWalletIds(stored);
    }
  }

  isInitialized(): boolean {
    return this.mpcClient !== null && this.tokenSource !== null;
  }

  getClient(): MPCWallet | null {
    return this.mpcClient;
  }

  getLastToken(): string | null {
    return this.lastToken;
  }

  /** Runs one operation with the session's present token, for the person who asked for it and nobody else. */
  async runWithClient<Result>(operation: (client: MPCWallet) => Promise<Result>): Promise<Result> {
    const client = this.mpcClient;
    if (!client || !this.tokenSource) throw new Error('MPC client not initialized');
    const owner = noteOwner();
    const token = await this.tokenSource();
    if (!token && noteOwner().subject === null) throw new MPCAuthExpiredError();
    owner.assertCurrent();
    if (!token) throw new MPCAuthExpiredError();
    if (client !== this.mpcClient) throw new Error('MPC client not initialized');
    this.lastToken = token;
    client.setAuthToken(token);
    try {
      return await owner.settle(operation(client));
    } catch (error) {
      if (isMPCUnauthorizedError(error)) throw new MPCAuthExpiredError();
      throw error instanceof Error ? error : new Error('MPC wallet operation failed');
    }
  }

  /** Asks the service for the person's wallets and remembers which two the app uses. */
  async syncWallets(): Promise<MPCWalletPair> {
    const owner = noteOwner();
    const wallets = await owner.settle(this.runWithClient((client) => client.listWallets()));
    this.listed = wallets;
    const evm = wallets.find(isEvmWallet);
    const solana = wallets.find(isNamedSolanaWallet) ?? wallets.find(isEd25519Wallet);
    if (wallets.length > 0) await this.saveWalletIds({ evm: evm?.id ?? null, solana: solana?.id ?? null });
    return { evm: evm ? toWalletInfo(evm) : null, solana: solana ? toWalletInfo(solana) : null };
  }

  /** The person's EVM wallet with this address, if the service has listed one. */
  findListedEvmWallet(address: string): MPCWalletInfo | undefined {
    const found = this.listed.find((wallet) => isWalletAt(wallet, 'evm', address));
    return found && toWalletInfo(found);
  }

  /** The person's wallet with this address, if they have one; it becomes the chain's wallet. */
  async selectWalletForAddress(chain: WalletChain, address: string): Promise<MPCWalletInfo | null> {
    const owner = noteOwner();
    const isWanted = (wallet: MPCServerWallet) => isWalletAt(wallet, chain, address);
    const heldId = this.walletIds[chain];
    if (heldId) {
      const held = await this.runWithClient((client) => client.getWallet(heldId)).catch(() => undefined);
      owner.assertCurrent();
      if (held && isWanted(held)) return toWalletInfo(held);
    }
    const wallets = await owner.settle(this.runWithClient((client) => client.listWallets()));
    const found = wallets.find(isWanted);
    if (!found) return null;
    await this.saveWalletIds({ ...this.walletIds, [chain]: found.id });
    return toWalletInfo(found);
  }

  async createWallets(recoveryEmail: string): Promise<MPCWalletPair & { alreadyExists: boolean }> {
    const owner = noteOwner();
    const created = await owner.settle(
      this.runWithClient((client) => client.createWallet({ recoveryEmail })),
    );
    const { evm, solana } = readCreatedWallets(created);
    await this.saveWalletIds({ evm: evm.walletId, solana: solana.walletId });
    return { evm, solana, alreadyExists: created.alreadyExists ?? false };
  }

  getWalletIds(): WalletIds {
    return { ...this.walletIds };
  }

  async setWalletId(chain: WalletChain, walletId: string): Promise<void> {
    if (this.walletIds[chain] === walletId) return;
    await this.saveWalletIds({ ...this.walletIds, [chain]: walletId });
  }

  getWalletInfo(chain: WalletChain): { walletId: string | null } {
    return { walletId: this.walletIds[chain] };
  }

  /** Signs bytes, given as base64. */
  async signTransaction(chain: WalletChain, transaction: Reviewed<string>): Promise<string> {
    const walletId = this.requireWalletId(chain);
    const { signature } = await this.runWithClient((client) =>
      client.signTransaction({ walletId, transaction }),
    );
    return signature;
  }

  async signMessage(chain: WalletChain, message: Reviewed<string | Uint8Array>): Promise<string> {
    const walletId = this.requireWalletId(chain);
    const { signature } = await this.runWithClient((client) => client.signMessage({ walletId, message }));
    return signature;
  }

  /** Signs a hash, given as base64, as it is. */
  async signHash(chain: WalletChain, hash: Reviewed<string>): Promise<string> {
    return this.signHashWithWalletId(this.requireWalletId(chain), hash);
  }

  signHashWithWalletId(walletId: string, hash: Reviewed<string>): Promise<string> {
    return this.runWithClient((client) => client.signHash(walletId, hash));
  }

  async signEVMTransaction(transaction: Reviewed<EvmTransactionRequest>): Promise<SignedEvmTransaction> {
    const walletId = this.requireWalletId('evm');
    return this.runWithClient((client) => client.signEVMTransaction(walletId, transaction));
  }

  /** Forgets the session and deletes everything that the wallet keeps on this device. */
  async logout(): Promise<void> {
    this.resetSession();
    await this.extendedStorage.clear();
  }

  resetSession(): void {
    this.resets += 1;
    this.walletIds = NO_WALLETS;
    this.listed = [];
    this.mpcClient = null;
    this.tokenSource = null;
    this.lastToken = null;
  }

  /** Also deletes the wallets' ids: whoever signs in next has others. */
  async forgetPerson(): Promise<void> {
    this.resetSession();
    await this.storage.delete(WALLET_IDS);
  }

  private requireWalletId(chain: WalletChain): string {
    const walletId = this.walletIds[chain];
    if (!walletId) throw new Error(`No ${chain} wallet found`);
    return walletId;
  }

  private async saveWalletIds(walletIds: WalletIds): Promise<void> {
    this.walletIds = walletIds;
    await this.storage.set(WALLET_IDS, JSON.stringify(walletIds));
  }
}

onSignedOut('wallet connection', () => MPCWalletConnector.getInstance().forgetPerson());

const isEvmWallet = (wallet: MPCServerWallet) => curveOfWallet(wallet) === 'secp256k1';
const isEd25519Wallet = (wallet: MPCServerWallet) => curveOfWallet(wallet) === 'ed25519';
const isNamedSolanaWallet = (wallet: MPCServerWallet) =>
  isEd25519Wallet(wallet) && (wallet.chain === 'solana' || wallet.id.includes('-sol'));

const isWalletAt = (wallet: MPCServerWallet, chain: WalletChain, address: string) =>
  (chain === 'evm' ? isEvmWallet(wallet) : isEd25519Wallet(wallet)) &&
  wallet.address.toLowerCase() === address.toLowerCase();

const toWalletInfo = ({ id, address, publicKey }: MPCServerWallet): MPCWalletInfo => ({
  walletId: id,
  address,
  publicKey,
});

const readCreatedWallets = (created: CreatedWallets) => ({
  evm: {
    walletId: created.evmWalletId,
    address: created.evmAddress,
    publicKey: created.evmPublicKey,
  },
  solana: {
    walletId: created.solanaWalletId,
    address: created.solanaAddress,
    publicKey: created.solanaPublicKey,
  },
});

function readWalletIds(text: string): WalletIds {
  const stored = parseJson(text);
  if (!isRecord(stored)) return NO_WALLETS;
  return { evm: readText(stored.evm) ?? null, solana: readText(stored.solana) ?? null };
}
