import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import type { SearchState } from '../answers/searchState';

/** What stands in place of the rows when there are none. */
export function NoRows({
  body,
  isPartial,
  query,
  isEverywhere,
  hasFilters,
  onRetry,
  onClearFilters,
}: {
  body: 'empty' | 'unavailable' | 'error';
  /** Not everything could be searched. */
  isPartial: boolean;
  query: string;
  /** It was not looked for in one part only. */
  isEverywhere: boolean;
  hasFilters: boolean;
  onRetry: () => void;
  onClearFilters: () => void;
}) {
  const { t } = useTranslation();
  const retry = { label: t('prediction.search.retry', 'Try again'), onPress: onRetry };
  if (body === 'error') {
    return (
      <LoadFailure
        title={t('prediction.search.errorTitle', 'The search didn’t go through')}
        onRetry={onRetry}
        testID="prediction.search.error"
      />
    );
  }
  if (body === 'unavailable') {
    return (
      <EmptyState
        animated={false}
        icon="construct-outline"
        title={t('prediction.search.unavailableTitle', 'Search is taking a break')}
        subtitle={t(
          'prediction.search.unavailableText',
          'It will be back shortly. Markets stay open as usual.',
        )}
        primaryAction={retry}
        testID="prediction.search.unavailable"
      />
    );
  }
  if (isPartial) {
    return (
      <EmptyState
        animated={false}
        icon="hourglass-outline"
        title={t('prediction.search.partialTitle', 'Nothing found so far')}
        subtitle={t('prediction.search.partialText', 'Not everything could be searched right now.')}
        primaryAction={retry}
        testID="prediction.search.partial"
      />
    );
  }
  return (
    <EmptyState
      animated={false}
      icon="search-outline"
      title={
        query
          ? t('prediction.search.emptyTitle', 'Nothing found for “{{query}}”', { query })
          : t('prediction.search.emptyFilterTitle', 'Nothing matches these filters')
      }
      subtitle={
        hasFilters
          ? t('prediction.search.emptyFiltered', 'With fewer filters there may be more.')
          : isEverywhere
            ? t('prediction.search.emptyEverywhere', 'Try other words.')
            : t('prediction.search.emptyText', 'Try other words, or look everywhere under “All”.')
      }
      primaryAction={
        hasFilters
          ? { label: t('prediction.search.clearFilters', 'Clear filters'), onPress: onClearFilters }
          : undefined
      }
      testID="prediction.search.empty"
    />
  );
}

/** Says over the rows that they are not all, or not the latest. */
export function RowsNotice({ state, onRetry }: { state: SearchState; onRetry: () => void }) {
  const { t } = useTranslation();
  const message =
    state === 'partial'
      ? t('prediction.search.partial', 'Some results are missing right now.')
      : state === 'unavailable'
        ? t('prediction.search.unavailableRows', 'Search is taking a break. More will show shortly.')
        : state === 'error'
          ? t('prediction.search.errorRows', 'These results couldn’t be brought up to date.')
          : undefined;
  return message && <RetryNotice message={message} onRetry={onRetry} testID={`prediction.search.${state}`} />;
}
