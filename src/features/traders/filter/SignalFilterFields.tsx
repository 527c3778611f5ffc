import { useTranslation } from '@/ui/language';
import { ChipSection } from './ChipSection';
import {
  getActivityTypes,
  getAlphaScores,
  getAlphaSignals,
  getPositionSizes,
  getTimeRanges,
  getTraderTiers,
} from './signalOptions';
import { setDraftField, toggleDraftMember } from './signalsFilter';
import type { SignalsFilterState } from './useSignalsFilter';

/** Which signals the stream of trades shows. */
export function SignalFilterFields({ draft, edit }: Pick<SignalsFilterState, 'draft' | 'edit'>) {
  const { t } = useTranslation();
  return (
    <>
      <ChipSection
        title={t('sheets.signalsFilter.sections.activityTypes', 'Activity')}
        icon="fish"
        options={getActivityTypes(t)}
        chosen={draft.types}
        onPress={(type) => edit((latest) => toggleDraftMember(latest, 'types', type))}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.traderTier', 'Trader')}
        icon="account-group"
        options={getTraderTiers(t)}
        chosen={draft.traderTiers}
        onPress={(tier) => edit((latest) => toggleDraftMember(latest, 'traderTiers', tier))}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.timeRange', 'Time')}
        icon="clock-outline"
        options={getTimeRanges(t)}
        chosen={draft.timeRange}
        onPress={(range) => edit((latest) => setDraftField(latest, 'timeRange', range))}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.minSize', 'Position size')}
        icon="currency-usd"
        options={getPositionSizes(t)}
        chosen={draft.minPositionSize}
        onPress={(size) => edit((latest) => setDraftField(latest, 'minPositionSize', size))}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.alphaScore', 'Alpha score')}
        icon="lightning-bolt"
        look="alpha"
        options={getAlphaScores(t)}
        chosen={draft.minAlphaScore}
        onPress={(score) => edit((latest) => setDraftField(latest, 'minAlphaScore', score))}
      />
      <ChipSection
        title={t('sheets.signalsFilter.sections.alphaSignals', 'Alpha signals')}
        icon="star"
        look="alpha"
        options={getAlphaSignals(t)}
        chosen={draft.alphaSignals}
        onPress={(signal) => edit((latest) => toggleDraftMember(latest, 'alphaSignals', signal))}
      />
    </>
  );
}
