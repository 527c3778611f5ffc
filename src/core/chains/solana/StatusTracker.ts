import type { Connection } from '@solana/web3.js';
import { createListeners, type Listeners } from '@/platform/listeners';
import { TransactionOutcomeError } from '../outcome';
import { formatSolanaError } from './solanaError';

const COMMITMENTS = ['processed', 'confirmed', 'finalized'] as const;
type Commitment = (typeof COMMITMENTS)[number];

/** How certain a transaction is by now; "error" when the chain itself says that it failed. */
export type TransactionStatus = Commitment | 'error';
export interface StatusDetails {
  err: unknown;
}
type StatusListener = (status: TransactionStatus, details?: StatusDetails) => void;

const DEFAULT_LIMIT = 20_000;

/** What is finalized has been confirmed, and what is confirmed has been processed. */
const includes = (status: TransactionStatus, awaited: TransactionStatus): boolean =>
  status === awaited ||
  (status !== 'error' && awaited !== 'error' && COMMITMENTS.indexOf(status) > COMMITMENTS.indexOf(awaited));

/** Follows sent transactions, each for any number of listeners. */
export abstract class StatusTracker {
  abstract readonly connection: Connection;
  private readonly statusListeners = new Map<string, Listeners<Parameters<StatusListener>>>();
  private readonly statusHistory = new Map<string, Set<TransactionStatus>>();
  private readonly activeWatchers = new Map<string, Set<number>>();

  /** What the node knows of a transaction at this moment, or undefined when it has never seen it. */
  protected abstract readStatus(
    signature: string,
  ): Promise<{ status: TransactionStatus; details?: StatusDetails } | undefined>;

  async startStatusWatchers(signature: string): Promise<void> {
    if (this.activeWatchers.has(signature)) return;
    const watchers = new Set<number>();
    this.activeWatchers.set(signature, watchers);
    for (const commitment of COMMITMENTS) {
      try {
        const id = this.connection.onSignature(
          signature,
          ({ err }) => {
            // The connection takes back a subscription that has fired.
            watchers.delete(id);
            if (err) this.emitStatus(signature, 'error', { err });
            else this.emitStatus(signature, commitment);
          },
          commitment,
        );
        watchers.add(id);
      } catch {
        // The other subscriptions, and the last look before a time-out, may still tell.
      }
    }
  }

  /** Tells a listener what is known already, and then whatever happens, until the returned function is called. */
  onTransactionStatus(signature: string, listener: StatusListener): () => void {
    for (const status of this.statusHistory.get(signature) ?? []) callSafely(listener, status);
    const listeners =
      this.statusListeners.get(signature) ?? createListeners<Parameters<StatusListener>>(() => undefined);
    this.statusListeners.set(signature, listeners);
    const unsubscribe = listeners.subscribe(listener);
    return () => {
      unsubscribe();
      if (listeners.size === 0 && this.statusListeners.get(signature) === listeners) {
        this.statusListeners.delete(signature);
      }
    };
  }

  trackTransactionStatus(signature: string, listener: StatusListener): () => void {
    void this.startStatusWatchers(signature);
    return this.onTransactionStatus(signature, listener);
  }

  /**
   * Done as soon as the transaction is at least as certain as asked for. Fails with the chain's own error, or with an
   * unknown outcome when even a last look shows nothing; a limit of 0 waits for ever.
   */
  async waitForStatus(
    signature: string,
    awaited: TransactionStatus,
    limit: number = DEFAULT_LIMIT,
  ): Promise<void> {
    await this.startStatusWatchers(signature);
    const known = [...(this.statusHistory.get(signature) ?? [])];
    if (known.some((status) => includes(status, awaited))) return;
    await new Promise<void>((resolve, reject) => {
      let isSettled = false;
      let timer: ReturnType<typeof setTimeout> | undefined;
      let stopListening: (() => void) | undefined;
      const settle = (finish: () => void) => {
        if (isSettled) return;
        isSettled = true;
        clearTimeout(timer);
        stopListening?.();
        finish();
      };
      const fail = (message: string, outcome: 'reverted' | 'unknown') =>
        settle(() => reject(new TransactionOutcomeError(message, { txHash: signature, outcome })));
      const onStatus: StatusListener = (status, details) => {
        if (status === 'error') fail(formatSolanaError(details?.err), 'reverted');
        else if (includes(status, awaited)) settle(resolve);
      };
      const lookOnceMore = async () => {
        const found = await this.lookUp(signature);
        // A change of node may have dropped the listeners meanwhile.
        if (found) onStatus(found.status, found.details);
        fail(`Timed out waiting for transaction status: ${awaited}`, 'unknown');
        if (!this.statusListeners.has(signature)) this.cleanupWatchers(signature);
      };
      stopListening = this.onTransactionStatus(signature, onStatus);
      if (isSettled) stopListening();
      else if (limit > 0) timer = setTimeout(() => void lookOnceMore(), limit);
    });
  }

  waitForProcessed(signature: string, limit?: number): Promise<void> {
    return this.waitForStatus(signature, 'processed', limit);
  }

  /** Asks the node, tells all listeners what it knows, and gives it. */
  protected async lookUp(signature: string) {
    const found = await this.readStatus(signature).catch(() => undefined);
    if (found) this.emitStatus(signature, found.status, found.details);
    return found;
  }

  protected emitStatus(signature: string, status: TransactionStatus, details?: StatusDetails): void {
    const history = this.statusHistory.get(signature) ?? new Set();
    this.statusHistory.set(signature, history.add(status));
    this.statusListeners.get(signature)?.emit(status, details);
    if (status === 'finalized' || status === 'error') this.cleanupWatchers(signature);
  }

  /** Forgets every transaction, before the connection is replaced. */
  protected resetStatusWatchers(): void {
    for (const signature of [...this.activeWatchers.keys()]) this.cleanupWatchers(signature);
    this.statusListeners.clear();
    this.statusHistory.clear();
  }

  private cleanupWatchers(signature: string): void {
    const watchers = this.activeWatchers.get(signature) ?? [];
    this.activeWatchers.delete(signature);
    for (const id of watchers) this.connection.removeSignatureListener(id).catch(() => undefined);
  }
}

function callSafely(listener: StatusListener, status: TransactionStatus): void {
  try {
    listener(status);
  } catch {
    // One listener's trouble is not another's.
  }
}
