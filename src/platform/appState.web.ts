export type AppStateName = 'active' | 'background' | 'inactive';

export function getAppState(): AppStateName {
  return document.visibilityState === 'hidden' ? 'background' : 'active';
}

/** Reports every change, not the present state. */
export function subscribeToAppState(listener: (state: AppStateName) => void): () => void {
  const tell = () => listener(getAppState());
  document.addEventListener('visibilitychange', tell);
  return () => document.removeEventListener('visibilitychange', tell);
}

/** Browsers start the app only for somebody who sees it. */
export const whenUnlocked = async (): Promise<void> => undefined;
