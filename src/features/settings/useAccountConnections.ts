import { setStringAsync } from 'expo-clipboard';
import { formatChain } from '@/core/assets/formatters/addresses';
import type { UserProfile } from '@/core/auth/authStore';
import { messageOf } from '@/core/errorMessage';
import { showErrorToast, showInfoToast, showSuccessToast } from '@/ui/feedback/showToast';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { readAccountConnections } from './accountConnections';
import { useDiscordLink } from './links/useDiscordLink';
import { useTelegramLink } from './links/useTelegramLink';
import { useXLink } from './links/useXLink';

/** The wallets and linked accounts of a profile, with what can be done about them. */
export function useAccountConnections(user: UserProfile | null | undefined) {
  const { t } = useTranslation();
  const { linkDiscord, isLinking: isLinkingDiscord } = useDiscordLink();
  const { linkX, isLinking: isLinkingX } = useXLink();
  const { linkTelegram, isLinking: isLinkingTelegram } = useTelegramLink();

  async function handleLinkDiscord(): Promise<void> {
    try {
      const account = await linkDiscord();
      if (!account) return;
      const name = account.globalName || account.username;
      showSuccessToast(
        name
          ? t('settings.social.discordConnectedAs', 'Discord connected as {{name}}', { name })
          : t('settings.social.discordConnected', 'Discord connected'),
      );
    } catch (error) {
      const fallback = t('settings.social.discordLinkFailed', 'Discord could not be connected. Try again.');
      showErrorToast(messageOf(error) ?? fallback);
    }
  }

  async function handleLinkX(): Promise<void> {
    try {
      const account = await linkX();
      if (!account) return;
      const name = account.name || (account.username && `@${account.username}`);
      showSuccessToast(
        name
          ? t('settings.social.xConnectedAs', 'X connected as {{name}}', { name })
          : t('settings.social.xConnected', 'X connected'),
      );
    } catch (error) {
      showErrorToast(
        messageOf(error) ?? t('settings.social.xLinkFailed', 'X could not be connected. Try again.'),
      );
    }
  }

  async function handleLinkTelegram(): Promise<void> {
    try {
      if (!(await linkTelegram())) return;
      showInfoToast(t('settings.social.telegramOpened', 'Finish connecting in Telegram, then come back.'));
    } catch (error) {
      const fallback = t('settings.social.telegramLinkFailed', 'Telegram could not be connected. Try again.');
      showErrorToast(messageOf(error) ?? fallback);
    }
  }

  async function copyAddress(address: string, chain: string): Promise<void> {
    if (!address) return;
    const isCopied = await setStringAsync(address).catch(() => false);
    if (!isCopied) {
      showErrorToast(t('settings.toasts.addressNotCopied', 'The address could not be copied'));
      return;
    }
    haptics.success();
    showInfoToast(
      t('settings.toasts.addressCopied', '{{chain}} address copied', {
        chain: formatChain(chain, { uppercase: true }),
      }),
      // The next address stands right below.
      { overlaps: true },
    );
  }

  return {
    ...readAccountConnections(user),
    isLinkingDiscord,
    isLinkingX,
    isLinkingTelegram,
    handleLinkDiscord,
    handleLinkX,
    handleLinkTelegram,
    copyAddress,
  };
}
