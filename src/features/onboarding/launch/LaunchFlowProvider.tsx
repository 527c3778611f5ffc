import { usePathname, useUnstableGlobalHref } from 'expo-router';
import { useEffect, useReducer } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import type { UserProfile } from '@/core/auth/authStore';
import { useSession } from '@/core/session';
import { useDailyCheckInModalStore } from '@/features/rewards/dailyCheckIn/checkInModalStore';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { late } from '@/ui/late';
import { useSettingUpStore } from '../settingUp';
import { LaunchStepModal } from './LaunchStepModal';
import { createLaunchFlowSession, getNextLaunchStep, launchFlowReducer } from './launchSession';
import { useProfileSetupMode, useProfileStep } from './profileStep';
import { useLaunchBlocked } from './useLaunchBlocked';
import {
  describePlace,
  getProfileInput,
  useDailyInput,
  useFirstPredictionInput,
  useInterestsInput,
  useWhatsNewInput,
} from './useLaunchInputs';

const MODALS = {
  interests: late(() => import('./InterestsStep'), 'InterestsStep'),
  'first-prediction': late(() => import('./FirstPredictionStep'), 'FirstPredictionStep'),
  daily: late(() => import('./DailyStep'), 'DailyStep'),
  'whats-new': late(() => import('./WhatsNewStep'), 'WhatsNewStep'),
};

/** Nobody stays there: these screens lead on by themselves, over whatever has been opened from them. */
const ENTRY_PATHS = ['/', '/email-login'];

/**
 * Puts the app's first steps before whoever has signed in: one at a time, the most important first, and only while
 * nothing else has the screen. It stands beside the screens, as a host, so that the first of them doesn't wait for it.
 */
export function LaunchFlowProvider() {
  const { user } = useAuth();
  return user && <LaunchFlow key={String(user.id)} user={user} />;
}

function LaunchFlow({ user }: { user: UserProfile }) {
  const userId = String(user.id);
  const path = usePathname();
  const href = useUnstableGlobalHref();
  const isArriving = ENTRY_PATHS.includes(path);
  const isBlocked = useLaunchBlocked() || isArriving;
  const [session, send] = useReducer(launchFlowReducer, undefined, createLaunchFlowSession);
  const { activeStep, closing } = session;

  const mode = useProfileSetupMode(user, path);
  const place = describePlace(path);
  const mayTellNews = !session.onboardingRan && !session.optionalShown;
  const next = getNextLaunchStep(
    {
      ...place,
      blocked: isBlocked,
      profile: getProfileInput(mode),
      interests: useInterestsInput(),
      firstPrediction: useFirstPredictionInput(userId),
      daily: useDailyInput(),
      whatsNew: useWhatsNewInput(place.atPortfolio && mayTellNews).availability,
    },
    session,
  );
  useEffect(() => {
    if (!next) return;
    let isWanted = true;
    const present = () => {
      if (isWanted) send({ type: 'present', step: next });
    };
    if (next === 'profile') present();
    // Fetched first: by the time that a modal is here, the person may have opened something else.
    else MODALS[next].load().then(present, present);
    return () => {
      isWanted = false;
    };
  }, [next]);

  const { subject } = useSession();
  const isNewAccount = useSettingUpStore(({ newSubject }) => newSubject !== null && newSubject === subject);
  useEffect(() => {
    if (isNewAccount) send({ type: 'onboarding' });
  }, [isNewAccount]);

  const profile = useProfileStep({
    isActive: activeStep === 'profile',
    isBlocked,
    mode,
    path,
    href,
    onEnd: () => send({ type: 'dismissed', step: 'profile' }),
  });
  // A link that waited for the sign-in opens now. It doesn't wait for later steps, but comes over nothing that is open.
  const isFree = activeStep === null && next === null && mode === 'none';
  useReadiness(userId, (isFree || profile.isLeft) && !isBlocked);

  if (activeStep === null || activeStep === 'profile') return null;
  return (
    <LaunchStepModal
      key={activeStep}
      modal={MODALS[activeStep]}
      visible={!closing}
      onClose={() => send({ type: 'close', step: activeStep })}
      onDismiss={() => send({ type: 'dismissed', step: activeStep })}
    />
  );
}

/** Tells the links that wait for somebody that this person is through their welcome. */
function useReadiness(userId: string, isReady: boolean): void {
  useEffect(() => {
    const { setReadyUserId } = useLaunchFlowEnvironmentStore.getState();
    if (!isReady) return;
    setReadyUserId(userId);
    return () => {
      if (useLaunchFlowEnvironmentStore.getState().readyUserId === userId) setReadyUserId(null);
    };
  }, [userId, isReady]);
  // No reward outlives the person it was shown to.
  useEffect(() => () => useDailyCheckInModalStore.getState().clear(), []);
}
