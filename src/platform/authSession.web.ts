import type { AuthSessionResult } from './authSession';
import { receiveFromOtherTabs } from './browserTabs';
import { createAppLink, openLinkOnceKnown } from './links';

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
export function openAuthSession(asking: Promise<string | null>): Promise<AuthSessionResult> {
  return new Promise((resolve, reject) => {
    let isOver = false;
    let giveUp: ReturnType<typeof setTimeout> | undefined;
    const stop = () => {
      isOver = true;
      clearTimeout(giveUp);
      stopReceiving();
      window.removeEventListener('focus', comeBack);
      window.removeEventListener('blur', leaveAgain);
    };
    const end = (result: AuthSessionResult) => {
      stop();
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
    // Nobody waits any more for the answer of a page that comes after they have given up.
    const wanted = asking.then((url) => (isOver ? null : url));
    openLinkOnceKnown(wanted, 'popup,width=480,height=720')
      .then((isOpen) => isOpen || end({ type: 'failed' }))
      .catch((failure) => {
        stop();
        reject(failure);
      });
  });
}
