import { useTranslation } from '@/ui/language';
import { SkeletonRows } from '../list/SkeletonRows';

/** Stands in for the app's own board while the backend works it out. */
export function RankingSkeleton() {
  const { t } = useTranslation();
  return (
    <SkeletonRows
      count={5}
      label={t('social.boards.warming', 'Updating Nuvra rankings')}
      testID="social.leaderboard.internal.warming"
    />
  );
}
