import { AppState } from 'react-native';

export type AppStateName = 'active' | 'background' | 'inactive';

export function getAppState(): AppStateName {
  return toName(AppState.currentState);
}

/** Reports every change, not the present state. */
export function subscribeToAppState(listener: (state: AppStateName) => void): () => void {
  const subscription = AppState.addEventListener('change', (status) => listener(toName(status)));
  return () => subscription.remove();
}

function toName(status: string | null | undefined): AppStateName {
  if (status === 'background' || status === 'inactive') return status;
  // While starting, the phone may not know yet; an app that starts is about to be seen.
  return 'active';
}
