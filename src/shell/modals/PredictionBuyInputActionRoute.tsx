import { PredictionBuyInputActionModal } from '@/features/trade/buy/PredictionBuyInputActionModal';
import { closeActionModalRoute } from '@/features/trade/closeActionModalRoute';
import { inputActionModalStyles } from '@/features/trade/modal/InputActionModal';
import {
  clearPredictionBuyInputActionPayload,
  usePredictionBuyInputActionPayload,
} from '@/features/trade/predictionBuy';
import { useTranslation } from '@/ui/language';
import { ActionModalExpiredState, useRouteModal } from './actionModalRoute';

/** Buying the outcome that was pressed. */
export function PredictionBuyInputActionRoute() {
  const { t } = useTranslation();
  const payload = usePredictionBuyInputActionPayload(useRouteModal(clearPredictionBuyInputActionPayload));
  return payload ? (
    <PredictionBuyInputActionModal {...payload} closeSurface={() => closeActionModalRoute()} />
  ) : (
    <ActionModalExpiredState
      title={t('trade.buy.expired.title', 'This buy modal expired')}
      message={t('trade.buy.expired.message', 'Reopen the buy action to continue.')}
      style={inputActionModalStyles.missingState}
    />
  );
}
