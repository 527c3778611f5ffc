import { closeActionModalRoute } from '@/features/trade/closeActionModalRoute';
import { clearInputActionModal, useInputActionModalConfig } from '@/features/trade/inputActionModals';
import { InputActionModal, inputActionModalStyles } from '@/features/trade/modal/InputActionModal';
import { useTranslation } from '@/ui/language';
import { ActionModalExpiredState, useRouteModal } from './actionModalRoute';

/** An amount modal that some screen has described. */
export function InputActionModalRoute() {
  const { t } = useTranslation();
  const config = useInputActionModalConfig(useRouteModal(clearInputActionModal));
  return config ? (
    <InputActionModal
      {...config}
      onClose={() => {
        config.onClose?.();
        closeActionModalRoute();
      }}
    />
  ) : (
    <ActionModalExpiredState
      title={t('trade.expired.title', 'This trade modal expired')}
      message={t('trade.expired.message', 'Reopen the buy or sell action to continue.')}
      style={inputActionModalStyles.missingState}
    />
  );
}
