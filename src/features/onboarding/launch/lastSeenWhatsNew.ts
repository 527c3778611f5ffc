import { useSyncExternalStore } from 'react';
import { deviceHome } from '@/core/stores/homes';
import { createListeners } from '@/platform/listeners';

// The announcement that this device has shown last, whoever was signed in.
const KEY = 'whats-new:lastSeenId';

interface LastSeenWhatsNew {
  id: string | null;
  /** Until then nobody knows what was shown. */
  isLoaded: boolean;
}

let snapshot: LastSeenWhatsNew = { id: null, isLoaded: false };
let isLoading = false;
const listeners = createListeners();

function publish(id: string | null): void {
  snapshot = { id, isLoaded: true };
  listeners.emit();
}

export const getLastSeenWhatsNewId = (): Promise<string | null> =>
  deviceHome.async.getItem(KEY).catch(() => null);

async function load(): Promise<void> {
  if (snapshot.isLoaded || isLoading) return;
  isLoading = true;
  const id = await getLastSeenWhatsNewId();
  isLoading = false;
  // What was shown meanwhile is newer than what was stored.
  if (!snapshot.isLoaded) publish(id);
}

/** Never fails: what can't be stored holds until the app ends. */
export async function setLastSeenWhatsNewId(id: string): Promise<void> {
  publish(id);
  await deviceHome.async.setItem(KEY, id).catch(() => undefined);
}

function subscribe(listener: () => void): () => void {
  const unsubscribe = listeners.subscribe(listener);
  void load();
  return unsubscribe;
}

export const useLastSeenWhatsNew = (): LastSeenWhatsNew => useSyncExternalStore(subscribe, () => snapshot);
