import { setStringAsync } from 'expo-clipboard';
import { Share } from 'react-native';
import { toasts } from '@/core/toasts';
import { generateShareLink } from '@/frame/routes/shareRoutes';
import { hasShareSheet } from '@/platform/shareSheet';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';

const isClosed = (error: unknown) => error instanceof Error && error.name === 'AbortError';

/** Offers somebody's invite link to the phone's other apps; where nothing can take it, it is copied. */
export async function shareInvite(code: string): Promise<void> {
  if (!code) return;
  const link = generateShareLink({ type: 'invite', code });
  haptics.success();
  try {
    if (hasShareSheet()) {
      const message = t('creator.referrals.shareMessage', 'Join me on Nuvra: {{link}}', { link });
      await Share.share({ message, url: link });
    } else if (await setStringAsync(link)) {
      toasts.success(t('creator.referrals.linkCopied', 'Invite link copied'));
    } else {
      throw new Error('The clipboard refused the link');
    }
  } catch (error) {
    // Browsers take a sheet that was closed for a failure.
    if (isClosed(error)) return;
    toasts.error(t('creator.referrals.shareFailed', 'Could not share your link'));
  }
}
