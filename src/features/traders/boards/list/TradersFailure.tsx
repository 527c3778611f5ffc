import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';

/** Stands in place of people who could not be read. */
export function TradersFailure({ onRetry }: { onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <LoadFailure
      title={t('social.boards.failed', 'Traders didn’t load')}
      onRetry={onRetry}
      testID="social.leaderboard.failed"
    />
  );
}
