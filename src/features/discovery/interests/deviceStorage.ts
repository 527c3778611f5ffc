import type { StateStorage } from 'zustand/middleware';
import { captureHandledError } from '@/core/analytics';
import { fastStore } from '@/platform/storage';

/** Keeps a small store on the device. With a full device it lasts until the app ends. */
export const deviceStorage: StateStorage = {
  getItem: (name) => fastStore.getString(name) ?? null,
  setItem(name, text) {
    try {
      fastStore.set(name, text);
    } catch (error) {
      captureHandledError(error, { location: 'discovery.save', level: 'warning', deduplicate: true });
    }
  },
  removeItem: (name) => fastStore.remove(name),
};
