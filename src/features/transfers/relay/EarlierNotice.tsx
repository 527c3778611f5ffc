import { useTranslation } from '@/ui/language';
import { TransferNotice } from '../kit/TransferPieces';

/** For whoever has asked for the same once more: what they see is not a second transfer. */
export function EarlierNotice() {
  const { t } = useTranslation();
  return (
    <TransferNotice>
      {t('relay.earlier', 'This is your earlier transfer of the same amount. Nothing was sent again.')}
    </TransferNotice>
  );
}
