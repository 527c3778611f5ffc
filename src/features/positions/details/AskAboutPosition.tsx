import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { openAsk } from '@/features/assistant/entry/openAsk';
import {
  canAttachPredictionPositionToAsk,
  createPredictionPositionAskEntry,
} from '@/features/assistant/entry/privateContext';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { DetailRow } from './DetailRow';
import { leavePositionSheet, type PositionDetailsSheetPayload } from './positionSheet';

/** Whether the assistant can be asked about the position. */
export function useCanAskAbout(
  position: PredictionPosition,
  accountId: PositionDetailsSheetPayload['accountId'],
): boolean {
  const isOn = useFeatureFlag('askNuvra');
  return isOn && canAttachPredictionPositionToAsk(position, accountId);
}

/** Leaves the sheet for the assistant. Its address holds only a token, which works once. */
export function AskAboutPosition({
  position,
  accountId,
}: Pick<PositionDetailsSheetPayload, 'position' | 'accountId'>) {
  const { t } = useTranslation();
  function ask(): void {
    const entry = createPredictionPositionAskEntry(position, accountId);
    if (!entry) return;
    haptics.select();
    leavePositionSheet(() => openAsk(entry));
  }
  return (
    <DetailRow
      icon="sparkles-outline"
      label={t('positions.sheet.ask', 'Ask Nuvra')}
      onPress={ask}
      chevron
      testID="position-sheet.ask"
    />
  );
}
