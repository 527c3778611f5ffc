import { useAuth } from '@/core/auth/AuthProvider';
import { EmailLoginScreen } from '@/features/onboarding/EmailLoginScreen';
import { OnboardingScreen } from '@/features/onboarding/OnboardingScreen';
import { useIsSettingUp } from '@/features/onboarding/settingUp';
import { Index } from '../Index';

/** Whoever has just signed in stays until their account is set up. If it can't be loaded, the start says so. */
function useIsHeld(): boolean {
  const { authStatus } = useAuth();
  return useIsSettingUp() && authStatus !== 'error';
}

/** The way in. It shares the address "/" with the start, so it sends on whoever is in already. */
export function WalletEntryRoute() {
  const { authStatus, isGuestMode } = useAuth();
  const isOutside = authStatus === 'unauthenticated' && !isGuestMode;
  return useIsHeld() || isOutside ? <OnboardingScreen /> : <Index />;
}

export function EmailLoginRoute() {
  const { authStatus } = useAuth();
  return useIsHeld() || authStatus === 'unauthenticated' ? <EmailLoginScreen /> : <Index />;
}
