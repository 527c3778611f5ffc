import type { UseQueryResult } from '@tanstack/react-query';
import type { MarketsExploreResponse } from '@/core/predictions/discovery/explore';
import { late, useLate } from '@/ui/late';
import type { PredictionPersonalization } from '../interests/usePredictionPersonalizationSync';

export const lateInterests = late(
  () => import('../interests/modal/PredictionInterestsModal'),
  'PredictionInterestsModal',
);

/** Lets somebody change the interests that their For You feed follows. */
export function TuneInterests({
  scope,
  interests,
  explore,
  onClose,
}: {
  /** Whose interests were asked for. */
  scope: string;
  interests: PredictionPersonalization;
  explore: UseQueryResult<MarketsExploreResponse>;
  onClose: () => void;
}) {
  const InterestsModal = useLate(lateInterests);
  if (!InterestsModal) return null;
  const retry = () => {
    void explore.refetch();
    void interests.refresh();
  };
  return (
    <InterestsModal
      visible
      scope={scope}
      categories={explore.data?.categories}
      profile={interests.savedProfile}
      onSave={interests.saveProfile}
      onRetry={explore.isError || interests.isError ? retry : undefined}
      close={onClose}
    />
  );
}
