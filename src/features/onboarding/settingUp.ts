import { type SignInResult, useSession } from '@/core/session';
import { createPersonStore } from '@/core/stores/createStore';

interface SettingUp {
  /** Whose entry screen still waits for their wallet; a session subject. */
  subject: string | null;
  /** Whose account was made in this run of the app. */
  newSubject: string | null;
}

/** Signing in builds every screen anew, so what goes on across it is kept outside them. */
export const useSettingUpStore = createPersonStore<SettingUp>(() => ({ subject: null, newSubject: null }));

/** Call it wherever somebody has signed in: the welcome differs for new people. */
export function noteSignIn({ subject, isNewUser }: SignInResult): void {
  if (isNewUser) useSettingUpStore.setState({ newSubject: subject });
}

/** From here on the entry screen says that the account is being set up, until `endSettingUp`. */
export function beginSettingUp(result: SignInResult): void {
  noteSignIn(result);
  useSettingUpStore.setState({ subject: result.subject });
}

export const endSettingUp = (): void => useSettingUpStore.setState({ subject: null });

/** The entry screen still shows that the account is being set up. */
export function useIsSettingUp(): boolean {
  const { subject } = useSession();
  return useSettingUpStore((state) => state.subject !== null && state.subject === subject);
}
