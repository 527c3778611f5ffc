import { useEffect, useReducer, useState } from 'react';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { getNextLaunchStep, launchFlowReducer } from '@/features/onboarding/launch/launchSession';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import {
  describeReplay,
  getSignInStages,
  type ReplayScenarioId,
  startReplaySession,
} from './replayScenarios';

/** Plays one scenario by the launch flow's own rules. */
export function useStartupReplay(id: ReplayScenarioId) {
  const [signInStages, setSignInStages] = useState(() => getSignInStages(id));
  const [hasProfile, setHasProfile] = useState(false);
  const [session, send] = useReducer(launchFlowReducer, id, startReplaySession);
  const updateRequired = useLaunchFlowEnvironmentStore((environment) => environment.updateRequired);
  const isAppActive = useIsAppActive();
  const { activeStep, closing } = session;

  const blocked = signInStages.length > 0 || updateRequired || !isAppActive;
  const next = getNextLaunchStep(describeReplay(id, { blocked, hasProfile }), session);
  useEffect(() => {
    if (next) send({ type: 'present', step: next });
  }, [next]);

  return {
    signInStage: signInStages[0],
    passSignInStage: () => setSignInStages((stages) => stages.slice(1)),
    activeStep,
    closing,
    isOver: !blocked && activeStep === null && next === null,
    close: () => activeStep && send({ type: 'close', step: activeStep }),
    end() {
      if (!activeStep) return;
      if (activeStep === 'profile') setHasProfile(true);
      send({ type: 'dismissed', step: activeStep });
    },
  };
}
