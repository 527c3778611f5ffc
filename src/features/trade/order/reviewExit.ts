import { track } from '@/core/analytics';
import type { UnknownRecord } from '@/core/records';

interface ReviewExit {
  /** The person pressed the close control. */
  explicitClose: boolean;
  confirmationRequested: boolean;
}

/** Reports how a review was left. Closing it after the slide is not giving up. */
export function trackReviewExit(properties: UnknownRecord, exit: ReviewExit): void {
  const { explicitClose, confirmationRequested } = exit;
  if (explicitClose && confirmationRequested) return;
  void track(explicitClose ? 'flow_abandoned' : 'flow_exited', {
    ...properties,
    exit_reason: explicitClose ? 'explicit_close' : 'surface_unmounted',
    confirmation_requested: confirmationRequested,
  });
}
