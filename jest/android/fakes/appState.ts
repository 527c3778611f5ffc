import { AppState, type AppStateStatus } from 'react-native';

// React Native's own mock never tells of a change.
const listeners = new Set<(state: AppStateStatus) => void>();
Object.assign(AppState, {
  currentState: 'active',
  addEventListener(event: string, listener: (state: AppStateStatus) => void) {
    if (event === 'change') listeners.add(listener);
    return { remove: () => listeners.delete(listener) };
  },
});

export function changeAppState(currentState: AppStateStatus): void {
  Object.assign(AppState, { currentState });
  for (const listener of [...listeners]) listener(currentState);
}

/** The person goes to another app and comes back. */
export async function leaveAndReturn(): Promise<void> {
  for (const currentState of ['background', 'active'] as const) {
    changeAppState(currentState);
    await new Promise((resolve) => setTimeout(resolve));
  }
}
