import { type Href, router, useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useSession } from '@/core/session';
import { useSettingUpStore } from '@/features/onboarding/settingUp';
import { ProfileFailure } from './failures/ProfileFailure';
import { Loading } from './start/Loading';

/** Where a start of the app lands: among the markets, or where one signs in. */
export function Index() {
  const { authStatus, isAuthLoading, isAuthenticated, isGuestMode, user } = useAuth();
  if (isAuthLoading) return <Loading />;
  // Still signed in, but nobody can tell as whom: the way on is to try again, not to sign in once more.
  if (authStatus === 'error') return <ProfileFailure />;
  if ((isAuthenticated && user?.isMPC) || isGuestMode) return <Onward href="/(tabs)/prediction" />;
  return isAuthenticated ? <ToWallet /> : <Onward href="/(wallet)" />;
}

/** Somebody from before the app made wallets gets one where newcomers do, and is led on from there. */
function ToWallet() {
  const { subject } = useSession();
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) useSettingUpStore.setState({ subject });
  }, [isFocused, subject]);
  return <Onward href="/(wallet)" />;
}

/** The router's own redirect stays where it is when this screen comes in place of one that a guard holds back. */
function Onward({ href }: { href: Href }) {
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) router.replace(href);
  }, [isFocused, href]);
  return null;
}
