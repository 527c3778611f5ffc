import { type Href, router, useRouter } from 'expo-router';
import { DOUBLE_TAP_MS } from '@/ui/gestures/useIsJustShown';

/** One lock for the whole app: two screens can't both open something for one double tap. */
let isLocked = false;
let release: ReturnType<typeof setTimeout> | undefined;

/** The lock that most openers need: a double tap opens once. */
export { DOUBLE_TAP_MS };

function lockNavigation(): void {
  isLocked = true;
}

export function unlockNavigation(): void {
  clearTimeout(release);
  isLocked = false;
}

/** Runs what opens or leaves a screen, unless another did so within its own duration. */
export function runGuarded(lockDuration: number, navigate: () => unknown): void {
  if (isLocked) return;
  lockNavigation();
  clearTimeout(release);
  try {
    navigate();
  } catch {
    // A screen that can't be opened leaves the person where they are.
  }
  release = setTimeout(unlockNavigation, lockDuration);
}

/** Opens a screen over this one, once for a double tap. Many addresses are put together, so they are not checked here. */
export function openScreen(address: string | { pathname: string; params?: object }): void {
  runGuarded(DOUBLE_TAP_MS, () => router.push(address as Href));
}

/** Navigation that a double tap can't run twice. */
export function useSimpleNavigationGuard({ lockDuration = 1000 }: { lockDuration?: number } = {}) {
  const router = useRouter();
  const run = (navigate: () => unknown) => runGuarded(lockDuration, navigate);
  return {
    push: (href: Href) => run(() => router.push(href)),
    replace: (href: Href) => run(() => router.replace(href)),
    navigate: (href: Href) => run(() => router.navigate(href)),
    back: () => run(() => router.back()),
    /** The guarded form of a function of one's own. */
    withNavigationGuard:
      <Args extends unknown[]>(callback: (...args: Args) => unknown) =>
      (...args: Args): void =>
        run(() => callback(...args)),
    lockNavigation,
    unlockNavigation,
    isNavigating: () => isLocked,
  };
}
