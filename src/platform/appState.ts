import { AppState, Platform } from 'react-native';

export type AppStateName = 'active' | 'background' | 'inactive';

export function getAppState(): AppStateName {
  return toName(AppState.currentState);
}

/** Reports every change, not the present state. */
export function subscribeToAppState(listener: (state: AppStateName) => void): () => void {
  const subscription = AppState.addEventListener('change', (status) => listener(toName(status)));
  return () => subscription.remove();
}

/** Ends once the app is in front. */
export const whenInFront = () =>
  new Promise<void>((resolve) => {
    if (getAppState() === 'active') return resolve();
    const stop = subscribeToAppState((state) => {
      if (state !== 'active') return;
      stop();
      resolve();
    });
  });

/** iPhones also start the app by themselves, while they are locked and give out no secret. Ends once they are in use. */
export const whenUnlocked = async (): Promise<void> => {
  if (Platform.OS === 'ios') await whenInFront();
};

function toName(status: string | null | undefined): AppStateName {
  if (status === 'background' || status === 'inactive') return status;
  // While starting, the phone may not know yet; an app that starts is about to be seen.
  return 'active';
}
