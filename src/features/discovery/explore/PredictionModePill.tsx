import { useTranslation } from '@/ui/language';
import { ModePill, type ModePillProps } from '@/ui/menu/ModePill';
import { usePredictionDiscoveryModeStore } from './discoveryModeStore';
import { getPredictionModeLabel } from './exploreModes';

type PredictionModePillProps = Pick<ModePillProps<string>, 'onSavedPress' | 'savedCount' | 'loadsMenu'>;

/** Names the feed on screen, and offers the others and what was saved. Draws nothing while there is no feed. */
export function PredictionModePill(props: PredictionModePillProps) {
  const { t } = useTranslation();
  const { modes, activeSlug, personalized, onSelect } = usePredictionDiscoveryModeStore();
  if (modes.length === 0) return null;
  const active = modes.find(({ slug }) => slug === activeSlug);
  return (
    <ModePill
      {...props}
      label={active && getPredictionModeLabel(active, t)}
      modes={modes.map((mode) => ({ id: mode.slug, title: getPredictionModeLabel(mode, t) ?? mode.label }))}
      activeMode={activeSlug}
      onSelect={onSelect}
      showDot={personalized}
      testID="prediction.explore.modePill"
    />
  );
}
