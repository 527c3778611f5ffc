import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NuvraLogo } from '@/ui/brand/NuvraLogo';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';

interface ReferralWelcomeProps {
  subtitle: string;
  testID?: string;
}

/** Greets whoever follows an invite link, for the moment until they are led home. */
export function ReferralWelcome({ subtitle, testID }: ReferralWelcomeProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <ScreenWrapper testID={testID}>
      <View style={styles.page}>
        <NuvraLogo variant="icon" size="md" style={styles.logo} imageStyle={LOGO} />
        <Text variant="title" align="center" accessibilityRole="header">
          {t('referrals.link.welcome', 'Welcome to Nuvra')}
        </Text>
        <Text variant="body" color="secondary" align="center">
          {subtitle}
        </Text>
        <View style={styles.badge}>
          <Text variant="bodySmall" fontWeight="semiBold" align="center" style={styles.promise}>
            {t('referrals.link.promise', 'Earn cashback as you trade')}
          </Text>
        </View>
      </View>
      <View style={styles.progress}>
        <ActivityIndicator size="small" color={colors.tertiaryText} />
      </View>
    </ScreenWrapper>
  );
}

const LOGO = { width: 80, height: 80 } as const;

const styles = StyleSheet.create((theme) => ({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.lg,
    paddingHorizontal: theme.spacing.xxxl,
  },
  logo: LOGO,
  badge: {
    paddingHorizontal: theme.spacing.lg,
    paddingVertical: theme.spacing.sm,
    borderWidth: theme.border.width,
    borderColor: theme.colors.primary,
    borderRadius: theme.radius.full,
  },
  promise: { color: theme.colors.primary },
  progress: { alignItems: 'center', paddingBottom: theme.spacing.xxxl },
}));
