import { getListEnd } from '@/core/query/readState';
import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';

interface NextPageProps {
  query: Parameters<typeof getListEnd>[0] & {
    hasNextPage: boolean;
    isFetchingNextPage: boolean;
    fetchNextPage: () => unknown;
  };
  testID: string;
}

/** Below a list that comes in pages: brings the next one, if there is one. */
export function NextPage({ query, testID }: NextPageProps) {
  const { t } = useTranslation();
  const more = () => void query.fetchNextPage();
  if (getListEnd(query) === 'failed') {
    return (
      <RetryNotice message={t('creator.referrals.notLoaded', 'This couldn’t be loaded.')} onRetry={more} />
    );
  }
  return query.hasNextPage ? (
    <Button variant="secondary" loading={query.isFetchingNextPage} onPress={more} testID={testID}>
      {t('referrals.earnings.more', 'Show more')}
    </Button>
  ) : null;
}
