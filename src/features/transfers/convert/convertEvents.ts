import {
  ANALYTICS_EVENTS,
  analyticsErrorCategory,
  captureHandledError,
  track,
  trackFlowStep,
} from '@/core/analytics';
import { randomUUID } from '@/platform/crypto';
import type { RelayProgress } from '../relay/sendOverRelay';
import type { ConvertibleAsset } from './convertibleAssets';

/** Reports how far one conversion has come, and a failure to send it. */
export function createConversionReport(
  { chainID, symbol }: ConvertibleAsset,
  quotedId: string | undefined,
): (progress: RelayProgress) => void {
  const ownId = randomUUID();
  return (progress) => {
    const sentId = 'requestId' in progress ? progress.requestId : undefined;
    const attempt = {
      flow: 'convert',
      attempt_id: quotedId ?? sentId ?? ownId,
      chain_id: chainID,
      token_symbol: symbol,
    };
    const fail = (outcome: object) => void track(ANALYTICS_EVENTS.FLOW_FAILED, { ...attempt, ...outcome });
    if (progress.state === 'sending') {
      void track(ANALYTICS_EVENTS.FLOW_STARTED, attempt);
      void trackFlowStep('convert', 'execute_started', attempt);
      return;
    }
    if (progress.state === 'not-sent') {
      const error = new Error(progress.error);
      captureHandledError(error, {
        location: 'prediction.convert.execute',
        level: 'warning',
        tags: { feature: 'prediction', ...attempt },
      });
      return fail({
        error_category: analyticsErrorCategory(error),
        outcome: 'execution_error',
        transaction_terminal: false,
      });
    }
    const { state, requestId: request_id, isLate } = progress;
    if (state === 'delivered') {
      const evidence = { outcome: 'confirmed', evidence: 'provider_status', request_id };
      void track(ANALYTICS_EVENTS.FLOW_COMPLETED, { ...attempt, ...evidence });
    } else if (state !== 'pending') {
      fail({ outcome: state, request_id });
    } else if (!isLate) {
      void track(ANALYTICS_EVENTS.FLOW_SUBMITTED, { ...attempt, outcome: 'pending' });
    } else {
      const reason = request_id
        ? { outcome: 'unknown' }
        : { outcome: 'unverified', reason: 'missing_status_reference' };
      void track(ANALYTICS_EVENTS.FLOW_PENDING, { ...attempt, ...reason });
    }
  };
}
