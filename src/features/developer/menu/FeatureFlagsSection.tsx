import {
  FEATURE_FLAG_KEYS,
  type FeatureFlagKey,
  useDevFeatureFlagStore,
  useFeatureFlags,
} from '@/core/sdk/featureFlags';
import { MenuRow } from '@/features/settings/kit/MenuRow';
import { ToggleCard } from '@/features/settings/kit/ToggleCard';
import { CompactSection } from '@/ui/display/CompactSection';
import { showInfoToast } from '@/ui/feedback/showToast';
import { MenuRows } from './MenuRows';

const LABELS: Partial<Record<FeatureFlagKey, string>> = {
  crossVenuePredictionClusters: 'One question on several venues',
  askNuvra: 'Ask Nuvra',
  socialGuilds: 'Clans',
  socialCatalysts: 'Catalysts',
  socialMorningDigest: 'Morning digest',
  seasonXp: 'Season XP',
};

const onOrOff = (isOn: boolean) => (isOn ? 'on' : 'off');

/** What the backend has switched on, and what this device does instead. */
export function FeatureFlagsSection() {
  const { data: features } = useFeatureFlags();
  const { overrides, setOverride, clearAll } = useDevFeatureFlagStore();
  const count = Object.keys(overrides).length;
  const reset = () => {
    clearAll();
    showInfoToast('Feature flag overrides cleared');
  };
  return (
    <CompactSection
      title="Feature Flags"
      caption={count > 0 ? `${count} override(s) active` : 'Using server values'}
      testID="developer.flags"
    >
      {FEATURE_FLAG_KEYS.map((key) => {
        const server = features?.[key] ?? false;
        const override = overrides[key];
        const isOn = override ?? server;
        const isOverridden = override !== undefined;
        return (
          <ToggleCard
            key={key}
            title={LABELS[key] ?? key}
            subtitle={isOverridden ? `Overridden (server: ${onOrOff(server)})` : `Server: ${onOrOff(server)}`}
            icon={isOverridden ? 'swap-horizontal' : 'server-outline'}
            enabled={isOn}
            onToggle={() => setOverride(key, !isOn)}
            testID={`developer.flag.${key}`}
          />
        );
      })}
      {count > 0 && (
        <MenuRows>
          <MenuRow
            label="Reset all to server values"
            icon="refresh"
            onPress={reset}
            testID="developer.flags.reset"
          />
        </MenuRows>
      )}
    </CompactSection>
  );
}
