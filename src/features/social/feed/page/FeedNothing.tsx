import { EmptyState } from '@/ui/feedback/EmptyState';
import { useTranslation } from '@/ui/language';
import type { SocialProfile } from '../../posts/postRecords';
import type { SocialFeedSize } from '../feedRecords';
import type { FeedScope } from '../feedScopes';
import { SocialFeedSkeleton } from './SocialFeedSkeleton';
import { SuggestedFollows } from './SuggestedFollows';

interface FeedNothingProps {
  scope: FeedScope;
  isLoading: boolean;
  hasFailed: boolean;
  size: SocialFeedSize;
  suggestedProfiles: readonly SocialProfile[];
  onRetry: () => void;
  onShowAllSizes: () => void;
}

/** What a page of the feed shows without a single row. */
export function FeedNothing({
  scope,
  isLoading,
  hasFailed,
  size,
  suggestedProfiles,
  onRetry,
  onShowAllSizes,
}: FeedNothingProps) {
  const { t } = useTranslation();
  if (isLoading) return <SocialFeedSkeleton />;
  if (hasFailed) {
    return (
      <EmptyState
        animated={false}
        icon="alert-circle-outline"
        title={t('social.feed.error.title', 'Unable to load feed')}
        subtitle={t('social.feed.error.line', 'Pull to refresh or try again later.')}
        primaryAction={{
          label: t('social.feed.error.retry', 'Try Again'),
          onPress: onRetry,
          variant: 'secondary',
        }}
        testID="social.feed.error"
      />
    );
  }
  if (size !== 'all') {
    return (
      <EmptyState
        animated={false}
        icon="options-outline"
        title={t('social.feed.size.empty.title', 'No trades at this size')}
        subtitle={t('social.feed.size.empty.line', 'Try another size or view trades of every size.')}
        primaryAction={{
          label: t('social.feed.size.empty.action', 'Show all sizes'),
          onPress: onShowAllSizes,
        }}
        testID="social.feed.size.empty"
      />
    );
  }
  if (scope === 'trending') {
    return (
      <EmptyState
        animated={false}
        icon="trending-up-outline"
        title={t('social.feed.empty.latest.title', 'No public trades yet')}
        subtitle={t('social.feed.empty.latest.line', 'Public Nuvra trades will appear here.')}
        testID="social.feed.empty"
      />
    );
  }
  if (suggestedProfiles.length > 0) return <SuggestedFollows profiles={suggestedProfiles} />;
  return (
    <EmptyState
      animated={false}
      icon="people-outline"
      title={t('social.feed.empty.following.title', 'No followed traders active yet')}
      subtitle={t(
        'social.feed.empty.following.line',
        'Follow traders to see their Nuvra theses and public Polymarket activity here.',
      )}
      testID="social.feed.empty"
    />
  );
}
