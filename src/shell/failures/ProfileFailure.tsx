import { useAuth } from '@/core/auth/AuthProvider';
import { AuthErrorState } from './AuthErrorState';

/** In place of a screen that needs the profile of whoever is signed in, when it can't be loaded. */
export function ProfileFailure() {
  const { authError, retryAuth } = useAuth();
  return <AuthErrorState message={authError ?? undefined} onRetry={() => void retryAuth()} />;
}
