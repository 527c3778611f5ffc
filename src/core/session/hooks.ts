import { useShallow } from 'zustand/react/shallow';
import { useAuthStore } from '@/core/auth/authStore';
import { type SessionState, useSessionStore } from './state';

function describe(state: SessionState) {
  const person = state.status === 'signed_in' ? state : null;
  return {
    state,
    isRestoring: state.status === 'restoring',
    isSignedIn: person !== null,
    subject: person?.subject ?? null,
    email: person?.email ?? null,
  };
}

/** Who is signed in; the same object until something about it changes. */
export function useSession() {
  return useSessionStore(useShallow(({ state }) => describe(state)));
}

/** True once the profile of the signed-in person is there. */
export function useIsAuthenticated(): boolean {
  const subject = useSessionStore(({ state }) => (state.status === 'signed_in' ? state.subject : null));
  return useAuthStore(
    ({ user, profileSubject }) => Boolean(subject) && user !== null && profileSubject === subject,
  );
}
