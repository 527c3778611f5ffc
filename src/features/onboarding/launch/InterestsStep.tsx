import { useQuery } from '@tanstack/react-query';
import { marketsExploreQuery } from '@/features/discovery/explore/exploreQuery';
import { PredictionInterestsModal } from '@/features/discovery/interests/modal/PredictionInterestsModal';
import { usePredictionPersonalizationSync } from '@/features/discovery/interests/usePredictionPersonalizationSync';
import type { LaunchModalProps } from './LaunchStepModal';

/** Asks somebody new for the topics that they care about. */
export function InterestsStep({ visible, onClose, onDismiss }: LaunchModalProps) {
  const interests = usePredictionPersonalizationSync({ enabled: true });
  const explore = useQuery(marketsExploreQuery);
  const retry = () => {
    void explore.refetch();
    void interests.refresh();
  };
  return (
    <PredictionInterestsModal
      visible={visible}
      scope={interests.scope}
      categories={explore.data?.categories}
      profile={interests.savedProfile}
      onSave={interests.saveProfile}
      onRetry={explore.isError || interests.isError ? retry : undefined}
      close={onClose}
      onDismiss={onDismiss}
    />
  );
}
