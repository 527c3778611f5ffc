import * as v from 'valibot';
import { validValues } from '@/core/schemas';
import { createDeviceStore } from '@/core/stores/createStore';

export const MAX_HIDDEN_SOCIAL_CATALYSTS = 50;

const SocialCatalystPreference = v.object({
  /** Whether the viewer wants to see what moves the markets. */
  enabled: v.boolean(),
  /** The oldest first. */
  hiddenIds: v.array(v.string()),
});
export type SocialCatalystPreference = v.InferOutput<typeof SocialCatalystPreference>;

/** Whose preference it is: every account has its own, and all guests share one. */
export function getSocialCatalystPreferenceScope(userId?: string | number | null): string {
  const id = String(userId ?? '').trim();
  return id ? `user:${id}` : 'guest';
}

const copyOf = (preference?: SocialCatalystPreference): SocialCatalystPreference => ({
  enabled: preference?.enabled ?? true,
  hiddenIds: [...(preference?.hiddenIds ?? [])],
});

interface SocialCatalystPreferences {
  /** By scope. */
  preferences: Readonly<Record<string, SocialCatalystPreference>>;
  getPreference(scope: string): SocialCatalystPreference;
  setEnabled(scope: string, enabled: boolean): void;
  hideCatalyst(scope: string, catalystId: string): void;
  resetPreference(scope: string): void;
}

/** What people on this device want to see of the catalysts. */
export const useSocialCatalystPreferencesStore = createDeviceStore<SocialCatalystPreferences>(
  (set, get) => {
    const write = (scope: string, change: Partial<SocialCatalystPreference>) =>
      set(({ preferences }) => ({
        preferences: { ...preferences, [scope]: { ...copyOf(preferences[scope]), ...change } },
      }));
    return {
      preferences: {},
      getPreference: (scope) => copyOf(get().preferences[scope]),
      setEnabled: (scope, enabled) => write(scope, { enabled }),
      hideCatalyst(scope, catalystId) {
        const id = catalystId.trim();
        const { hiddenIds } = get().getPreference(scope);
        if (!id || hiddenIds.includes(id)) return;
        write(scope, { hiddenIds: [...hiddenIds, id].slice(-MAX_HIDDEN_SOCIAL_CATALYSTS) });
      },
      resetPreference: (scope) =>
        set(({ preferences: { [scope]: _, ...others } }) => ({ preferences: others })),
    };
  },
  {
    name: 'social-catalyst-preferences',
    version: 1,
    pick: ({ preferences }) => ({ preferences }),
    schema: v.object({ preferences: validValues(SocialCatalystPreference) }),
  },
);
