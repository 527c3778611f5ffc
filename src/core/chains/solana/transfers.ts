import {
  ComputeBudgetProgram,
  type Connection,
  PublicKey,
  SystemProgram,
  TransactionInstruction,
  TransactionMessage,
  VersionedTransaction,
} from '@solana/web3.js';
import type { Lifetime } from './connection';
import { calculateComputeUnits } from './priorityFees';

export const TOKEN_PROGRAM = new PublicKey('TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA');
export const TOKEN_2022_PROGRAM = new PublicKey('TokenzQdBNbLqP5VEhdkAS6EPFLC1PHnBqCXEpPxuEb');
export const ASSOCIATED_TOKEN_PROGRAM = new PublicKey('ATokenGPvbdGVxr1b2hvZbsiqW5xWH25efTNsLJA8knL');

export const SOL_TRANSFER_UNITS = 600;

/** Amounts have 64 bits on the chain. A larger one would lose its upper part and be sent as a smaller one. */
function requireU64(amount: bigint): bigint {
  if (amount >= 2n ** 64n) throw new Error('The amount is more than there can be');
  return amount;
}

/** Sends lamports, with a fee (in millionths of a lamport for each compute unit) for being fast. */
export function solTransferInstructions({
  sender,
  recipient,
  lamports,
  priorityFee,
}: {
  sender: PublicKey;
  recipient: PublicKey;
  lamports: bigint;
  priorityFee: number;
}): TransactionInstruction[] {
  return [
    ComputeBudgetProgram.setComputeUnitLimit({ units: SOL_TRANSFER_UNITS }),
    ComputeBudgetProgram.setComputeUnitPrice({ microLamports: Math.ceil(priorityFee) }),
    SystemProgram.transfer({ fromPubkey: sender, toPubkey: recipient, lamports: requireU64(lamports) }),
  ];
}

/** A transfer of lamports that nobody has signed yet. */
export async function buildSolTransfer(
  source: TransferSource,
  {
    sender,
    recipient,
    lamports,
    feePayer,
  }: Record<'sender' | 'recipient' | 'feePayer', string> & { lamports: bigint },
): Promise<{ transaction: VersionedTransaction; lifetime: Lifetime }> {
  const [lifetime, priorityFee] = await Promise.all([
    source.getLatestBlockhashKit(),
    source.priorityFees.getPriorityFee(),
  ]);
  const message = new TransactionMessage({
    payerKey: new PublicKey(feePayer),
    recentBlockhash: lifetime.blockhash,
    instructions: solTransferInstructions({
      sender: new PublicKey(sender),
      recipient: new PublicKey(recipient),
      lamports,
      priorityFee,
    }),
  });
  return { transaction: new VersionedTransaction(message.compileToV0Message()), lifetime };
}

interface TokenTransfer {
  sender: string;
  recipient: string;
  mint: string;
  /** Base units. */
  amount: bigint;
  /** The token's; the chain refuses a transfer that names others. */
  decimals: number;
  /** Pays the fee, and for a new account, instead of the sender. */
  feePayer?: string;
}

interface TransferSource {
  connection: Connection;
  priorityFees: { getPriorityFee(): Promise<number> };
  accountExistsKit(address: string): Promise<boolean>;
  getLatestBlockhashKit(): Promise<Lifetime>;
}

/** A token transfer that nobody has signed yet. The recipient gets an account for the token if they have none. */
export async function buildTokenTransfer(
  source: TransferSource,
  { sender, recipient, mint, amount, decimals, feePayer = sender }: TokenTransfer,
): Promise<{ transaction: VersionedTransaction; lifetime: Lifetime }> {
  const [owner, target, token, payer] = [sender, recipient, mint, feePayer].map(
    (text) => new PublicKey(text),
  );
  if (!owner || !target || !token || !payer) throw new Error('Invalid transfer parameters');
  const [mintAccount, priorityFee] = await Promise.all([
    source.connection.getAccountInfo(token),
    source.priorityFees.getPriorityFee(),
  ]);
  if (!mintAccount) throw new Error(`Mint account not found: ${mint}`);
  const isToken2022 = mintAccount.owner.equals(TOKEN_2022_PROGRAM);
  const program = isToken2022 ? TOKEN_2022_PROGRAM : TOKEN_PROGRAM;
  const from = associatedTokenAddress(owner, token, program);
  const to = associatedTokenAddress(target, token, program);
  const [exists, lifetime] = await Promise.all([
    source.accountExistsKit(to.toBase58()),
    source.getLatestBlockhashKit(),
  ]);
  const instructions = [
    ComputeBudgetProgram.setComputeUnitPrice({ microLamports: Math.ceil(priorityFee) }),
    ComputeBudgetProgram.setComputeUnitLimit({ units: calculateComputeUnits(isToken2022, !exists) }),
    ...(exists ? [] : [createTokenAccount({ payer, address: to, owner: target, mint: token, program })]),
    transferChecked({
      from,
      mint: token,
      to,
      owner,
      program,
      amount: requireU64(amount),
      decimals,
    }),
  ];
  const { blockhash: recentBlockhash } = lifetime;
  const message = new TransactionMessage({ payerKey: payer, recentBlockhash, instructions });
  return { transaction: new VersionedTransaction(message.compileToV0Message()), lifetime };
}

/** The one address at which a wallet's account for a token lies. */
export function associatedTokenAddress(owner: PublicKey, mint: PublicKey, program: PublicKey): PublicKey {
  const seeds = [owner, program, mint].map((key) => key.toBytes());
  return PublicKey.findProgramAddressSync(seeds, ASSOCIATED_TOKEN_PROGRAM)[0];
}

/** Does nothing when somebody else has opened the account meanwhile. */
function createTokenAccount(account: {
  payer: PublicKey;
  address: PublicKey;
  owner: PublicKey;
  mint: PublicKey;
  program: PublicKey;
}): TransactionInstruction {
  const { payer, address, owner, mint, program } = account;
  return new TransactionInstruction({
    programId: ASSOCIATED_TOKEN_PROGRAM,
    keys: [
      { pubkey: payer, isSigner: true, isWritable: true },
      { pubkey: address, isSigner: false, isWritable: true },
      ...[owner, mint, SystemProgram.programId, program].map(readOnly),
    ],
    data: asData([1]),
  });
}

function transferChecked(transfer: {
  from: PublicKey;
  mint: PublicKey;
  to: PublicKey;
  owner: PublicKey;
  program: PublicKey;
  amount: bigint;
  decimals: number;
}): TransactionInstruction {
  const { from, mint, to, owner, program, amount, decimals } = transfer;
  const amountBytes = Array.from({ length: 8 }, (_, index) => Number((amount >> BigInt(8 * index)) & 255n));
  return new TransactionInstruction({
    programId: program,
    keys: [
      { pubkey: from, isSigner: false, isWritable: true },
      readOnly(mint),
      { pubkey: to, isSigner: false, isWritable: true },
      { pubkey: owner, isSigner: true, isWritable: false },
    ],
    data: asData([12, ...amountBytes, decimals]),
  });
}

const readOnly = (pubkey: PublicKey) => ({ pubkey, isSigner: false, isWritable: false });

/** The library's type asks for Node's buffer, which phones don't have; it works with any bytes. */
const asData = (bytes: number[]) => Uint8Array.from(bytes) as Buffer;
