import { useTranslation } from '@/ui/language';
import { ModePill, type ModePillProps } from '@/ui/menu/ModePill';
import {
  getSportsModeTitle,
  SPORTS_DISCOVERY_MODES,
  type SportsDiscoveryMode,
  useSportsDiscoveryModeStore,
} from './discoveryModeStore';

type SportsModePillProps = Pick<ModePillProps<SportsDiscoveryMode>, 'onSavedPress' | 'savedCount'>;

/** Names the page of the sports hub, and offers the others and what was saved. */
export function SportsModePill(props: SportsModePillProps) {
  const { t } = useTranslation();
  const { activeMode, onSelect } = useSportsDiscoveryModeStore();
  return (
    <ModePill
      {...props}
      label={activeMode ? getSportsModeTitle(activeMode, t) : undefined}
      modes={SPORTS_DISCOVERY_MODES.map((mode) => ({ id: mode, title: getSportsModeTitle(mode, t) }))}
      activeMode={activeMode}
      onSelect={onSelect}
      testID="sports.explore.modePill"
    />
  );
}
