import { ActivityIndicator, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { env } from '@/core/sdk/environment';
import { EmailLoginPanel } from '@/features/signIn/EmailLoginPanel';
import { goBack } from '@/frame/goBack';
import { openLink } from '@/platform/links';
import { NuvraMark } from '@/ui/brand/NuvraMark';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { KeyboardRoom } from '@/ui/layout/KeyboardRoom';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { beginSettingUp } from './settingUp';
import { useSettingUp } from './useSettingUp';

/** The way in with a code that comes by e-mail. */
export function EmailLoginScreen() {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isSettingUp = useSettingUp();
  return (
    <ScreenWrapper testID="signIn">
      <KeyboardRoom>
        <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
          <View style={styles.header}>
            {isSettingUp ? (
              <View style={styles.side} />
            ) : (
              <MotionPressable
                accessibilityRole="button"
                accessibilityLabel={t('common.back', 'Back')}
                // A request for a code has no time limit: the way back is open while one runs.
                onPress={() => goBack('/(wallet)')}
                style={[styles.side, styles.back]}
                testID="signIn.back"
              >
                <NativeIcon name="chevron-back" size={responsiveSize(22)} color={colors.typography} />
              </MotionPressable>
            )}
            <NuvraMark size={responsiveSize(38)} color={colors.typography} />
            <View style={styles.side} />
          </View>
          <View style={styles.titles}>
            <Text variant="title" accessibilityRole="header" letterSpacing={-0.6}>
              {t('wallet.emailLogin.title', 'Sign in by e-mail')}
            </Text>
            <Text variant="body" color="secondary">
              {t(
                'wallet.emailLogin.subtitle',
                'A code is all it takes. Your wallet comes with your account.',
              )}
            </Text>
          </View>
          <View style={styles.card}>
            {isSettingUp ? (
              <View style={styles.waiting} aria-live="polite" testID="signIn.settingUp">
                <ActivityIndicator color={colors.primary} />
                <Text variant="body" style={styles.waitingText}>
                  {t('wallet.emailLogin.settingUp', 'Setting up your account…')}
                </Text>
              </View>
            ) : (
              <EmailLoginPanel onSuccess={beginSettingUp} />
            )}
          </View>
          <Legal />
        </ScrollView>
      </KeyboardRoom>
    </ScreenWrapper>
  );
}

function Legal() {
  const { t } = useTranslation();
  const link = (path: 'terms' | 'privacy', name: string) => (
    <MotionPressable
      accessibilityRole="link"
      onPress={() => void openLink(`${env.WEB_DOMAIN}/${path}`)}
      style={styles.link}
      testID={`signIn.${path}`}
    >
      <Text variant="caption" fontWeight="semiBold" color="primary" underline>
        {name}
      </Text>
    </MotionPressable>
  );
  return (
    <View style={styles.footer}>
      <Text variant="caption" align="center">
        {t('wallet.emailLogin.legal', 'By signing in you agree to these:')}
      </Text>
      <View style={styles.links}>
        {link('terms', t('wallet.emailLogin.terms', 'Terms of use'))}
        {link('privacy', t('wallet.emailLogin.privacy', 'Privacy policy'))}
      </View>
    </View>
  );
}

/** Wider screens show the form as a column. */
const MAX_FORM_WIDTH = 480;

const styles = StyleSheet.create((theme) => ({
  content: {
    flexGrow: 1,
    width: '100%',
    maxWidth: MAX_FORM_WIDTH,
    alignSelf: 'center',
    paddingHorizontal: responsiveSize(20),
    paddingBottom: responsiveSize(24),
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingVertical: responsiveSize(8),
  },
  side: { width: responsiveSize(44), height: responsiveSize(44) },
  back: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: theme.colors.glassBorder,
    backgroundColor: theme.semanticColors.surface.group,
  },
  titles: { marginTop: responsiveSize(24), gap: responsiveSize(10) },
  card: {
    marginTop: responsiveSize(24),
    padding: theme.layout.groupPadding,
    borderRadius: theme.layout.cardRadius,
    backgroundColor: theme.semanticColors.surface.group,
  },
  waiting: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  waitingText: { flexShrink: 1 },
  footer: { marginTop: responsiveSize(24), alignItems: 'center' },
  links: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: theme.spacing.xl },
  link: { minHeight: responsiveSize(44), justifyContent: 'center' },
}));
