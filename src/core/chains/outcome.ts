import { translate } from '@/core/translate';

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

/** For what has left the device, while nobody knows its end. */
export const describeStillProcessing = (): string =>
  translate('wallet.stillProcessing', 'Submitted and still processing—do not resend');

/**
 * Words of somebody between us and the chain who has lost contact with it. They come like a refusal, and say nothing
 * about the transaction that was handed over.
 */
export const hasLostContact = (message: string): boolean =>
  /internal (server )?error|bad gateway|service unavailable|timed?[ -]?out|deadline exceeded|context canceled|connection (reset|closed|lost)|\bEOF\b/i.test(
    message,
  );
