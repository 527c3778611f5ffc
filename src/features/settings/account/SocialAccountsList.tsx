import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useSeasonXpForAction } from '@/features/rewards/xpHint/useSeasonXpForAction';
import { XpEarnHint } from '@/features/rewards/xpHint/XpEarnHint';
import { XSignInIcon } from '@/features/signIn/socialButton/SocialIcons';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { SocialAccountRow, type SocialAccountRowProps } from './SocialAccountRow';

interface SocialAccountsListProps {
  xAccount?: object | null;
  discordAccount?: object | null;
  telegramAccount?: object | null;
  xDisplayName?: string;
  discordDisplayName?: string;
  telegramDisplayName?: string;
  isLinkingX?: boolean;
  isLinkingDiscord?: boolean;
  isLinkingTelegram?: boolean;
  onConnectX: () => void;
  onConnectDiscord: () => void;
  onConnectTelegram?: () => void;
  showTelegram?: boolean;
  testID?: string;
  testIDPrefix?: string;
}

const ICON = 18;

/** The accounts elsewhere that somebody has linked, or can link. */
export function SocialAccountsList({
  xAccount,
  discordAccount,
  telegramAccount,
  xDisplayName,
  discordDisplayName,
  telegramDisplayName,
  isLinkingX = false,
  isLinkingDiscord = false,
  isLinkingTelegram = false,
  onConnectX,
  onConnectDiscord,
  onConnectTelegram,
  showTelegram = false,
  testID,
  testIDPrefix = 'settings.social-account',
}: SocialAccountsListProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const earnedXp = useSeasonXpForAction('x_link');
  const rows: Omit<SocialAccountRowProps, 'testIDPrefix'>[] = [
    {
      id: 'x',
      label: t('settings.social.platformX', 'X'),
      icon: <XSignInIcon size={ICON} color={colors.primary} />,
      connectedName: xAccount ? xDisplayName || t('settings.social.xFallback', 'your X account') : undefined,
      isLinking: isLinkingX,
      onConnect: onConnectX,
      showDivider: true,
      xpHint: <XpEarnHint xp={earnedXp} testID={`${testIDPrefix}.x.xp-hint`} />,
    },
    {
      id: 'discord',
      label: t('settings.social.platformDiscord', 'Discord'),
      icon: <NativeIcon name="logo-discord" size={ICON} color={colors.primary} />,
      connectedName: discordAccount
        ? discordDisplayName || t('settings.social.discordFallback', 'your Discord account')
        : undefined,
      isLinking: isLinkingDiscord,
      onConnect: onConnectDiscord,
      showDivider: showTelegram,
    },
  ];
  if (showTelegram && onConnectTelegram) {
    rows.push({
      id: 'telegram',
      label: t('settings.social.connectTelegram', 'Telegram'),
      icon: <NativeIcon name="send" family="MaterialCommunityIcons" size={ICON} color={colors.primary} />,
      connectedName: telegramAccount
        ? telegramDisplayName || t('settings.social.telegramFallback', 'Linked')
        : undefined,
      isNameless: !telegramDisplayName,
      isLinking: isLinkingTelegram,
      onConnect: onConnectTelegram,
      showDivider: false,
    });
  }
  return (
    <View style={styles.list} testID={testID}>
      {rows.map((row) => (
        <SocialAccountRow key={row.id} {...row} testIDPrefix={testIDPrefix} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  list: {
    overflow: 'hidden',
    borderRadius: theme.layout.groupRadius,
    backgroundColor: theme.semanticColors.surface.group,
  },
}));
