import { createPersonStore } from '@/core/stores/createStore';
import { SETUP_STEP_IDS, type SetupStepId } from '../setupState';

export interface SetupStep {
  id: SetupStepId;
  label: string;
  status: 'pending' | 'active' | 'completed' | 'failed';
  errorMessage?: string;
}

export interface PlatformSetup {
  platform: string;
  steps: SetupStep[];
  /** "paused" after a failed step. */
  phase: 'running' | 'paused' | 'success';
}

export const STEP_LABELS: Record<SetupStepId, string> = {
  proxy_deploy: 'Create Deposit Wallet',
  auth: 'Authenticate',
  approvals: 'Approve Contracts',
};

interface TradingSetupState {
  platforms: PlatformSetup[];
  startSetup(platform: string): void;
  /** Without a message, the step keeps the one it has. */
  updateStep(platform: string, stepId: SetupStepId, status: SetupStep['status'], errorMessage?: string): void;
  retryStep(platform: string, stepId: SetupStepId): void;
  setPhase(platform: string, phase: PlatformSetup['phase']): void;
  reset(): void;
  progressPercent(): number;
  isComplete(): boolean;
}

const isCompleted = ({ status }: SetupStep) => status === 'completed';

export function getProgressPercent(platforms: readonly PlatformSetup[]): number {
  const steps = platforms.flatMap((entry) => entry.steps);
  return steps.length === 0 ? 0 : Math.round((100 * steps.filter(isCompleted).length) / steps.length);
}

export const isSetupComplete = (platforms: readonly PlatformSetup[]): boolean =>
  platforms.length > 0 && platforms.every(({ phase }) => phase === 'success');

/** The checklist of the setup sheet, one entry for each platform that is being set up. */
export const useTradingSetupStore = createPersonStore<TradingSetupState>((set, get) => {
  const change = (platform: string, changed: (entry: PlatformSetup) => Partial<PlatformSetup>) =>
    set({
      platforms: get().platforms.map((entry) =>
        entry.platform === platform ? { ...entry, ...changed(entry) } : entry,
      ),
    });
  return {
    platforms: [],
    startSetup(platform) {
      const steps = SETUP_STEP_IDS.map(
        (id): SetupStep => ({ id, label: STEP_LABELS[id], status: 'pending' }),
      );
      const others = get().platforms.filter((entry) => entry.platform !== platform);
      set({ platforms: [...others, { platform, steps, phase: 'running' }] });
    },
    updateStep: (platform, stepId, status, errorMessage) =>
      change(platform, (entry) => {
        const update = { status, ...(errorMessage !== undefined && { errorMessage }) };
        const steps = entry.steps.map((step) => (step.id === stepId ? { ...step, ...update } : step));
        if (status === 'failed') return { steps, phase: 'paused' };
        return { steps, phase: steps.every(isCompleted) ? 'success' : entry.phase };
      }),
    retryStep: (platform, stepId) =>
      change(platform, ({ steps }) => ({
        steps: steps.map((step) =>
          step.id === stepId ? { id: step.id, label: step.label, status: 'pending' } : step,
        ),
        phase: 'running',
      })),
    setPhase: (platform, phase) => change(platform, () => ({ phase })),
    reset: () => set({ platforms: [] }),
    progressPercent: () => getProgressPercent(get().platforms),
    isComplete: () => isSetupComplete(get().platforms),
  };
});
