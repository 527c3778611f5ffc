import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect } from 'react';
import type { MarketsExploreResponse } from '@/core/predictions/discovery/explore';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { useOptionalLate } from '@/ui/late';
import { usePredictionPersonalizationSync } from '../interests/usePredictionPersonalizationSync';
import { lateInterestsModal } from './lateInterests';

interface ExploreInterestsProps {
  /** The person is changing them. */
  isTuning: boolean;
  explore: Pick<UseQueryResult<MarketsExploreResponse>, 'data' | 'isError' | 'refetch'>;
  onClose: () => void;
}

/** Keeps the device's copy of an account's interests fresh, and lets the person change them. */
export function ExploreInterests({ isTuning, explore, onClose }: ExploreInterestsProps) {
  const interests = usePredictionPersonalizationSync({ enabled: true });
  const InterestsModal = useOptionalLate(lateInterestsModal, false);
  // Nothing else may come up over it.
  useEffect(() => {
    if (!isTuning) return;
    const { setInlineSheetVisible } = useLaunchFlowEnvironmentStore.getState();
    setInlineSheetVisible('interests', true);
    return () => setInlineSheetVisible('interests', false);
  }, [isTuning]);
  if (!isTuning || !InterestsModal) return null;
  const retry = () => {
    void explore.refetch();
    void interests.refresh();
  };
  return (
    <InterestsModal
      visible
      scope={interests.scope}
      categories={explore.data?.categories}
      profile={interests.savedProfile}
      onSave={interests.saveProfile}
      onRetry={explore.isError || interests.isError ? retry : undefined}
      close={onClose}
    />
  );
}
