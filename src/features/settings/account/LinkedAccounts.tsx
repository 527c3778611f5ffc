import type { useSettings } from '../useSettings';
import { SocialAccountsList } from './SocialAccountsList';

interface LinkedAccountsProps {
  settings: ReturnType<typeof useSettings>;
  testID: string;
  testIDPrefix: string;
}

/** The accounts that the signed-in person has linked, or can link. */
export function LinkedAccounts({ settings, ...ids }: LinkedAccountsProps) {
  return (
    <SocialAccountsList
      {...ids}
      xAccount={settings.xAccount}
      discordAccount={settings.discordAccount}
      telegramAccount={settings.telegramAccount}
      xDisplayName={settings.xDisplayName}
      discordDisplayName={settings.discordDisplayName}
      telegramDisplayName={settings.telegramDisplayName}
      isLinkingX={settings.isLinkingX}
      isLinkingDiscord={settings.isLinkingDiscord}
      isLinkingTelegram={settings.isLinkingTelegram}
      onConnectX={settings.handleLinkX}
      onConnectDiscord={settings.handleLinkDiscord}
      onConnectTelegram={settings.handleLinkTelegram}
      showTelegram
    />
  );
}
