import { setStringAsync } from 'expo-clipboard';
import { Share } from 'react-native';
import { toasts } from '@/core/toasts';
import { generateShareLink, type ShareRoute } from '@/frame/routes/shareRoutes';
import { hasShareSheet, shareText } from '@/platform/shareSheet';
import { t } from '@/ui/language';

/**
 * Offers a link to the phone's other apps; where nothing can, it is copied. It was shared only when the answer says so.
 */
export async function shareLink(title: string, route: ShareRoute): Promise<{ action: string }> {
  const link = generateShareLink(route);
  if (hasShareSheet()) return shareText({ title, message: `${title}\n${link}` });
  const isCopied = await setStringAsync(link).catch(() => false);
  if (isCopied) toasts.success(t('share.linkCopied', 'Link copied'));
  else toasts.error(t('share.linkNotCopied', 'The link couldn’t be copied'));
  return { action: Share.dismissedAction };
}
