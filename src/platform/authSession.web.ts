import type { AuthSessionResult } from './authSession';
import { receiveFromOtherTabs } from './browserTabs';
import { createAppLink } from './links';

/** Closes itself, once it has told its address to the app's other tabs. */
const RETURN_PAGE = '/auth-return.html';
/** Named in that page, too. */
const CHANNEL = 'nuvra.auth-return';
/** The window closes right after its answer: whoever is back without one by then has given up. */
const ANSWER_MS = 1500;

export const getAuthReturnAddress = (): string => createAppLink(RETURN_PAGE);

/**
 * Opens a window. The app's page is isolated, so the two can't reach each other: the answer comes between tabs, and
 * that the window was closed only shows by the person being back.
 */
export function openAuthSession(url: string): Promise<AuthSessionResult> {
  return new Promise((resolve) => {
    let giveUp: ReturnType<typeof setTimeout> | undefined;
    const end = (result: AuthSessionResult) => {
      clearTimeout(giveUp);
      stopReceiving();
      window.removeEventListener('focus', comeBack);
      window.removeEventListener('blur', leaveAgain);
      resolve(result);
    };
    const comeBack = () => {
      clearTimeout(giveUp);
      giveUp = setTimeout(() => end({ type: 'dismissed' }), ANSWER_MS);
    };
    const leaveAgain = () => clearTimeout(giveUp);
    const stopReceiving = receiveFromOtherTabs(CHANNEL, (answer) => {
      if (answer.startsWith(getAuthReturnAddress())) end({ type: 'answered', url: answer });
    });
    window.addEventListener('focus', comeBack);
    window.addEventListener('blur', leaveAgain);
    if (!window.open(url, '_blank', 'popup,width=480,height=720')) end({ type: 'failed' });
  });
}
