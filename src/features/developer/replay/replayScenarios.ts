import {
  createLaunchFlowSession,
  type LaunchEnvironment,
  type LaunchFlowSession,
  launchFlowReducer,
} from '@/features/onboarding/launch/launchSession';

export const STARTUP_REPLAY_ROUTE = '/startup-flow-replay';

export type ReplayScenarioId = 'new' | 'referred' | 'daily' | 'announcement';

/** One way into the app that can be played again. */
export interface ReplayScenario {
  id: ReplayScenarioId;
  title: string;
  detail: string;
}

export const REPLAY_SCENARIOS: readonly ReplayScenario[] = [
  {
    id: 'new',
    title: 'New account',
    detail: 'PIN → biometrics → X → username + referral → interests → first prediction',
  },
  {
    id: 'referred',
    title: 'New account from an invite',
    detail: 'Same flow, with referral entry hidden because a referrer is already assigned',
  },
  {
    id: 'daily',
    title: 'Returning account · daily reward',
    detail: 'Unlock → daily check-in; no announcement afterward',
  },
  {
    id: 'announcement',
    title: "Returning account · What's New",
    detail: "Unlock → announcement; today's check-in is already claimed",
  },
];

/** What stands before the launch flow. */
export type SignInStage = 'pin' | 'biometrics' | 'unlock';

const isNewAccount = (id: ReplayScenarioId) => id === 'new' || id === 'referred';

export const getSignInStages = (id: ReplayScenarioId): readonly SignInStage[] =>
  isNewAccount(id) ? ['pin', 'biometrics'] : ['unlock'];

export function startReplaySession(id: ReplayScenarioId): LaunchFlowSession {
  const session = createLaunchFlowSession();
  return isNewAccount(id) ? launchFlowReducer(session, { type: 'onboarding' }) : session;
}

/**
 * The app as the launch flow would find it. A reward and an announcement wait in every scenario that doesn't say
 * otherwise, so that the flow's own rules are what keeps them back.
 */
export function describeReplay(
  id: ReplayScenarioId,
  { blocked, hasProfile }: { blocked: boolean; hasProfile: boolean },
): LaunchEnvironment {
  const dueIf = (isDue: boolean) => (isDue ? 'eligible' : 'not-due');
  const isNew = isNewAccount(id);
  return {
    blocked,
    atAppRoot: true,
    atMarkets: true,
    atPortfolio: true,
    profile: dueIf(isNew && !hasProfile),
    interests: dueIf(isNew),
    firstPrediction: dueIf(isNew),
    daily: dueIf(id !== 'announcement'),
    whatsNew: 'eligible',
  };
}
