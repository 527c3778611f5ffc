import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useSeasonXpForAction } from '@/features/rewards/xpHint/useSeasonXpForAction';
import { XpEarnHint } from '@/features/rewards/xpHint/XpEarnHint';
import type { LinkedXAccount } from '@/features/settings/links/useXLink';
import { XSignInIcon } from '@/features/signIn/socialButton/SocialIcons';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { useTranslation } from '@/ui/language';
import { GradientAvatar } from '@/ui/people/GradientAvatar';
import { Text } from '@/ui/text/Text';

interface XAccountCardProps {
  account: LinkedXAccount | null;
  isConnecting: boolean;
  disabled: boolean;
  onConnect: () => void;
}

/** The X account that is connected, or the way to connect one. */
export function XAccountCard({ account, isConnecting, disabled, onConnect }: XAccountCardProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const earnedXp = useSeasonXpForAction('x_link');
  if (!account) {
    return (
      <Surface padding="standard" style={styles.card}>
        <View style={styles.row}>
          <XSignInIcon size={20} color={colors.typography} />
          <Text variant="body" style={styles.text}>
            {t('wallet.profileSetup.xOffer', 'Connect X to show that it’s you')}
          </Text>
          <XpEarnHint xp={earnedXp} testID="profileSetup.xp-hint" />
        </View>
        <Button
          variant="secondary"
          loading={isConnecting}
          disabled={disabled}
          onPress={onConnect}
          testID="profileSetup.connectX"
        >
          {t('wallet.profileSetup.connectX', 'Connect X')}
        </Button>
      </Surface>
    );
  }
  const { name, username } = account;
  const handle = username ? `@${username}` : '';
  return (
    <Surface padding="standard" style={styles.row} testID="profileSetup.connected">
      <GradientAvatar token={username ?? name ?? 'x'} initials={name ?? username ?? undefined} size={40} />
      <View style={styles.text} aria-live="polite">
        <Text variant="body" fontWeight="semiBold" numberOfLines={1}>
          {name || handle || 'X'}
        </Text>
        <Text variant="caption" color="secondary" numberOfLines={1}>
          {name && handle
            ? t('wallet.profileSetup.connectedAs', '{{handle}} · connected', { handle })
            : t('wallet.profileSetup.connected', 'Connected')}
        </Text>
      </View>
      <NativeIcon name="checkmark-circle" size={22} color={colors.success} />
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { gap: theme.spacing.lg },
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  text: { flex: 1 },
}));
