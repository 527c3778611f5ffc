import { hexToBytes } from '@noble/hashes/utils.js';
import { randomUUID } from '@/platform/crypto';
import { BaseService, type SdkConnection } from '../BaseService';
import { APP_CHAIN } from '../chains';
import { SolanaDerivationPath } from '../environment';
import type { SecureStorageAdapter } from '../secureStorage';
import type { SeedKeys } from './seedKeys';

export { SolanaDerivationPath };
export const BNBDerivationPath = "m/44'/60'/0'/0/0";

const STORAGE_KEYS = {
  MASTER_KEY: 'master_key',
  ENCRYPTION_KEY: 'encryption_key',
  MNEMONIC: 'mnemonic',
  SALT: 'storage_salt',
} as const;

export const ERROR_MESSAGES = {
  SETUP_FAILED: 'Mnemonic generation failed. Please try again.',
  NO_WALLET: 'No wallet found. Please create or import a wallet.',
  INVALID_AUTH: 'Authentication failed. Please try again.',
  IMPORT_FAILED: 'Failed to import wallet. Please check your recovery phrase.',
} as const;

interface SeedAccount {
  id: string;
  accountName: string;
  derivationPath: string;
  address: string;
  publicKey: string;
  chain: string;
}

interface SeedWalletSetup {
  solanaAccount: SeedAccount;
  bnbAccount: SeedAccount;
  /** The Solana key's signature over the challenge. */
  signatureBase58: string;
  publicKeyBase58: string;
}

/**
 * Wallets of earlier versions, made from a recovery phrase that the device keeps. People have MPC wallets now, and
 * no flow of the app comes here.
 */
export class WalletService extends BaseService {
  private readonly storage: SecureStorageAdapter;

  constructor(sdk: SdkConnection, storage: SecureStorageAdapter) {
    super(sdk);
    this.storage = storage;
  }

  async walletSetup({
    challenge,
    securityOptions,
  }: {
    challenge: string;
    securityOptions?: unknown;
  }): Promise<SeedWalletSetup> {
    try {
      const { generateMnemonic, wordlist } = await import('./seedKeys');
      const phrase = generateMnemonic(wordlist);
      const keys = await this.open(phrase, ERROR_MESSAGES.SETUP_FAILED);
      const setup = toSetup(keys, challenge, 'Solana 1');
      await this.saveEncryptedMnemonic(phrase, securityOptions);
      return setup;
    } catch (error) {
      throw new Error(error instanceof Error ? error.message : ERROR_MESSAGES.SETUP_FAILED);
    }
  }

  async importWallets(
    phrase: string,
    isStored: boolean,
    challenge: string,
    securityOptions?: unknown,
  ): Promise<SeedWalletSetup> {
    if (!phrase) throw new Error('No Mnemonic');
    try {
      // Opened before it is stored: a mistyped phrase must not replace the one that is kept.
      const keys = await this.open(phrase, ERROR_MESSAGES.IMPORT_FAILED);
      const setup = toSetup(keys, challenge, 'Solana Address');
      if (!isStored) await this.saveEncryptedMnemonic(phrase, securityOptions);
      return setup;
    } catch (error) {
      throw error instanceof Error ? error : new Error(ERROR_MESSAGES.IMPORT_FAILED);
    }
  }

  async restoreWallet({ challenge }: { challenge: string }): Promise<SeedWalletSetup> {
    try {
      const phrase = await this.getDecryptedMnemonic();
      if (!phrase) throw new Error(ERROR_MESSAGES.NO_WALLET);
      return await this.importWallets(phrase, true, challenge);
    } catch (error) {
      const reason = (error instanceof Error && error.message) || ERROR_MESSAGES.NO_WALLET;
      this.handleError(`Wallet Restoration Failed: ${reason}`);
      throw error;
    }
  }

  async saveEncryptedMnemonic(phrase: string, securityOptions?: unknown): Promise<void> {
    if (phrase) await this.storage.storeSecureValue(STORAGE_KEYS.MNEMONIC, phrase, securityOptions);
  }

  async getDecryptedMnemonic(securityOptions?: unknown): Promise<string | null> {
    try {
      return await this.storage.getSecureValue(STORAGE_KEYS.MNEMONIC, securityOptions);
    } catch (error) {
      this.handleError(ERROR_MESSAGES.INVALID_AUTH);
      throw error;
    }
  }

  async createSolanaAccount(phrase: string): Promise<SeedAccount> {
    return toSolanaAccount(await this.open(phrase, ERROR_MESSAGES.SETUP_FAILED), 'Solana 1');
  }

  createBnbAccount(wallet: { address: string; publicKey: string }): SeedAccount {
    return toBnbAccount(wallet);
  }

  cleanup(): Promise<void> {
    return this.storage.removeSecureValue(STORAGE_KEYS.MNEMONIC);
  }

  handleError(message: string): void {
    console.error(message);
  }

  private async open(phrase: string, refusal: string): Promise<SeedKeys> {
    const { openSeed } = await import('./seedKeys');
    const keys = openSeed(phrase, SolanaDerivationPath);
    if (!keys) throw new Error(refusal);
    return keys;
  }
}

function toSetup(keys: SeedKeys, challenge: string, solanaName: string): SeedWalletSetup {
  return {
    solanaAccount: toSolanaAccount(keys, solanaName),
    bnbAccount: toBnbAccount({ address: keys.evmAddress, publicKey: keys.evmPublicKey }),
    signatureBase58: keys.sign(hexToBytes(challenge)),
    publicKeyBase58: keys.solanaAddress,
  };
}

function toSolanaAccount({ solanaAddress }: SeedKeys, accountName: string): SeedAccount {
  return {
    id: randomUUID(),
    accountName,
    derivationPath: SolanaDerivationPath,
    address: solanaAddress,
    publicKey: solanaAddress,
    chain: APP_CHAIN.SOLANA,
  };
}

function toBnbAccount({ address, publicKey }: { address: string; publicKey: string }): SeedAccount {
  if (!address || !publicKey) throw new Error(ERROR_MESSAGES.SETUP_FAILED);
  return {
    id: randomUUID(),
    accountName: 'BSC 1',
    derivationPath: BNBDerivationPath,
    address,
    publicKey,
    chain: APP_CHAIN.BSC,
  };
}
