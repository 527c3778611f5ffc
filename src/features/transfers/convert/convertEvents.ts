import { ANALYTICS_EVENTS, analyticsErrorCategory, captureHandledError, track } from '@/core/analytics';
import type { UnknownRecord } from '@/core/records';
import type { RelayOutcome } from '../relay/relayOutcome';

/** Reports how far a conversion has come, and a failure to send it. */
export function reportConversion(outcome: RelayOutcome, attempt: UnknownRecord): void {
  if (outcome.state === 'not-sent') {
    const error = new Error(outcome.error);
    captureHandledError(error, {
      location: 'prediction.convert.execute',
      level: 'warning',
      tags: { feature: 'prediction', ...attempt },
    });
    void track(ANALYTICS_EVENTS.FLOW_FAILED, {
      ...attempt,
      error_category: analyticsErrorCategory(error),
      outcome: 'execution_error',
      transaction_terminal: false,
    });
    return;
  }
  const { state, requestId: request_id } = outcome;
  if (state === 'delivered') {
    void track(ANALYTICS_EVENTS.FLOW_COMPLETED, {
      ...attempt,
      outcome: 'confirmed',
      evidence: 'provider_status',
      request_id,
    });
  } else if (state === 'pending') {
    const reason = request_id
      ? { outcome: 'unknown' }
      : { outcome: 'unverified', reason: 'missing_status_reference' };
    void track(ANALYTICS_EVENTS.FLOW_PENDING, { ...attempt, ...reason });
  } else {
    void track(ANALYTICS_EVENTS.FLOW_FAILED, { ...attempt, outcome: state, request_id });
  }
}
