import { createListeners } from '@/platform/listeners';
import { t } from '@/ui/language';

/** Whoever finds out how a transfer ended says so here, under the correlation key of its request. */

export const REQUEST_TERMINAL_OUTCOME = {
  SUCCESS: 'success',
  /** Proven not to have taken effect, so it may be tried again. */
  SAFE_FAILURE: 'safe_failure',
  /** It may have taken effect, so it must not be tried again. */
  RETRY_BLOCKED: 'retry_blocked',
} as const;

type RequestTerminalOutcome = (typeof REQUEST_TERMINAL_OUTCOME)[keyof typeof REQUEST_TERMINAL_OUTCOME];

export type RequestMetadata = Record<string, unknown>;

export interface TrackedRequestTerminalEvent<Result = unknown> {
  correlationKey: string;
  outcome: RequestTerminalOutcome;
  /** Of a success: what `trackRequest` gives. */
  result?: Result;
  message?: string;
  metadata?: RequestMetadata;
}

export class TrackedRequestTerminalError extends Error {
  override name = 'TrackedRequestTerminalError';
  readonly outcome: RequestTerminalOutcome;
  readonly metadata: RequestMetadata;
  readonly safeToRetry: boolean;

  constructor(outcome: RequestTerminalOutcome, message: string, metadata: RequestMetadata = {}) {
    super(message);
    this.outcome = outcome;
    this.metadata = metadata;
    this.safeToRetry = outcome === REQUEST_TERMINAL_OUTCOME.SAFE_FAILURE;
  }
}

const MOST_HELD = 50;
const MOST_CONSUMED = 200;

/** Events that no request has taken yet, oldest first. */
const held = new Map<string, TrackedRequestTerminalEvent>();
/** A key has one outcome: later events for these are dropped. */
const consumed = new Set<string>();
const subscribers = createListeners<[TrackedRequestTerminalEvent]>();

export const subscribeToTrackedRequestTerminalEvents = subscribers.subscribe;

/** Subscribers have heard of it when this returns. */
export function publishTrackedRequestTerminalEvent(published: TrackedRequestTerminalEvent): void {
  const key = readCorrelationKey(published.correlationKey);
  if (consumed.has(key)) return;
  const event = { ...published, correlationKey: key };
  held.delete(key);
  held.set(key, event);
  dropOldest(held, MOST_HELD);
  subscribers.emit(event);
}

export function consumeTrackedRequestTerminalEvent(
  correlationKey: string,
): TrackedRequestTerminalEvent | undefined {
  const key = readCorrelationKey(correlationKey);
  const event = held.get(key);
  if (!event) return undefined;
  held.delete(key);
  consumed.add(key);
  dropOldest(consumed, MOST_CONSUMED);
  return event;
}

/** Whether no request has taken the event. Then nobody has told the person of it yet. */
export const isTerminalEventHeld = (correlationKey: string): boolean =>
  held.has(readCorrelationKey(correlationKey));

export function readCorrelationKey(text: string): string {
  const key = text.trim();
  if (!key) throw new Error('A terminal request event requires a correlation key.');
  return key;
}

function dropOldest(entries: Map<string, unknown> | Set<string>, most: number): void {
  for (const key of [...entries.keys()].slice(0, -most)) entries.delete(key);
}

/** The result of a success; any other outcome is thrown. */
export function resolveAuthoritativeTerminalEvent<Result>(event: TrackedRequestTerminalEvent): Result {
  if (event.outcome === REQUEST_TERMINAL_OUTCOME.SUCCESS) return event.result as Result;
  throw new TrackedRequestTerminalError(event.outcome, describeTerminalFailure(event), event.metadata);
}

export function describeTerminalFailure({ outcome, message }: TrackedRequestTerminalEvent): string {
  if (message) return message;
  return outcome === REQUEST_TERMINAL_OUTCOME.RETRY_BLOCKED
    ? t(
        'requests.retryBlocked',
        'The transfer ended, but retry safety could not be proven. Do not resend while support reconciles it.',
      )
    : t('requests.safeFailure', 'The transfer failed safely and was not submitted.');
}
