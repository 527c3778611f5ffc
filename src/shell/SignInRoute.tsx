import { router } from 'expo-router';
import { useEffect } from 'react';
import { useSession } from '@/core/session';
import { SignInScreen } from '@/features/signIn/SignInScreen';
import { Loading } from './start/Loading';

/** The way in. Signing in builds the screens anew and keeps the address, so the way on starts here. */
export function SignInRoute() {
  const { isSignedIn } = useSession();
  useEffect(() => {
    if (!isSignedIn) return;
    if (router.canGoBack()) router.back();
    else router.replace('/');
  }, [isSignedIn]);
  return isSignedIn ? <Loading /> : <SignInScreen />;
}
