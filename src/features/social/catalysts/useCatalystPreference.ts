import { trackSocialCatalystPreferenceChanged } from '@/core/analytics';
import { useAuth } from '@/core/auth/AuthProvider';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { getSocialCatalystPreferenceScope, useSocialCatalystPreferencesStore } from './catalystPreferences';

/** What the viewer wants to see of the catalysts, and how they say so. */
export function useCatalystPreference() {
  const isOffered = useFeatureFlag('socialCatalysts');
  const scope = getSocialCatalystPreferenceScope(useAuth().user?.id);
  const { preferences, setEnabled, hideCatalyst } = useSocialCatalystPreferencesStore();
  const { enabled = true, hiddenIds = [] } = preferences[scope] ?? {};
  return {
    /** The backend offers them at all. */
    isOffered,
    isEnabled: enabled,
    hiddenIds,
    setEnabled(next: boolean) {
      void trackSocialCatalystPreferenceChanged({ action: next ? 'enable' : 'disable' });
      setEnabled(scope, next);
    },
    hide(catalystId: string) {
      void trackSocialCatalystPreferenceChanged({ action: 'hide' });
      hideCatalyst(scope, catalystId);
    },
  };
}
