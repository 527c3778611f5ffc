import * as v from 'valibot';
import { onSignedOut } from '@/core/signOut';
import { createPersonStore } from '@/core/stores/createStore';
import { personHome } from '@/core/stores/homes';

interface GamificationPreferences {
  /** Check-ins go on, but no reward screen comes up for them. */
  dailyCheckInSilent: boolean;
  /** The choice has been read. Stays false when it can't be: then nobody knows what the person wants. */
  hasHydrated: boolean;
  setDailyCheckInSilent(dailyCheckInSilent: boolean): void;
  toggleDailyCheckInSilent(): void;
  setHasHydrated(hasHydrated: boolean): void;
}

const NAME = 'gamification-preferences';

export const useGamificationPreferencesStore = createPersonStore<GamificationPreferences>(
  (set) => ({
    dailyCheckInSilent: false,
    hasHydrated: false,
    setDailyCheckInSilent: (dailyCheckInSilent) => set({ dailyCheckInSilent }),
    toggleDailyCheckInSilent: () =>
      set(({ dailyCheckInSilent }) => ({ dailyCheckInSilent: !dailyCheckInSilent })),
    setHasHydrated: (hasHydrated) => set({ hasHydrated }),
  }),
  {
    name: NAME,
    storage: 'async',
    pick: ({ dailyCheckInSilent }) => ({ dailyCheckInSilent }),
    schema: v.object({ dailyCheckInSilent: v.boolean() }),
  },
);

const markHydrated = () => useGamificationPreferencesStore.getState().setHasHydrated(true);

/** The store takes a record that it can't read for none. Asked directly, the device says which of the two it is. */
async function followHydration(): Promise<void> {
  const { persist } = useGamificationPreferencesStore;
  const isReadable = await personHome.async.getItem(NAME).then(
    () => true,
    () => false,
  );
  if (!isReadable) return;
  if (persist.hasHydrated()) markHydrated();
  else persist.onFinishHydration(markHydrated);
}
void followHydration();

// The next person has made no choice yet, and that is known.
onSignedOut('silent check-ins', markHydrated);
