import { isRecord, type UnknownRecord } from '@/core/records';
import { createAnalyticsId, getAnalyticsErrorOccurrenceId } from '../analyticsId';
import { analyticsErrorCategory } from '../errors/errorCategory';
import { ANALYTICS_EVENTS } from '../events';
import { captureAnalyticsContext } from '../identity';
import { track } from '../track';

/**
 * Runs an action and records its start, outcome and duration under a dotted name ("auth.otp_request").
 * The result, or the failure, is passed on as it is.
 */
export async function trackOperation<Result>(
  action: string,
  run: () => Promise<Result>,
  properties: UnknownRecord = {},
): Promise<Result> {
  const startedAt = Date.now();
  // All events of one attempt keep the identity it started with, whoever signs in or out meanwhile.
  const context = captureAnalyticsContext();
  const attempt = { ...properties, action, attempt_id: createAnalyticsId() };
  void track(ANALYTICS_EVENTS.ACTION_STARTED, attempt, context);
  try {
    const result = await run();
    const outcome = readOutcome(result);
    void track(
      outcome === 'response_received' ? ANALYTICS_EVENTS.ACTION_COMPLETED : ANALYTICS_EVENTS.ACTION_FAILED,
      { ...attempt, duration_ms: Date.now() - startedAt, outcome },
      context,
    );
    return result;
  } catch (error) {
    const failure = {
      ...attempt,
      duration_ms: Date.now() - startedAt,
      error_category: analyticsErrorCategory(error),
      error_occurrence_id: getAnalyticsErrorOccurrenceId(error),
    };
    void track(ANALYTICS_EVENTS.ACTION_FAILED, failure, context);
    throw error;
  }
}

/** Backend calls answer `{ success: false }` instead of throwing. */
function readOutcome(result: unknown): 'response_received' | 'response_rejected' | 'cancelled' {
  if (!isRecord(result) || result.success !== false) return 'response_received';
  return result.cancelled === true ? 'cancelled' : 'response_rejected';
}
