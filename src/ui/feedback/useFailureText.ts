import { useTranslation } from '@/ui/language';
import { useIsOnline } from './useIsOnline';

/** Why something could not be read: `message`, unless the phone has no network. */
export function useFailureText(message: string): string {
  const { t } = useTranslation();
  return useIsOnline() ? message : t('prediction.discovery.empty.offlineTitle', 'You’re offline');
}
