import { useTranslation } from '@/ui/language';
import { EmptyState } from './EmptyState';
import { useFailureText } from './useFailureText';
import { useIsOnline } from './useIsOnline';

interface LoadFailureProps {
  /** "Clans didn’t load". Without a network it says that instead. */
  title: string;
  /** What else there is to say of it. Without a network it says something else, too. */
  subtitle?: string;
  onRetry: () => void;
  /** Where its button is not the usual one. */
  retry?: { label?: string; testID?: string };
  testID?: string;
}

/** Stands in place of a list or a page that could not be read. Within a list there is `RetryNotice`. */
export function LoadFailure({ title, subtitle, onRetry, retry, testID }: LoadFailureProps) {
  const { t } = useTranslation();
  const isOnline = useIsOnline();
  const shownTitle = useFailureText(title);
  return (
    <EmptyState
      animated={false}
      size="medium"
      icon="cloud-offline-outline"
      title={shownTitle}
      subtitle={
        isOnline
          ? (subtitle ??
            t(
              'prediction.discovery.empty.loadErrorSubtitle',
              'Something went wrong on the way. Please try again.',
            ))
          : t('common.offlineLine', 'This loads as soon as your connection is back.')
      }
      primaryAction={{
        label: t('prediction.discovery.empty.retry', 'Try again'),
        ...retry,
        onPress: onRetry,
      }}
      testID={testID}
    />
  );
}
