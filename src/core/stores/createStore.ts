import * as v from 'valibot';
import { create, type StateCreator } from 'zustand';
import { createJSONStorage, persist, type StateStorage } from 'zustand/middleware';
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { onSignedOut } from '@/core/signOut';
import { deviceHome, type Home, personHome } from './homes';

/** How a store is saved between starts. */
export interface SaveOptions<State> {
  /** The storage key. */
  name: string;
  version?: number;
  /** "fast" is read before the first render; "async" arrives a moment later. Default: "fast". */
  storage?: keyof Home;
  /** The fields to save. */
  pick(state: State): Partial<State>;
  /** Reads them back. A record that does not fit is dropped. */
  schema: v.GenericSchema<unknown, Partial<State>>;
}

/** A store that stays on the device whoever signs in or out. */
export function createDeviceStore<State>(initial: StateCreator<State>, saved: SaveOptions<NoInfer<State>>) {
  return createSavedStore(initial, saved, deviceHome);
}

let personStores = 0;

/** A store that is back at its initial state after every sign-out. Without `saved` it lives in memory only. */
export function createPersonStore<State>(initial: StateCreator<State>, saved?: SaveOptions<NoInfer<State>>) {
  const store = saved ? createSavedStore(initial, saved, personHome) : create<State>()(initial);
  personStores += 1;
  onSignedOut(saved?.name ?? `store ${personStores}`, () => store.setState(store.getInitialState(), true));
  return store;
}

function createSavedStore<State>(initial: StateCreator<State>, saved: SaveOptions<State>, home: Home) {
  return create<State>()(
    persist(initial, {
      name: saved.name,
      version: saved.version ?? 0,
      storage: createJSONStorage(() => reportFailedSaves(home[saved.storage ?? 'fast'])),
      partialize: saved.pick,
      merge(stored, current) {
        const read = v.safeParse(saved.schema, stored);
        return read.success ? { ...current, ...read.output } : current;
      },
    }),
  );
}

/** A full device breaks no button: what is new then lasts until the app ends. */
function reportFailedSaves(storage: Home[keyof Home]): StateStorage {
  return {
    ...storage,
    async setItem(name, text) {
      try {
        await storage.setItem(name, text);
      } catch (error) {
        captureHandledError(error, { location: `${name}.save`, level: 'warning', deduplicate: true });
      }
    },
  };
}
