import { onlineManager } from '@tanstack/react-query';

/**
 * Takes the network away, or gives it back. It is back after the test in any case. The sheet that tells people of it
 * stays away, so that the screen below it can be looked at.
 */
export function setOnline(isOnline: boolean): void {
  Object.defineProperty(navigator, 'onLine', { configurable: true, value: isOnline });
  onlineManager.setOnline(isOnline);
}

afterEach(() => {
  if (!navigator.onLine) setOnline(true);
});
