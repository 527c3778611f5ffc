import { base58 } from '@scure/base';
import {
  Connection,
  type SendOptions,
  SendTransactionError,
  type VersionedTransaction,
} from '@solana/web3.js';
import { findRefused } from '@/core/refusals';
import { defaultNodes } from '../endpoints';
import { fetchFromNode } from '../fetchFromNode';
import { hasLostContact } from '../outcome';

/** A connection whose subscriptions use the same address as its requests, as hosted nodes have it. */
export function openConnection(url: string): Connection {
  const connection = new Connection(url, {
    commitment: 'confirmed',
    wsEndpoint: url.replace(/^http/, 'ws'),
    fetch: fetchFromNode,
    disableRetryOnRateLimit: true,
  });
  delayFailedCalls(connection);
  return connection;
}

/** To the node that the build names. What is signed may hang on its answers, so the backend can't choose another. */
export const openOwnNode = (): Connection => openConnection(defaultNodes.solana);

const BEFORE_REPEAT = 500;

/**
 * A socket that is just closing refuses every call at once, and the library repeats a refused call at once: neither
 * would ever stop, and the app would freeze. So a refusal takes a moment, in which the socket can close and reopen.
 */
function delayFailedCalls(connection: Connection): void {
  const socket: { call(...request: unknown[]): Promise<unknown> } = Reflect.get(connection, '_rpcWebSocket');
  const call = socket.call.bind(socket);
  socket.call = async (...request) => {
    try {
      return await call(...request);
    } catch (error) {
      await new Promise((resolve) => setTimeout(resolve, BEFORE_REPEAT));
      throw error;
    }
  };
}

/** When a transaction ends to be valid. */
export interface Lifetime {
  blockhash: string;
  lastValidBlockHeight: number;
}

/** By then a node tells of what another behind the same address has taken. */
const LAG_MS = 2000;

/**
 * Sends a signed transaction and gives its signature. Only a refusal fails, and that only once the chain is known to have no
 * such transaction: it may be for a copy that the network has made of the request. When nobody knows, the transaction may be
 * on its way, and its status tells what became of it.
 */
export async function submitOnce(
  connection: Connection,
  transaction: VersionedTransaction,
  options?: SendOptions,
): Promise<string> {
  const bytes = transaction.serialize();
  const signature = base58.encode(transaction.signatures[0] ?? new Uint8Array());
  try {
    await connection.sendRawTransaction(bytes, options);
  } catch (error) {
    const look = async () => (await connection.getSignatureStatus(signature)).value ?? undefined;
    if (isRefusal(error) && (await findRefused(look, LAG_MS)).kind === 'not there') throw error;
  }
  return signature;
}

function isRefusal(error: unknown): boolean {
  if (error instanceof SendTransactionError) {
    // The node's own words, without the logs of the programs, which may say anything.
    const { message } = error.transactionError;
    // A network that repeats a request on its own gets this for the second one.
    return !/already been processed/i.test(message) && !hasLostContact(message);
  }
  // Answers other than 200 come as "<status> <text>"; only those below 500 say for certain that nothing was taken.
  return error instanceof Error && /^4(?!08)\d\d /.test(error.message);
}
