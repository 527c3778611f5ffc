import { isRefusal } from '@/core/chains/venue/venueBackend';
import { NuvraError } from '@/core/sdk/NuvraError';
import { t } from '@/ui/language';

/** What a failure says to the person. Only the backend's refusals speak for themselves. */
export function explainFailure(error: Error | null): string | undefined {
  if (!(error instanceof NuvraError) || isRefusal(error)) return error?.message;
  return t('referrals.unanswered', 'No answer came. Check your connection and try again.');
}
