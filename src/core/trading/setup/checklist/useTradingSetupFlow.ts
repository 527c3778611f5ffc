import {
  type EnableTradingCallbacks,
  SETUP_STEP_IDS,
  type SetupStepId,
  type UnifiedTradingSetupState,
} from '../setupState';
import { useTradingSetupStore } from './tradingSetupStore';

type Setup = Pick<UnifiedTradingSetupState, 'enableTrading'>;

function moveChecklist(platform: string): EnableTradingCallbacks {
  const { updateStep, setPhase } = useTradingSetupStore.getState();
  return {
    onStepStart: (stepId) => updateStep(platform, stepId, 'active'),
    onStepComplete: (stepId) => updateStep(platform, stepId, 'completed'),
    onStepFailed: (stepId, message) => updateStep(platform, stepId, 'failed', message),
    onFlowComplete() {
      for (const stepId of SETUP_STEP_IDS) updateStep(platform, stepId, 'completed');
      setPhase(platform, 'success');
    },
  };
}

function runSetup(platform: string, setup: Setup): Promise<void> {
  useTradingSetupStore.getState().startSetup(platform);
  return setup.enableTrading(moveChecklist(platform));
}

/** Runs the whole setup again: it passes the steps that are done. */
function retryStep(platform: string, stepId: SetupStepId, setup: Setup): Promise<void> {
  useTradingSetupStore.getState().retryStep(platform, stepId);
  return setup.enableTrading(moveChecklist(platform));
}

/** The checklist, moved by the setup as it runs. */
export function useTradingSetupFlow() {
  return { ...useTradingSetupStore(), runSetup, retryStep };
}
