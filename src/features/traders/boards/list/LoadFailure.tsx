import { EmptyState } from '@/ui/feedback/EmptyState';
import { useTranslation } from '@/ui/language';

/** Stands in place of people who could not be read. */
export function LoadFailure({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <EmptyState
      animated={false}
      icon="cloud-offline-outline"
      title={t('social.boards.failed', 'Traders didn’t load')}
      subtitle={t('social.boards.failedLine', 'Check your connection and try again.')}
      primaryAction={{ label: t('social.common.retry', 'Try again'), onPress: onRetry }}
      testID="social.leaderboard.failed"
    />
  );
}
