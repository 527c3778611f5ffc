import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { messageOf } from '@/core/errorMessage';
import { noteOwner } from '@/core/session/owner';
import { expireMPCSession } from '@/core/wallet/expireMPCSession';
import { isMPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { randomUUID } from '@/platform/crypto';
import { showErrorToast, showLoadingToast, showSuccessToast } from '@/ui/feedback/showToast';
import { dismissToast } from '@/ui/feedback/toastLayer';
import { t } from '@/ui/language';
import {
  consumeTrackedRequestTerminalEvent,
  describeTerminalFailure,
  REQUEST_TERMINAL_OUTCOME,
  readCorrelationKey,
  resolveAuthoritativeTerminalEvent,
  TrackedRequestTerminalError,
  type TrackedRequestTerminalEvent,
} from './terminalEvents';
import { createRequestList, type TrackedRequestOptions } from './trackedRequests';

interface Run {
  /** Of the request and of its toast. */
  id: string;
  options: TrackedRequestOptions;
  key?: string;
  isOwn(): boolean;
  isInFlight: boolean;
  /** Once it has come, it decides. */
  event?: TrackedRequestTerminalEvent;
}

const SUCCESS_MS = 4000;
const ERROR_MS = 5000;
const RETRY_BLOCKED_MS = 8000;
/** A warning not to resend must not be cut off. */
const WARNING_LINES = 4;

/** One person's tracker. Subscribe `handleTerminalEvent` to the terminal events. */
export function createRequestTracker(refreshBalances: () => unknown) {
  const person = noteOwner();
  const list = createRequestList();
  /** The requests that a terminal event can still end. */
  const waiting = new Set<Run>();

  async function trackRequest<Result>(options: TrackedRequestOptions<Result>): Promise<Result> {
    const owner = noteOwner();
    if (owner.subject !== person.subject) return options.action();
    const key = options.correlationKey ? readCorrelationKey(options.correlationKey) : undefined;
    const run: Run = { id: newRequestId(), options, key, isOwn: owner.isCurrent, isInFlight: true };
    list.start(run.id, options);
    showLoadingToast(options.pendingLabel ?? options.label, { id: run.id, icon: options.pendingIcon });

    if (key) {
      waiting.add(run);
      const earlier = consumeTrackedRequestTerminalEvent(key);
      if (earlier) handleTerminalEvent(earlier);
    }
    if (run.event) return resolveAuthoritativeTerminalEvent(run.event);

    let result: Result;
    try {
      result = await options.action();
    } catch (error) {
      run.isInFlight = false;
      if (error instanceof TrackedRequestTerminalError) throw error;
      if (run.event) return resolveAuthoritativeTerminalEvent(run.event);
      if (run.isOwn()) handleFailure(run, error);
      throw error;
    }
    if (run.event) return resolveAuthoritativeTerminalEvent(run.event);
    waiting.delete(run);
    if (run.isOwn()) succeed(run, result);
    return result;
  }

  function handleTerminalEvent(published: TrackedRequestTerminalEvent): void {
    const { correlationKey } = published;
    const runs = [...waiting].filter((run) => run.key === correlationKey && run.isOwn());
    if (runs.length === 0) return;
    const event = consumeTrackedRequestTerminalEvent(correlationKey) ?? published;
    for (const run of runs) {
      waiting.delete(run);
      run.event = event;
      if (event.outcome === REQUEST_TERMINAL_OUTCOME.SUCCESS) succeed(run, event.result, event);
      else failByEvent(run, event);
      if (!run.isInFlight) void tellCaller(run, event);
    }
  }

  function succeed({ id, options }: Run, result: unknown, event?: TrackedRequestTerminalEvent): void {
    const action = guarded(() => options.successAction?.(result));
    list.resolve(id, { ...guarded(() => options.successMetadata?.(result)), ...event?.metadata });
    const { label } = options;
    showSuccessToast(options.successLabel ?? t('requests.completed', '{{label}} completed', { label }), {
      id,
      duration: SUCCESS_MS,
      description: guarded(() => options.successDescription?.(result)) || event?.message || undefined,
      icon: options.successIcon,
      action: action ? { label: action.label, onPress: action.onClick } : undefined,
    });
    if (options.refreshBalances !== false) guarded(refreshBalances);
  }

  function failByEvent({ id, options }: Run, event: TrackedRequestTerminalEvent): void {
    const retryBlocked = event.outcome === REQUEST_TERMINAL_OUTCOME.RETRY_BLOCKED;
    const description = describeTerminalFailure(event);
    list.fail(id, description, { ...event.metadata, retryBlocked });
    showErrorToast(retryBlocked ? t('requests.attention', 'Transfer needs attention') : errorTitle(options), {
      id,
      description,
      duration: retryBlocked ? RETRY_BLOCKED_MS : ERROR_MS,
      maxDescriptionLines: WARNING_LINES,
    });
  }

  function handleFailure(run: Run, error: unknown): void {
    const { id, options } = run;
    const said = messageOf(error);
    if (guarded(() => options.isPendingError?.(error))) {
      showLoadingToast(options.pendingErrorLabel ?? t('requests.pending', 'Confirmation pending'), {
        id,
        description: guarded(() => options.pendingErrorDescription?.(error)) || said,
        maxDescriptionLines: WARNING_LINES,
      });
      return;
    }
    waiting.delete(run);
    const message = said ?? t('requests.unknownError', 'Something went wrong');
    const { type, label, metadata } = options;
    list.fail(
      id,
      message,
      guarded(() => options.errorMetadata?.(error)),
    );
    if (isMPCAuthExpiredError(error)) expireMPCSession();
    else {
      captureHandledError(error, {
        location: 'RequestTrackerProvider.trackRequest',
        tags: { 'request.type': type, 'request.label': label },
        context: { id, type, label, message, metadata },
      });
    }
    const description = guarded(() => options.errorDescription?.(error)) || message;
    showErrorToast(errorTitle(options), { id, description, duration: ERROR_MS });
  }

  function dismissRequest(id: string): void {
    list.dismiss(id);
    dismissToast(id);
  }

  return { store: list.store, trackRequest, dismissRequest, handleTerminalEvent };
}

async function tellCaller({ options }: Run, event: TrackedRequestTerminalEvent): Promise<void> {
  try {
    await options.onTerminalEvent?.(event);
  } catch (error) {
    captureHandledError(error, {
      location: 'RequestTrackerProvider.onTerminalEvent',
      context: { correlationKey: event.correlationKey },
    });
  }
}

/** A callback that throws costs its own part of the toast. It never changes the outcome. */
function guarded<Value>(callback: () => Value): Value | undefined {
  try {
    return callback();
  } catch (error) {
    captureHandledError(error, { location: 'RequestTrackerProvider.callback' });
    return undefined;
  }
}

const errorTitle = ({ errorLabel, label }: TrackedRequestOptions): string =>
  errorLabel ?? t('requests.failed', '{{label}} failed', { label });

function newRequestId(): string {
  try {
    return randomUUID();
  } catch {
    return `request-${Date.now()}`;
  }
}
