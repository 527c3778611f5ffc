/** Import this first: it notes every store that the app keeps on the device, as it is made. */
import type { StoreApi } from 'zustand';

interface SavedStore extends StoreApi<unknown> {
  persist?: { rehydrate(): void | Promise<void> };
}

const stores: SavedStore[] = [];

type Make = (...args: unknown[]) => SavedStore;
const noting =
  (make: Make): Make =>
  (...args) => {
    const store = make(...args);
    stores.push(store);
    return store;
  };

jest.doMock('@/core/stores/createStore', () => {
  const actual = jest.requireActual('@/core/stores/createStore');
  return {
    createDeviceStore: noting(actual.createDeviceStore),
    createPersonStore: noting(actual.createPersonStore),
  };
});

export function emptyStores(): void {
  for (const store of stores) store.setState(store.getInitialState(), true);
}

/** As a start of the app does. */
export async function readStores(): Promise<void> {
  await Promise.all(stores.map((store) => store.persist?.rehydrate()));
}
