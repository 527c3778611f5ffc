import { ModePill } from '@/features/discovery/explore/ModePill';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import type { MenuAction } from '@/ui/menu/menuActions';
import {
  getSportsModeTitle,
  isSportsDiscoveryMode,
  SPORTS_DISCOVERY_MODES,
  useSportsDiscoveryModeStore,
} from './discoveryModeStore';

const SAVED = 'saved';

/** Names the page of the sports hub, and offers the others and what was saved. */
export function SportsModePill({
  onSavedPress,
  savedCount = 0,
}: {
  onSavedPress?: () => void;
  savedCount?: number;
}) {
  const { t } = useTranslation();
  const { activeMode, onSelect } = useSportsDiscoveryModeStore();
  const label = activeMode
    ? getSportsModeTitle(activeMode, t)
    : t('prediction.discovery.home.navigation.browse', 'Browse');
  const actions: MenuAction[] = SPORTS_DISCOVERY_MODES.map((mode) => ({
    id: mode,
    title: getSportsModeTitle(mode, t),
    state: mode === activeMode ? 'on' : 'off',
  }));
  if (onSavedPress) {
    const saved = t('prediction.watchlist.title', 'Watchlist');
    actions.push({
      id: SAVED,
      title: savedCount > 0 ? `${saved} (${savedCount})` : saved,
      image: 'bookmark',
    });
  }

  const choose = (id: string) => {
    if (id === SAVED) onSavedPress?.();
    if (!isSportsDiscoveryMode(id) || id === activeMode) return;
    haptics.select();
    onSelect?.(id);
  };
  const change = t('prediction.discovery.home.navigation.changeMode', 'Change feed');
  return (
    <ModePill
      label={label}
      menuTitle={t('prediction.discovery.home.navigation.modeMenuTitle', 'Show')}
      actions={actions}
      onSelect={choose}
      accessibilityLabel={`${label}, ${change}`}
      testID="sports.explore.modePill"
    />
  );
}
