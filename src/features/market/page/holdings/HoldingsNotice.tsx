import type { UseQueryResult } from '@tanstack/react-query';
import { getReadState, holdFailure } from '@/core/query/readState';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';

/**
 * Says that it is not known what the person holds here: without a word, a position that can't be read would look like
 * none. Draws nothing once it is known, and for guests, of whom nothing is asked.
 */
export function HoldingsNotice({ reads }: { reads: readonly UseQueryResult[] }) {
  const { t } = useTranslation();
  if (getReadState(reads.map(holdFailure)) !== 'failed') return null;
  return (
    <RetryNotice
      message={t('prediction.positions.error.title', 'Your positions could not load')}
      onRetry={() => {
        for (const { data, refetch } of reads) if (data === undefined) void refetch();
      }}
      testID="prediction.holdings.failed"
    />
  );
}
