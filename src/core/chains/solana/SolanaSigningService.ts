import { ed25519 } from '@noble/curves/ed25519.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { base58, base64 } from '@scure/base';
import {
  type Connection,
  type Keypair,
  PublicKey,
  type SendOptions,
  type SimulatedTransactionResponse,
  VersionedTransaction,
} from '@solana/web3.js';
import { SolanaDerivationPath } from '@/core/sdk/environment';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner } from '@/core/session/owner';
import { signSolanaMessageWithMPC, signSolanaTransactionWithMPC } from '@/core/wallet/signing/chainSigning';
import { SEED_PHRASE_UNSUPPORTED_MESSAGE } from '@/core/wallet/signing/evmAccount';
import { Review, type Reviewed } from '@/core/wallet/signing/review';
import { getCurrentWalletType } from '@/core/wallet/walletType';
import type { NoteLeaving } from '../sendTrace';
import { type Lifetime, openConnection, submitOnce } from './connection';
import { solanaService } from './SolanaService';
import { createSignInMessage, type SolanaSignInInput } from './signInMessage';

export interface ConnectionInfo {
  endpoint: string;
  network: string;
}

interface SignedSolanaTransaction {
  /** The wallet's signature in base58. */
  signature: string;
  signedTransaction: Uint8Array;
}

interface SignedSolanaMessage {
  signedMessage: Uint8Array;
  signature: Uint8Array;
  signatureType: 'ed25519';
}

/** The text of a sign-in is written here. */
const SIGN_IN = new Review<string | Uint8Array>('sign-in', () => []);

/** Whoever signs, fixed for one operation. */
interface Signer {
  address: string | undefined;
  signMessage(message: Uint8Array, review: Review<string | Uint8Array>): Promise<Uint8Array>;
  signTransaction(message: Uint8Array, review: Review<Uint8Array>): Promise<Uint8Array>;
}

/**
 * Signs with the person's Solana wallet, and sends what it signs. One service is shared by everybody who uses the same
 * node, so each operation notes address and blockhash before its first wait.
 */
export class SolanaSigningService {
  readonly connectionInfo: ConnectionInfo;
  readonly connection: Connection;
  private sdk: NuvraSDK | undefined;
  private walletAddress: string | undefined;
  private preparedBlockhash: Lifetime | undefined;

  constructor(connectionInfo: ConnectionInfo, sdk?: NuvraSDK) {
    this.connectionInfo = connectionInfo;
    this.connection = openConnection(connectionInfo.endpoint);
    this.sdk = sdk;
  }

  setSDK(sdk: NuvraSDK): void {
    this.sdk = sdk;
  }

  getSDK(): NuvraSDK | undefined {
    return this.sdk;
  }

  /** For the next sign-and-send only; without arguments it takes the latest blockhash again. */
  setPreparedBlockhash(blockhash?: string, lastValidBlockHeight?: number): void {
    this.preparedBlockhash =
      blockhash && typeof lastValidBlockHeight === 'number' ? { blockhash, lastValidBlockHeight } : undefined;
  }

  setWalletAddress(address: string): void {
    this.walletAddress = address;
  }

  getWalletAddress(): string | undefined {
    return this.walletAddress;
  }

  getWalletPublicKey(): PublicKey | undefined {
    return this.walletAddress ? new PublicKey(this.walletAddress) : undefined;
  }

  getWalletKitAddress(): string | undefined {
    return this.getWalletPublicKey()?.toBase58();
  }

  getAccountInfo(): { address: string; publicKey: Uint8Array } | undefined {
    const address = this.walletAddress;
    return address ? { address, publicKey: base58.decode(address) } : undefined;
  }

  /** Recovery phrases are served no longer. */
  async getMnemonic(): Promise<string> {
    throw new Error(SEED_PHRASE_UNSUPPORTED_MESSAGE);
  }

  async getKeypair(): Promise<Keypair> {
    return solanaService.restoreWalletFromPhrase(await this.getMnemonic(), SolanaDerivationPath);
  }

  async signMessage(
    { message }: { message: Uint8Array },
    review: Review<string | Uint8Array>,
  ): Promise<SignedSolanaMessage> {
    const signer = await this.noteSigner();
    const signature = await signer.signMessage(message, review);
    return { signedMessage: message, signature, signatureType: 'ed25519' };
  }

  async signTransaction(
    { transaction }: { transaction: Uint8Array },
    review: Review<Uint8Array>,
  ): Promise<{ signedTransaction: Uint8Array }> {
    const { signedTransaction } = await this.signSerializedTransaction(transaction, review);
    return { signedTransaction };
  }

  /** Signs the message exactly as it is. */
  async signSerializedTransaction(
    bytes: Uint8Array,
    review: Review<Uint8Array>,
  ): Promise<SignedSolanaTransaction> {
    const signer = await this.noteSigner();
    return this.sign(VersionedTransaction.deserialize(bytes), signer, review);
  }

  /** Signs, after giving the transaction another lifetime if one is named. Signatures for the old one are void. */
  async signTransactionWithKit(
    bytes: Uint8Array,
    review: Review<Uint8Array>,
    lifetime?: Lifetime,
  ): Promise<SignedSolanaTransaction> {
    const signer = await this.noteSigner();
    const transaction = VersionedTransaction.deserialize(bytes);
    return this.sign(lifetime ? withLifetime(transaction, lifetime) : transaction, signer, review);
  }

  /**
   * Signs and sends, and waits until the transaction is processed. A `TransactionOutcomeError` says what became of one
   * that has left the device.
   */
  async signAndSendTransaction(
    { transaction, options }: { transaction: Uint8Array; options?: SendOptions },
    review: Review<Uint8Array>,
    noteLeaving?: NoteLeaving,
  ): Promise<{ signature: Uint8Array }> {
    const owner = noteOwner();
    const prepared = this.preparedBlockhash;
    const signer = await this.noteSigner();
    const lifetime = prepared ?? (await owner.settle(this.connection.getLatestBlockhash()));
    const unsigned = withLifetime(VersionedTransaction.deserialize(transaction), lifetime);
    const { signedTransaction } = await owner.settle(this.sign(unsigned, signer, review));
    const signed = VersionedTransaction.deserialize(signedTransaction);
    if (noteLeaving) await owner.settle(noteLeaving());
    const signature = await submitOnce(this.connection, signed, options);
    void solanaService.confirmTransaction(lifetime, signature);
    try {
      await solanaService.waitForProcessed(signature);
    } finally {
      // Somebody else may have prepared theirs meanwhile.
      if (this.preparedBlockhash === prepared) this.preparedBlockhash = undefined;
    }
    return { signature: base58.decode(signature) };
  }

  async simulateTransaction(bytes: Uint8Array): Promise<SimulatedTransactionResponse> {
    const transaction = VersionedTransaction.deserialize(bytes);
    return (await this.connection.simulateTransaction(transaction)).value;
  }

  async signIn(input?: SolanaSignInInput) {
    const signer = await this.noteSigner();
    const address = needAddress(signer);
    const text = input
      ? createSignInMessage({ ...input, address })
      : `Sign in to Nuvra with your Solana account:\n${address}`;
    const signedMessage = utf8ToBytes(text);
    return {
      account: {
        address,
        publicKey: base58.decode(address),
        chains: ['solana:mainnet'],
        features: ['solana:signMessage', 'solana:signTransaction'],
      },
      signedMessage,
      signature: await signer.signMessage(signedMessage, SIGN_IN),
      signatureType: 'ed25519' as const,
    };
  }

  createSignInMessage(input: SolanaSignInInput & { address: string }): string {
    return createSignInMessage(input);
  }

  private async noteSigner(): Promise<Signer> {
    if (getCurrentWalletType() === 'mpc') {
      return {
        address: this.walletAddress,
        signMessage: async (...request) => base64.decode(await signSolanaMessageWithMPC(...request)),
        signTransaction: async (...request) => base64.decode(await signSolanaTransactionWithMPC(...request)),
      };
    }
    const { publicKey, secretKey } = await this.getKeypair();
    const sign = <Message extends string | Uint8Array>({ request }: Reviewed<Message>) =>
      ed25519.sign(typeof request === 'string' ? utf8ToBytes(request) : request, secretKey.slice(0, 32));
    return {
      address: publicKey.toBase58(),
      signMessage: async (message, review) => sign(await review.pass(message)),
      signTransaction: async (message, review) => sign(await review.pass(message)),
    };
  }

  private async sign(
    transaction: VersionedTransaction,
    signer: Signer,
    review: Review<Uint8Array>,
  ): Promise<SignedSolanaTransaction> {
    const address = needAddress(signer);
    const signature = await signer.signTransaction(transaction.message.serialize(), review);
    if (signature.length !== 64) throw new Error('Failed to produce signature for transaction.');
    transaction.addSignature(new PublicKey(address), signature);
    return { signature: base58.encode(signature), signedTransaction: transaction.serialize() };
  }
}

function needAddress({ address }: Signer): string {
  if (!address) throw new Error('Wallet address not set');
  return address;
}

function withLifetime({ message }: VersionedTransaction, { blockhash }: Lifetime): VersionedTransaction {
  message.recentBlockhash = blockhash;
  return new VersionedTransaction(message);
}
