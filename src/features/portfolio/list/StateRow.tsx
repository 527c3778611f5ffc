import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { PositionsLoadingRows } from '../rows/PositionsLoadingRows';
import { ScoreboardGettingStarted } from '../rows/ScoreboardGettingStarted';
import type { PortfolioState } from './portfolioRows';

interface StateRowProps {
  state: PortfolioState;
  /** Nothing was ever called. */
  isNew: boolean;
  needsFunds: boolean;
  onAddFunds?: () => void;
  onBrowseMarkets?: () => void;
  onRetry: () => void;
}

/** Says why there are no rows, and what can be done about it. */
export function StateRow({ state, isNew, needsFunds, onAddFunds, onBrowseMarkets, onRetry }: StateRowProps) {
  const { t } = useTranslation();
  switch (state) {
    case 'positions-loading':
    case 'activity-loading':
      return <PositionsLoadingRows />;
    case 'positions-error':
      return (
        <LoadFailure
          title={t('prediction.positions.error.title', 'Your positions could not load')}
          subtitle={t('prediction.positions.error.subtitle', 'Check your connection and try again.')}
          onRetry={onRetry}
          testID="portfolio.error"
        />
      );
    case 'positions-partial':
      return (
        <RetryNotice
          message={t(
            'prediction.positions.error.partial',
            'Some of your positions or orders could not load.',
          )}
          onRetry={onRetry}
          testID="portfolio.partial"
        />
      );
    case 'positions-empty':
      if (isNew) {
        return (
          <ScoreboardGettingStarted
            needsFunds={needsFunds}
            onAddFunds={onAddFunds}
            onExplore={onBrowseMarkets}
          />
        );
      }
      return (
        <EmptyState
          icon="pulse-outline"
          title={t('portfolio.idle.title', 'No live calls right now')}
          subtitle={t('portfolio.idle.line', 'Settled calls and payouts are in Activity.')}
          primaryAction={
            onBrowseMarkets && {
              label: t('portfolio.idle.explore', 'Explore markets'),
              onPress: onBrowseMarkets,
            }
          }
          testID="portfolio.empty"
        />
      );
    case 'activity-error':
      return (
        <LoadFailure
          title={t('prediction.positions.error.historyTitle', 'Your activity could not load')}
          subtitle={t('prediction.positions.error.historySubtitle', 'Check your connection and try again.')}
          onRetry={onRetry}
          testID="prediction.history.error"
        />
      );
    case 'activity-partial':
      return (
        <RetryNotice
          message={t('prediction.positions.error.historyPartial', 'Some of your activity could not load.')}
          onRetry={onRetry}
          testID="prediction.history.partial"
        />
      );
    case 'assets-error':
      return (
        <LoadFailure
          title={t('sheets.tokenSelector.failedTitle', 'Couldn’t load tokens')}
          onRetry={onRetry}
          testID="portfolio.assets.error"
        />
      );
    case 'assets-partial':
      return (
        <RetryNotice
          message={t('sheets.tokenSelector.incomplete', 'Some tokens or balances couldn’t be loaded.')}
          onRetry={onRetry}
          testID="portfolio.assets.partial"
        />
      );
    case 'activity-no-match':
      return (
        <EmptyState
          icon="search-outline"
          title={t('portfolio.activity.noMatch', 'No matching activity')}
          subtitle={t(
            'portfolio.activity.noMatchLine',
            'Try another search or filter, or load more activity.',
          )}
          testID="portfolio.activity.no-match"
        />
      );
    default:
      return (
        <EmptyState
          icon="time-outline"
          title={t('portfolio.activity.empty', 'Every trade lands here')}
          subtitle={t('portfolio.activity.emptyLine', 'Buys, sells and payouts, newest first.')}
          testID="portfolio.activity.empty"
        />
      );
  }
}
