import { messageOf } from '@/core/errorMessage';
import { isRefusal, NuvraError } from '@/core/sdk/NuvraError';
import { t } from '@/ui/language';

/** What a failure says to the person. Only the backend's refusals speak for themselves. */
export function explainFailure(error: Error | null): string | undefined {
  if (!error) return undefined;
  const said = !(error instanceof NuvraError) || isRefusal(error) ? messageOf(error) : undefined;
  return said ?? t('referrals.unanswered', 'No answer came. Check your connection and try again.');
}
