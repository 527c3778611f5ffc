import {
  type Connection,
  Keypair,
  PublicKey,
  TransactionMessage,
  VersionedTransaction,
} from '@solana/web3.js';
import { isRecord, parseNumeric, readText } from '@/core/records';
import { SolanaDerivationPath } from '@/core/sdk/environment';
import { formatRawAmount } from '../decimalAmounts';
import { defaultNodes } from '../endpoints';
import { gasService } from '../gasService';
import { SOL_DECIMALS } from '../nativeSol';
import { cleanUrls, followRpcEndpoints } from '../rpcConfig';
import { askNode } from './askNode';
import { type Lifetime, openConnection, openOwnNode, submitOnce } from './connection';
import { createPriorityFees } from './priorityFees';
import { type StatusDetails, StatusTracker, type TransactionStatus } from './StatusTracker';
import { formatSolanaError } from './solanaError';
import {
  buildTokenTransfer,
  SOL_TRANSFER_UNITS,
  solTransferInstructions,
  TOKEN_2022_PROGRAM,
  TOKEN_PROGRAM,
} from './transfers';

const LAMPORTS_PER_SOL = 1_000_000_000;
const BASE_FEE = 5000;
const RENT_EXEMPT = 890_880;
/** Where a mint account's data says it. */
const MINT_DECIMALS_AT = 44;
const CONFIRMED = { commitment: 'confirmed' };

/** The app's one way to the Solana chain: balances, fees, transfers, and what became of a transaction. */
export class SolanaService extends StatusTracker {
  rpcUrls = [defaultNodes.solana];
  currentRpcIndex = 0;
  connection: Connection = openConnection(this.getCurrentRpcUrl());
  readonly priorityFees = createPriorityFees(() => this.getCurrentRpcUrl());

  getCurrentRpcUrl(): string {
    return this.rpcUrls[this.currentRpcIndex] ?? defaultNodes.solana;
  }

  /** Moves to other nodes, unless the list names none. What was tracked so far is forgotten. */
  setRpcEndpoints(urls: unknown): void {
    const usable = cleanUrls(urls).filter((url) => /^https?:\/\//.test(url));
    if (usable.length === 0) return;
    this.resetStatusWatchers();
    this.rpcUrls = usable;
    this.currentRpcIndex = 0;
    this.connection = openConnection(this.getCurrentRpcUrl());
  }

  validateAddress(address: string): boolean {
    try {
      return new PublicKey(address).toBytes().length === 32;
    } catch {
      return false;
    }
  }

  async getLatestBlockhashKit(): Promise<Lifetime> {
    const value = await this.read('getLatestBlockhash', [CONFIRMED]);
    const blockhash = isRecord(value) && readText(value.blockhash);
    const lastValidBlockHeight = isRecord(value) ? parseNumeric(value.lastValidBlockHeight) : undefined;
    if (!blockhash || lastValidBlockHeight === undefined) throw new Error('Latest blockhash is unreadable');
    return { blockhash, lastValidBlockHeight };
  }

  /** Lamports. */
  async getBalanceKit(address: string): Promise<bigint> {
    const value = await this.read('getBalance', [address, CONFIRMED]);
    if (!Number.isSafeInteger(value)) throw new Error('Balance is unreadable');
    return BigInt(value as number);
  }

  async accountExistsKit(address: string): Promise<boolean> {
    return (await this.read('getAccountInfo', [address, { ...CONFIRMED, encoding: 'base64' }])) !== null;
  }

  /** How many decimals a token has, as its mint says. They make the amount that is signed. */
  async getTokenDecimals(mint: string): Promise<number> {
    const account = await openOwnNode().getAccountInfo(new PublicKey(mint));
    const decimals = account?.data[MINT_DECIMALS_AT];
    if (decimals === undefined) throw new Error(`Mint account not found: ${mint}`);
    return decimals;
  }

  /** Whether an address is a token's own, or somebody's account for one token: no wallet, and what is sent there is lost. */
  async isOfToken(address: string): Promise<boolean> {
    const account = await openOwnNode().getAccountInfo(new PublicKey(address));
    return [TOKEN_PROGRAM, TOKEN_2022_PROGRAM].some((program) => account?.owner.equals(program));
  }

  /** The key that a recovery phrase of earlier versions gives. */
  async restoreWalletFromPhrase(phrase: string, path: string): Promise<Keypair> {
    try {
      const [{ mnemonicToSeed }, { deriveEd25519 }] = await Promise.all([
        import('@scure/bip39'),
        import('@/core/sdk/seedWallet/seedKeys'),
      ]);
      return Keypair.fromSeed(deriveEd25519(await mnemonicToSeed(phrase), path));
    } catch (error) {
      throw new Error(`Failed to import solana wallet: ${error instanceof Error ? error.message : error}`);
    }
  }

  async sendSol(phrase: string, recipient: string, amount: string | number): Promise<string> {
    const keypair = await this.restoreWalletFromPhrase(phrase, SolanaDerivationPath);
    const sender = keypair.publicKey;
    const target = new PublicKey(recipient);
    const lamports = readSolAmount(amount);
    const [balance, lifetime, priorityFee] = await Promise.all([
      this.getBalanceKit(sender.toBase58()),
      this.getLatestBlockhashKit(),
      getPriorityFee('Medium'),
    ]);
    const message = new TransactionMessage({
      payerKey: sender,
      recentBlockhash: lifetime.blockhash,
      instructions: solTransferInstructions({ sender, recipient: target, lamports, priorityFee }),
    }).compileToLegacyMessage();
    const fee = BigInt((await this.connection.getFeeForMessage(message, 'confirmed')).value || BASE_FEE);
    const needed = lamports + fee;
    if (balance < needed) {
      const lines = [
        'Insufficient funds for the transaction (including network fees).',
        `Balance: ${Number(balance) / LAMPORTS_PER_SOL} SOL`,
        `Needed raw lamports: ${needed} (${amount} SOL + ${fee} lamports fee)`,
        `Short by raw lamports: ${needed - balance}`,
      ];
      throw new Error(lines.join('\n        '));
    }
    const transaction = new VersionedTransaction(message);
    transaction.sign([keypair]);
    return this.submit(transaction, lifetime, false);
  }

  async sendToken({
    wallet,
    destination,
    amount,
    mint,
    skipPreflight = true,
  }: {
    /** The recovery phrase. */
    wallet: string;
    /** The recipient's wallet, not their token account. */
    destination: string;
    /** Base units. */
    amount: bigint;
    mint: { address: string; decimals: number };
    skipPreflight?: boolean;
  }): Promise<string> {
    const keypair = await this.restoreWalletFromPhrase(wallet, SolanaDerivationPath);
    const { transaction, lifetime } = await buildTokenTransfer(this, {
      sender: keypair.publicKey.toBase58(),
      recipient: destination,
      mint: mint.address,
      decimals: mint.decimals,
      amount,
    });
    transaction.sign([keypair]);
    return this.submit(transaction, lifetime, skipPreflight);
  }

  /**
   * Whether the transaction is confirmed. False when the chain says that it failed, and also while nobody knows:
   * only what is certain is told to listeners. Never fails.
   */
  async confirmTransaction(
    { blockhash, lastValidBlockHeight }: Lifetime,
    signature: string | null | undefined,
  ): Promise<boolean> {
    if (!signature) return false;
    try {
      const strategy = { signature, blockhash, lastValidBlockHeight };
      const { value } = await this.connection.confirmTransaction(strategy, 'confirmed');
      if (value.err) this.emitStatus(signature, 'error', { err: value.err });
      else this.emitStatus(signature, 'confirmed');
      return !value.err;
    } catch {
      // Too late, or cut off: neither says that the transaction failed.
      const found = await this.lookUp(signature);
      return found?.status === 'confirmed' || found?.status === 'finalized';
    }
  }

  readonly formatSolanaError = formatSolanaError;

  /** Lamports for sending SOL. The fee is the same whoever sends however much to whom. */
  async calculateTransactionFee(_from?: string, _to?: string, _amount?: unknown): Promise<number> {
    return BASE_FEE + Math.ceil((SOL_TRANSFER_UNITS * (await getPriorityFee('Medium'))) / 1_000_000);
  }

  /** The most SOL that can be sent, as decimal text; what the chain itself asks for is left over. */
  async calculateMaxSendableAmount(from: string, to: string): Promise<string> {
    const balance = await this.getBalanceKit(from);
    try {
      const { recommendedReserve } = (await gasService.getChainGas('solana')) ?? {};
      const reserve = BigInt(Math.round((recommendedReserve ?? 0) * LAMPORTS_PER_SOL) || BASE_FEE);
      if (balance < reserve) return '0';
      // The very instructions of a transfer: without its priority fee, the result would be more than can be sent.
      const transfer = {
        sender: new PublicKey(from),
        recipient: new PublicKey(to),
        lamports: balance - reserve,
      };
      const message = new TransactionMessage({
        payerKey: transfer.sender,
        recentBlockhash: (await this.getLatestBlockhashKit()).blockhash,
        instructions: solTransferInstructions({ ...transfer, priorityFee: await getPriorityFee('Medium') }),
      }).compileToLegacyMessage();
      const { value: fee } = await this.connection.getFeeForMessage(message, 'confirmed');
      const rent = await this.connection.getMinimumBalanceForRentExemption(0);
      return largestAmount(balance, fee ? BigInt(fee) : reserve, BigInt(rent));
    } catch {
      const fee = BigInt(await this.calculateTransactionFee());
      return largestAmount(await this.getBalanceKit(from), fee, BigInt(RENT_EXEMPT));
    }
  }

  protected async readStatus(
    signature: string,
  ): Promise<{ status: TransactionStatus; details?: StatusDetails } | undefined> {
    const value = await this.read('getSignatureStatuses', [[signature], { searchTransactionHistory: true }]);
    const found: unknown = Array.isArray(value) ? value[0] : undefined;
    if (!isRecord(found)) return undefined;
    if (found.err) return { status: 'error', details: { err: found.err } };
    const { confirmationStatus: status } = found;
    return { status: status === 'confirmed' || status === 'finalized' ? status : 'processed' };
  }

  private async submit(
    transaction: VersionedTransaction,
    lifetime: Lifetime,
    skipPreflight: boolean,
  ): Promise<string> {
    const signature = await submitOnce(this.connection, transaction, { skipPreflight, maxRetries: 3 });
    await this.waitForProcessed(signature);
    void this.confirmTransaction(lifetime, signature);
    return signature;
  }

  private async read(method: string, params: readonly unknown[]): Promise<unknown> {
    const answer = await askNode(this.getCurrentRpcUrl(), method, params);
    if (!isRecord(answer) || answer.value === undefined) throw new Error(`${method} is unreadable`);
    return answer.value;
  }
}

/** An entered amount in lamports. */
function readSolAmount(amount: string | number): bigint {
  const [, whole, fraction = ''] = /^(\d+)(?:\.(\d+))?$/.exec(String(amount).trim()) ?? [];
  if (whole === undefined) throw new Error('Invalid SOL amount');
  if (fraction.length > SOL_DECIMALS) throw new Error('SOL amount exceeds 9 decimal places');
  const lamports = BigInt(whole + fraction.padEnd(SOL_DECIMALS, '0'));
  if (lamports === 0n) throw new Error('SOL amount must be positive');
  return lamports;
}

/** Keeps the account alive if it can, else empties it. */
function largestAmount(balance: bigint, fee: bigint, rent: bigint): string {
  const rest = balance - fee;
  const amount = rest > rent ? rest - rent : rest;
  return formatRawAmount(amount > 0n ? amount : 0n, SOL_DECIMALS);
}

export const solanaService = new SolanaService();
export const { getPriorityFee, getAllPriorityFeeLevels } = solanaService.priorityFees;
followRpcEndpoints('solana', (urls) => solanaService.setRpcEndpoints(urls));
