import { closeActionModalRoute } from '@/features/trade/closeActionModalRoute';
import { inputActionModalStyles } from '@/features/trade/modal/InputActionModal';
import {
  clearPredictionSellInputActionPayload,
  usePredictionSellInputActionPayload,
} from '@/features/trade/predictionSell';
import { PredictionSellInputActionModal } from '@/features/trade/sell/PredictionSellInputActionModal';
import { useTranslation } from '@/ui/language';
import { ActionModalExpiredState, useRouteModal } from './actionModalRoute';

/** Selling the position that was pressed. */
export function PredictionSellInputActionRoute() {
  const { t } = useTranslation();
  const modalId = useRouteModal(clearPredictionSellInputActionPayload);
  const payload = usePredictionSellInputActionPayload(modalId);
  return payload ? (
    <PredictionSellInputActionModal key={modalId} {...payload} closeSurface={() => closeActionModalRoute()} />
  ) : (
    <ActionModalExpiredState
      title={t('trade.sell.expired.title', 'This sell modal expired')}
      message={t('trade.sell.expired.message', 'Reopen the sell action to continue.')}
      style={inputActionModalStyles.missingState}
    />
  );
}
