import { EmptyState, type EmptyStateAction } from '@/ui/feedback/EmptyState';
import { useTranslation } from '@/ui/language';
import { useTryAgain } from './useTryAgain';

interface FailureNoticeProps {
  error: unknown;
  onRetry: () => void;
  /** The way out, for a failure that trying again doesn't mend. */
  leave?: EmptyStateAction;
  testID: string;
}

/** Stands where something could not be drawn or fetched. It says nothing of an order: that may have gone through. */
export function FailureNotice({ error, onRetry, leave, testID }: FailureNoticeProps) {
  const { t } = useTranslation();
  const tryAgain = useTryAgain(error, onRetry);
  return (
    <EmptyState
      variant="error"
      animated={false}
      title={t('failure.title', 'This can’t be shown right now')}
      subtitle={t('failure.message', 'Check your connection and try again.')}
      primaryAction={{ label: t('failure.retry', 'Try again'), onPress: tryAgain }}
      secondaryAction={leave}
      testID={testID}
    />
  );
}
