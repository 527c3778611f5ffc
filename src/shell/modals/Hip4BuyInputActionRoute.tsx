import { Hip4BuyInputActionModal } from '@/features/hip4/trade/Hip4BuyInputActionModal';
import { closeActionModalRoute } from '@/features/trade/closeActionModalRoute';
import { clearHip4BuyInputActionPayload, useHip4BuyInputActionPayload } from '@/features/trade/hip4Buy';
import { inputActionModalStyles } from '@/features/trade/modal/InputActionModal';
import { useTranslation } from '@/ui/language';
import { ActionModalExpiredState, useRouteModal } from './actionModalRoute';

/** Buying or selling one side of a Hyperliquid outcome. */
export function Hip4BuyInputActionRoute() {
  const { t } = useTranslation();
  const payload = useHip4BuyInputActionPayload(useRouteModal(clearHip4BuyInputActionPayload));
  return payload ? (
    <Hip4BuyInputActionModal {...payload} closeSurface={() => closeActionModalRoute()} />
  ) : (
    <ActionModalExpiredState
      title={t('hip4.trade.expired.title', 'This HIP-4 trade modal expired')}
      message={t('hip4.trade.expired.message', 'Reopen the market to continue.')}
      style={inputActionModalStyles.missingState}
    />
  );
}
