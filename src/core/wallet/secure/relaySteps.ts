import { base64 } from '@scure/base';
import type { EvmTransactionRequest } from '@/core/chains/evm/EvmChainService';
import { answerOf } from '@/core/chains/solana/askNode';
import type { SolanaInstruction } from '@/core/chains/solana/readMessage';
import { isRecord, readText, type UnknownRecord } from '@/core/records';
import { hexToBytes } from '../signing/evmSignature';

/** The bridge's own numbers for what is no EVM chain. */
export const RELAY_SOLANA = 792703809;
export const RELAY_HYPERLIQUID = 1337;

/** One thing to do of a bridge's quote. Only what is read here counts. */
export interface RelayStepItem {
  data?: unknown;
  [field: string]: unknown;
}

/** The call of a step on an EVM chain; nothing for an item that names none. */
export function readEvmStep({ data: step }: RelayStepItem): EvmTransactionRequest | undefined {
  if (!isRecord(step)) return undefined;
  const to = readText(step.to);
  const data = readText(step.data);
  if (!to || !data) return undefined;
  const maxFeePerGas = readText(step.maxFeePerGas);
  const maxPriorityFeePerGas = readText(step.maxPriorityFeePerGas);
  return {
    to,
    data,
    // Bridges write numbers in hex or decimals; whoever pays for the call reads decimals.
    value: String(BigInt(String(step.value || 0))),
    ...(maxFeePerGas && { maxFeePerGas }),
    ...(maxPriorityFeePerGas && { maxPriorityFeePerGas }),
  };
}

/** The instructions of a step on Solana; nothing for an item that has none. */
export function readSolanaStep({ data: step }: RelayStepItem): SolanaInstruction[] {
  if (!isRecord(step)) return [];
  return listOf(step.instructions).map(({ programId, keys, data }) => ({
    program: String(programId),
    accounts: listOf(keys).map(({ pubkey }) => String(pubkey)),
    data: readBytes(data),
  }));
}

/** The unsigned transaction of a step on Solana, in base64. */
export async function buildSolanaStep(step: UnknownRecord, payer: string): Promise<string> {
  const [web3, { solanaService }, { openOwnNode }] = await Promise.all([
    import('@solana/web3.js'),
    import('@/core/chains/solana/SolanaService'),
    import('@/core/chains/solana/connection'),
  ]);
  const { PublicKey, TransactionInstruction, TransactionMessage, VersionedTransaction } = web3;
  const { blockhash } = await answerOf(solanaService.getLatestBlockhashKit());
  const tables = [];
  const tableAddresses = Array.isArray(step.addressLookupTableAddresses)
    ? step.addressLookupTableAddresses
    : [];
  // Whoever answers here decides which accounts a transaction names.
  const node = openOwnNode();
  for (const address of tableAddresses) {
    const { value } = await answerOf(node.getAddressLookupTable(new PublicKey(address)));
    if (value) tables.push(value);
  }
  const message = new TransactionMessage({
    payerKey: new PublicKey(payer),
    recentBlockhash: blockhash,
    instructions: listOf(step.instructions).map(
      ({ programId, keys, data }) =>
        new TransactionInstruction({
          programId: new PublicKey(String(programId)),
          keys: listOf(keys).map(({ pubkey, isSigner, isWritable }) => ({
            pubkey: new PublicKey(String(pubkey)),
            isSigner: isSigner === true,
            isWritable: isWritable === true,
          })),
          // The library's type asks for Node's buffer, which phones don't have; it works with any bytes.
          data: readBytes(data) as Buffer,
        }),
    ),
  });
  return base64.encode(new VersionedTransaction(message.compileToV0Message(tables)).serialize());
}

/** What is no record stays in the list as an empty one, which no address can be read from: nothing is left out. */
const listOf = (value: unknown): UnknownRecord[] =>
  Array.isArray(value) ? value.map((item) => (isRecord(item) ? item : {})) : [];

function readBytes(data: unknown): Uint8Array {
  if (typeof data === 'string') return hexToBytes(data);
  return Uint8Array.from(Array.isArray(data) ? data.map(Number) : []);
}
