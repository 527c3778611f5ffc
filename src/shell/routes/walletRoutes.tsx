import { useAuth } from '@/core/auth/AuthProvider';
import { SignInScreen } from '@/features/signIn/SignInScreen';
import { goBack } from '@/frame/goBack';
import { Header } from '@/frame/headers/Header';
import { Index } from '../Index';

const stay = () => undefined;

/** The way in. It shares the address "/" with the start, so it sends on whoever is in already. */
export function WalletEntryRoute() {
  const { authStatus, isGuestMode } = useAuth();
  return authStatus === 'unauthenticated' && !isGuestMode ? <SignInScreen onDone={stay} /> : <Index />;
}

export function EmailLoginRoute() {
  const { authStatus } = useAuth();
  if (authStatus !== 'unauthenticated') return <Index />;
  return <SignInScreen header={<Header onBackPress={() => goBack()} />} />;
}
