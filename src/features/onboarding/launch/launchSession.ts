/** What the app may put before somebody on its own account after they signed in, the most important first. */
export type LaunchStep = 'profile' | 'interests' | 'first-prediction' | 'daily' | 'whats-new';

const SETUP_STEPS: readonly LaunchStep[] = ['profile', 'interests'];

/** What one person has been shown since they signed in or the app started. */
export interface LaunchFlowSession {
  /** On the screen, or being opened. */
  activeStep: LaunchStep | null;
  /** Its modal has been asked to close and is on its way out. */
  closing: boolean;
  /** A setup step was shown, or the account is new. */
  onboardingRan: boolean;
  /** Interests were asked for, or are no longer to be asked for. */
  interestsHandled: boolean;
  optionalShown: boolean;
  firstPredictionHandled: boolean;
}

export type LaunchFlowAction =
  { type: 'onboarding' | 'defer-interests' } | { type: 'present' | 'close' | 'dismissed'; step: LaunchStep };

export const createLaunchFlowSession = (): LaunchFlowSession => ({
  activeStep: null,
  closing: false,
  onboardingRan: false,
  interestsHandled: false,
  optionalShown: false,
  firstPredictionHandled: false,
});

/** The next session; the same object when nothing has changed. */
export function launchFlowReducer(session: LaunchFlowSession, action: LaunchFlowAction): LaunchFlowSession {
  switch (action.type) {
    case 'onboarding':
      return session.onboardingRan ? session : { ...session, onboardingRan: true };
    case 'defer-interests':
      return session.interestsHandled ? session : { ...session, interestsHandled: true };
    case 'present':
      return session.activeStep === null ? present(session, action.step) : session;
    default:
      if (session.activeStep !== action.step) return session;
      return action.type === 'close'
        ? { ...session, closing: true }
        : { ...session, activeStep: null, closing: false };
  }
}

function present(session: LaunchFlowSession, step: LaunchStep): LaunchFlowSession {
  const isSetup = SETUP_STEPS.includes(step);
  return {
    activeStep: step,
    closing: false,
    onboardingRan: session.onboardingRan || isSetup,
    interestsHandled: session.interestsHandled || step !== 'profile',
    optionalShown: session.optionalShown || !isSetup,
    firstPredictionHandled: session.firstPredictionHandled || step === 'first-prediction',
  };
}

/** "loading" holds back every later step, so it must mean that an answer is really on its way. */
export type LaunchStepAvailability = 'loading' | 'eligible' | 'not-due';

const isLoadingOrDue = (step: LaunchStepAvailability) => step === 'loading' || step === 'eligible';

/** The app as it is now. */
export interface LaunchEnvironment {
  /** Something else has the screen. */
  blocked: boolean;
  atAppRoot: boolean;
  atMarkets: boolean;
  atPortfolio: boolean;
  profile: LaunchStepAvailability;
  interests: LaunchStepAvailability;
  firstPrediction: LaunchStepAvailability;
  daily: LaunchStepAvailability;
  whatsNew: LaunchStepAvailability;
}

/** The step to present now, if there is one. */
export function getNextLaunchStep(
  environment: LaunchEnvironment,
  session: LaunchFlowSession,
): LaunchStep | null {
  const { blocked, atAppRoot, atMarkets, atPortfolio, profile, interests, firstPrediction, daily } =
    environment;
  if (blocked || session.activeStep !== null || profile === 'loading') return null;
  if (profile === 'eligible') return 'profile';
  if (!atAppRoot) return null;
  // What belongs to the markets waits for them, and everything after it waits along.
  if (!session.interestsHandled && isLoadingOrDue(interests)) {
    return interests === 'eligible' && atMarkets ? 'interests' : null;
  }
  if (!session.firstPredictionHandled && isLoadingOrDue(firstPrediction)) {
    return firstPrediction === 'eligible' && atMarkets ? 'first-prediction' : null;
  }
  // Whoever has just been welcomed has seen enough for one time.
  if (session.onboardingRan || session.optionalShown || daily === 'loading') return null;
  if (daily === 'eligible') return 'daily';
  return atPortfolio && environment.whatsNew === 'eligible' ? 'whats-new' : null;
}
