import { readText } from '@/core/records';
import { isWalletSilent } from '@/core/wallet/mpc/errors';

interface GaslessFailure {
  code?: string;
  /** True only when the sponsored transaction cannot have been sent, nor ever will be. */
  safeToFallback: boolean;
  intentId?: string;
  txHash?: string;
  cause?: unknown;
}

/** Every failure of a sponsored transaction. It says whether the same may now be sent the paid way. */
export class GaslessExecutionError extends Error {
  override name = 'GaslessExecutionError';
  readonly code?: string;
  readonly safeToFallback: boolean;
  readonly intentId?: string;
  readonly txHash?: string;

  constructor(message: string, { code, safeToFallback, intentId, txHash, cause }: GaslessFailure) {
    super(message, { cause });
    this.code = code;
    this.safeToFallback = safeToFallback;
    this.intentId = intentId;
    this.txHash = txHash;
  }
}

/** The backend says that an intent no longer fits the wallet, and that nothing was sent for it. */
export class StaleGaslessIntentError extends Error {
  override name = 'StaleGaslessIntentError';
}

/** A paid transaction needs a signature too, so it is no way out when the wallet service is silent. */
export const canSafelyFallbackFromGasless = (error: unknown): boolean =>
  error instanceof GaslessExecutionError && error.safeToFallback && !isWalletSilent(error.cause);

/** The transaction to wait for before anybody speaks of a failure. */
export const getPendingGaslessTxHash = (error: unknown): string | undefined =>
  error instanceof GaslessExecutionError && !error.safeToFallback ? error.txHash : undefined;

export const codeOf = (error: unknown): string | undefined =>
  typeof error === 'object' && error !== null && 'code' in error ? readText(error.code) : undefined;

/** A failure in our own words, with what is known of its cause. One that already speaks for itself stays as it is. */
export function asGaslessError(
  error: unknown,
  message: string,
  details: Pick<GaslessFailure, 'safeToFallback' | 'intentId'>,
): GaslessExecutionError {
  if (error instanceof GaslessExecutionError) return error;
  return new GaslessExecutionError(message, { ...details, code: codeOf(error), cause: error });
}
