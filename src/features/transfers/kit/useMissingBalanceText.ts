import { useIsOnline } from '@/ui/feedback/useIsOnline';
import { useTranslation } from '@/ui/language';

/** What stands in the place of a balance that is not known. One that could not be read is tried again by itself. */
export function useMissingBalanceText(hasFailed: boolean): string {
  const { t } = useTranslation();
  const isOnline = useIsOnline();
  if (!isOnline) return t('prediction.discovery.empty.offlineTitle', 'You’re offline');
  return hasFailed
    ? t('accountTransfer.balanceUnknown', 'Balance unavailable')
    : t('withdraw.checkingBalance', 'Checking your balance…');
}
