import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import type { MenuAction } from '@/ui/menu/menuActions';
import { usePredictionDiscoveryModeStore } from './discoveryModeStore';
import { getPredictionModeLabel } from './exploreModes';
import { ModePill } from './ModePill';

const SAVED = 'saved';

/** Names the feed on screen, and offers the others and what was saved. Draws nothing while there is no feed. */
export function PredictionModePill({
  onSavedPress,
  savedCount = 0,
  loadsMenu,
}: {
  onSavedPress?: () => void;
  savedCount?: number;
  loadsMenu?: boolean;
}) {
  const { t } = useTranslation();
  const { modes, activeSlug, personalized, onSelect } = usePredictionDiscoveryModeStore();
  if (modes.length === 0) return null;

  const active = modes.find(({ slug }) => slug === activeSlug);
  const label =
    (active && getPredictionModeLabel(active, t)) ??
    t('prediction.discovery.home.navigation.browse', 'Browse');
  const actions: MenuAction[] = modes.map((mode) => ({
    id: mode.slug,
    title: getPredictionModeLabel(mode, t) ?? mode.label,
    state: mode === active ? 'on' : 'off',
  }));
  if (onSavedPress) {
    const saved = t('prediction.watchlist.title', 'Watchlist');
    const title = savedCount > 0 ? `${saved} (${savedCount})` : saved;
    actions.push({ id: SAVED, title, image: 'bookmark', state: 'off' });
  }

  const choose = (id: string) => {
    if (id === SAVED) {
      onSavedPress?.();
      return;
    }
    if (id === activeSlug || !modes.some(({ slug }) => slug === id)) return;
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
      showDot={personalized}
      accessibilityLabel={`${label}, ${change}`}
      loadsMenu={loadsMenu}
      testID="prediction.explore.modePill"
    />
  );
}
