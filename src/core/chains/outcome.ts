/**
 * A transaction left the device and did not prove to have succeeded. "reverted": the chain has run it without
 * effect. "unknown": it may have happened, or may still happen; nobody may send it again on their own.
 */
export class TransactionOutcomeError extends Error {
  override name = 'TransactionOutcomeError';
  readonly txHash: string;
  readonly outcome: 'reverted' | 'unknown';

  constructor(
    message: string,
    { txHash, outcome, cause }: { txHash: string; outcome: 'reverted' | 'unknown'; cause?: unknown },
  ) {
    super(message, { cause });
    this.txHash = txHash;
    this.outcome = outcome;
  }
}
