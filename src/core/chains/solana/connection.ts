import { base58 } from '@scure/base';
import {
  Connection,
  type SendOptions,
  SendTransactionError,
  type VersionedTransaction,
} from '@solana/web3.js';

/** A connection whose subscriptions use the same address as its requests, as hosted nodes have it. */
export const openConnection = (url: string): Connection =>
  new Connection(url, {
    commitment: 'confirmed',
    wsEndpoint: url.replace(/^http/, 'ws'),
    fetch: (input, init) => fetch(input, init),
  });

/** When a transaction ends to be valid. */
export interface Lifetime {
  blockhash: string;
  lastValidBlockHeight: number;
}

/**
 * Sends a signed transaction, once, and gives its signature. Only a refusal fails: when the answer is lost, the
 * transaction may be on its way, and its status tells what became of it.
 */
export async function submitOnce(
  connection: Connection,
  transaction: VersionedTransaction,
  options?: SendOptions,
): Promise<string> {
  const bytes = transaction.serialize();
  try {
    await connection.sendRawTransaction(bytes, options);
  } catch (error) {
    if (isRefusal(error)) throw error;
  }
  return base58.encode(transaction.signatures[0] ?? new Uint8Array());
}

function isRefusal(error: unknown): boolean {
  const message = error instanceof Error ? error.message : '';
  // A network that repeats a request on its own gets this for the second one.
  if (/already been processed/i.test(message)) return false;
  if (error instanceof SendTransactionError) return !/internal error|time(d )?-?out/i.test(message);
  // Answers other than 200 come as "<status> <text>"; only those below 500 say for certain that nothing was taken.
  return /^4(?!08)\d\d /.test(message);
}
