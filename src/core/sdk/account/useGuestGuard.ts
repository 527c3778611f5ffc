import { useAuth } from '@/core/auth/AuthProvider';
import { toasts } from '@/core/toasts';
import { translate } from '@/core/translate';

/** What the sign-in prompt tells a guest. */
export interface SignInPrompt {
  /** What the guest tried to do, such as "Trade predictions". */
  actionContext?: string;
  title?: string;
  description?: string;
}

interface GuestGuardOptions {
  actionContext?: string;
  promptTitle?: string;
  promptDescription?: string;
}

let openSignInPrompt: (prompt: SignInPrompt) => void = () => undefined;

/** The shell, which owns the sheets, tells here how to open the sign-in prompt. */
export function provideSignInPrompt(open: (prompt: SignInPrompt) => void): void {
  openSignInPrompt = open;
}

/** Lets a screen offer actions that need an account to guests, who are then asked to sign in. */
export function useGuestGuard({ actionContext, promptTitle, promptDescription }: GuestGuardOptions = {}) {
  const { isAuthenticated, isGuestMode, authStatus, retryAuth } = useAuth();

  const prompt = (context: string | undefined) =>
    openSignInPrompt({
      actionContext: context,
      ...(promptTitle !== undefined && { title: promptTitle }),
      ...(promptDescription !== undefined && { description: promptDescription }),
    });

  return {
    canAct: isAuthenticated,
    isGuestMode,
    /** The action itself, but for a guest: that opens the prompt. Somebody whose profile still loads may act. */
    guardAction:
      <Args extends unknown[], Result>(action: (...args: Args) => Result) =>
      (...args: Args): Result | undefined => {
        if (isAuthenticated || !isGuestMode) return action(...args);
        prompt(actionContext);
        return undefined;
      },
    /** True for somebody whose profile is there. A guest gets the prompt; anybody else is told to wait. */
    requireAuth(context?: string): boolean {
      if (!isAuthenticated && isGuestMode) prompt(context ?? actionContext);
      else if (authStatus === 'checking') {
        toasts.info(translate('cashback.notReady', 'Nuvra is still getting ready.'));
      } else if (authStatus === 'error') {
        // Nobody waits for a profile that is no longer being loaded.
        void retryAuth();
        toasts.error(
          translate('account.unavailable', 'Your profile could not be loaded. You are still signed in.'),
        );
      }
      return isAuthenticated;
    },
  };
}
