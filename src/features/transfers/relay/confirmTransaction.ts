import { delay } from '@/core/chains/delay';
import { APP_CHAIN } from '@/core/sdk/chains';
import { findEvmService } from '../evmService';

export const SEND_CONFIRMATION_OUTCOME = {
  CONFIRMED: 'confirmed',
  /** The chain says so itself. */
  FAILED: 'failed',
  UNKNOWN: 'unknown',
} as const;
type SendConfirmationOutcome = (typeof SEND_CONFIRMATION_OUTCOME)[keyof typeof SEND_CONFIRMATION_OUTCOME];

const { CONFIRMED, FAILED, UNKNOWN } = SEND_CONFIRMATION_OUTCOME;

/** What became of a transaction that was sent. Never fails; a limit of 0 looks once. */
export async function confirmSubmittedTransaction(
  chain: string,
  transactionHash: string,
  { timeoutMs = 25_000, pollIntervalMs = 1500 }: { timeoutMs?: number; pollIntervalMs?: number } = {},
): Promise<SendConfirmationOutcome> {
  const look = findLook(chain);
  if (!look) return UNKNOWN;
  const deadline = Date.now() + timeoutMs;
  for (;;) {
    const outcome = await look(transactionHash).catch(() => UNKNOWN);
    const remaining = deadline - Date.now();
    if (outcome !== UNKNOWN || remaining <= 0) return outcome;
    await delay(Math.min(pollIntervalMs, remaining));
  }
}

/** Whether the chain knows of a transaction at all. "unknown" when nobody can say. */
export async function findTransactionTrace(
  chain: string,
  transactionHash: string,
): Promise<'there' | 'not there' | 'unknown'> {
  if (chain !== APP_CHAIN.SOLANA) {
    return (await findEvmService(chain)?.getProvider().findTransaction(transactionHash)) ?? 'unknown';
  }
  return readSolanaStatus(transactionHash).then(
    (status) => (status ? 'there' : 'not there'),
    () => 'unknown',
  );
}

type Look = (transactionHash: string) => Promise<SendConfirmationOutcome>;

function findLook(chain: string): Look | undefined {
  if (chain === APP_CHAIN.SOLANA) return lookOnSolana;
  const service = findEvmService(chain);
  if (!service) return undefined;
  return async (hash) => {
    const receipt = await service.getProvider().getTransactionReceipt(hash);
    if (!receipt) return UNKNOWN;
    return receipt.status === 1 ? CONFIRMED : FAILED;
  };
}

async function readSolanaStatus(signature: string) {
  const { solanaService } = await import('@/core/chains/solana/SolanaService');
  const { value } = await solanaService.connection.getSignatureStatus(signature, {
    searchTransactionHistory: true,
  });
  return value;
}

const lookOnSolana: Look = async (signature) => {
  const status = await readSolanaStatus(signature);
  if (status?.err) return FAILED;
  const { confirmationStatus } = status ?? {};
  return confirmationStatus === 'confirmed' || confirmationStatus === 'finalized' ? CONFIRMED : UNKNOWN;
};
