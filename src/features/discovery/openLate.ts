import { showErrorToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import type { Late } from '@/ui/late';

/** Opens a modal that is not loaded with the app. One that can't be fetched says so, and takes nothing else down. */
export function openLate(modal: Late<unknown>, open: () => void): void {
  const fail = () => showErrorToast(t('common.openFailed', 'That didn’t open. Check your connection.'));
  modal.load().then(open, fail);
}
