import { isRecord, parseNumeric } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { OwnerChangedError } from '@/core/session/owner';
import type { AppStateName } from '@/platform/appState';
import {
  createClientEventId,
  isEngagementAction,
  normalizeTracking,
  type PredictionEngagementAction,
  type PredictionEngagementEvent,
  type PredictionEngagementTracking,
  readShortText,
} from './engagementEvents';

const VISIBLE_PERCENT = 50;
const IMPRESSION_MS = 1000;
const MOST_QUEUED = 50;

type Timer = ReturnType<typeof setTimeout>;
/** Fulfils when the batch was taken. */
export type EngagementSender = (batch: PredictionEngagementEvent[]) => Promise<unknown>;

export interface PredictionEngagementBufferOptions {
  authenticated: boolean;
  /** Whose actions these are. */
  scope: string;
  sender: EngagementSender;
  createClientEventId?: () => string;
  now?: () => number;
  flushIntervalMs?: number;
  flushBatchSize?: number;
  setTimer?: (work: () => void, delayMs: number) => Timer;
  clearTimer?: (timer: Timer) => void;
  onSendError?: (error: unknown) => void;
}

type VisibilityInput = PredictionEngagementTracking & { visiblePercent: number };

const clamp = (value: number, least: number, most: number) =>
  Math.min(Math.max(Math.trunc(value), least), most);

/** The same answer would come again however often one asks, or nobody is left who may ask. */
function isRefusedForGood(error: unknown): boolean {
  if (error instanceof OwnerChangedError) return true;
  const status = isRecord(error) ? parseNumeric(error.status) : undefined;
  if (status === undefined || status < 400 || status > 499) return false;
  return status !== 401 && status !== 408 && status !== 429;
}

/**
 * Gathers what one person does with the events of their feed and reports it in batches. Cards count as seen once
 * they stood on screen for a second. Whoever comes next starts with an empty buffer.
 */
export class DefaultPredictionEngagementBuffer {
  readonly #options: PredictionEngagementBufferOptions;
  readonly #flushIntervalMs: number;
  readonly #flushBatchSize: number;
  readonly #setTimer: (work: () => void, delayMs: number) => Timer;
  readonly #clearTimer: (timer: Timer) => void;
  #queue: PredictionEngagementEvent[] = [];
  /** By impression: the cards that are on screen and not seen long enough yet. */
  readonly #waiting = new Map<string, Timer>();
  readonly #seen = new Set<string>();
  #flushTimer: Timer | undefined;
  #running: Promise<void> | undefined;
  #isDrainWanted = false;
  #isDisposed = false;
  #isAuthenticated: boolean;
  #scope: string;
  #sender: EngagementSender;

  constructor(options: PredictionEngagementBufferOptions) {
    this.#options = options;
    this.#flushIntervalMs = clamp(options.flushIntervalMs ?? 5000, 1000, 30_000);
    this.#flushBatchSize = clamp(options.flushBatchSize ?? 20, 10, 25);
    this.#setTimer = options.setTimer ?? ((work, delayMs) => setTimeout(work, delayMs));
    this.#clearTimer = options.clearTimer ?? ((timer) => clearTimeout(timer));
    this.#isAuthenticated = options.authenticated;
    this.#scope = options.scope;
    this.#sender = options.sender;
  }

  /** Tells how much of a card is on screen. */
  observeVisibility(input: VisibilityInput): void {
    if (this.#isDisposed || !this.#isAuthenticated) return;
    const tracking = normalizeTracking(input);
    if (!tracking) return;
    const key = JSON.stringify([tracking.feedSessionId, tracking.unifiedEventId]);
    if (this.#seen.has(key)) return;
    const isVisible = Number.isFinite(input.visiblePercent) && input.visiblePercent >= VISIBLE_PERCENT;
    if (!isVisible) {
      this.#cancelQualifyingImpression(key);
      return;
    }
    if (this.#waiting.has(key)) return;
    const qualify = () => {
      this.#waiting.delete(key);
      if (this.#isDisposed || !this.#isAuthenticated) return;
      this.#seen.add(key);
      this.#enqueue('impression', tracking);
    };
    this.#waiting.set(key, this.#setTimer(qualify, IMPRESSION_MS));
  }

  /** Reports an action; false when it was not taken. */
  track(type: PredictionEngagementAction, tracking: PredictionEngagementTracking): boolean {
    return isEngagementAction(type) && this.#enqueue(type, tracking);
  }

  setAuthenticated(isAuthenticated: boolean): void {
    if (this.#isAuthenticated && !isAuthenticated) this.#resetActivity();
    this.#isAuthenticated = isAuthenticated;
  }

  setScope(scope: string): void {
    if (scope === this.#scope) return;
    this.#resetActivity();
    this.#scope = scope;
  }

  setSender(sender: EngagementSender): void {
    this.#sender = sender;
  }

  /** Sends everything that is queued. */
  flush(): Promise<void> {
    return this.#requestFlush(true);
  }

  async handleAppStateChange(state: AppStateName): Promise<void> {
    if (state !== 'active') await this.flush();
  }

  /** Sends what is left and takes nothing more. */
  async dispose(): Promise<void> {
    if (this.#isDisposed) return this.#running;
    this.#isDisposed = true;
    this.#cancelAllQualifyingImpressions();
    this.#cancelFlushTimer();
    await this.#requestFlush(true);
    this.#seen.clear();
  }

  get isDisposed(): boolean {
    return this.#isDisposed;
  }

  getPendingCount(): number {
    return this.#queue.length;
  }

  #enqueue(type: PredictionEngagementEvent['type'], input: PredictionEngagementTracking): boolean {
    if (this.#isDisposed || !this.#isAuthenticated) return false;
    const tracking = normalizeTracking(input);
    const clientEventId = readShortText((this.#options.createClientEventId ?? createClientEventId)(), 160);
    const time = new Date(this.#options.now?.() ?? serverNow());
    if (!tracking || !clientEventId || Number.isNaN(time.getTime())) return false;
    const event = { clientEventId, occurredAt: time.toISOString(), type, ...tracking };
    this.#queue = [...this.#queue, event].slice(-MOST_QUEUED);
    if (this.#queue.length >= this.#flushBatchSize) void this.#requestFlush(false);
    else this.#scheduleFlush();
    return true;
  }

  /** At most one flush runs at a time. Who asks meanwhile waits for it, and can make it go on to the end. */
  #requestFlush(isDrain: boolean): Promise<void> {
    if (!this.#isAuthenticated) return Promise.resolve();
    if (isDrain) this.#isDrainWanted = true;
    this.#running ??= this.#sendBatches();
    return this.#running;
  }

  async #sendBatches(): Promise<void> {
    this.#cancelFlushTimer();
    // Whatever else happens in this moment goes along.
    await Promise.resolve();
    try {
      while (this.#queue.length > 0) {
        if (!(await this.#sendBatch())) return;
        if (!this.#isDrainWanted && this.#queue.length < this.#flushBatchSize) return;
      }
    } finally {
      this.#running = undefined;
      this.#isDrainWanted = false;
      this.#scheduleFlush();
    }
  }

  /** False when the batch did not arrive. */
  async #sendBatch(): Promise<boolean> {
    const batch = this.#queue.slice(0, this.#flushBatchSize);
    this.#queue = this.#queue.slice(batch.length);
    const scope = this.#scope;
    try {
      await this.#sender(batch);
      return true;
    } catch (error) {
      // It waits for another try, but never among the actions of somebody else.
      if (this.#isAuthenticated && scope === this.#scope && !isRefusedForGood(error)) {
        this.#queue = [...batch, ...this.#queue].slice(0, MOST_QUEUED);
      }
      this.#options.onSendError?.(error);
      return false;
    }
  }

  #scheduleFlush(): void {
    if (this.#flushTimer || this.#queue.length === 0 || this.#isDisposed || !this.#isAuthenticated) return;
    this.#flushTimer = this.#setTimer(() => {
      this.#flushTimer = undefined;
      void this.#requestFlush(true);
    }, this.#flushIntervalMs);
  }

  #cancelFlushTimer(): void {
    if (this.#flushTimer) this.#clearTimer(this.#flushTimer);
    this.#flushTimer = undefined;
  }

  #cancelQualifyingImpression(key: string): void {
    const timer = this.#waiting.get(key);
    if (timer) this.#clearTimer(timer);
    this.#waiting.delete(key);
  }

  #cancelAllQualifyingImpressions(): void {
    for (const key of [...this.#waiting.keys()]) this.#cancelQualifyingImpression(key);
  }

  #resetActivity(): void {
    this.#cancelAllQualifyingImpressions();
    this.#queue = [];
    this.#cancelFlushTimer();
    this.#seen.clear();
  }
}

export const createPredictionEngagementBuffer = (options: PredictionEngagementBufferOptions) =>
  new DefaultPredictionEngagementBuffer(options);
