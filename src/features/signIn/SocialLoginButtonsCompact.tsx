import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { trackOperation } from '@/core/analytics';
import type { SignInResult } from '@/core/session';
import type { SocialProvider } from '@/core/session/authService';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { getOnboardingColors } from '@/ui/theme/onboardingColors';
import { isDarkTheme } from '@/ui/theme/theme';
import { runSignIn } from './signingIn';
import { configureGoogle, isAppleDismissal, readGoogleObstacle, SOCIAL_PROVIDERS } from './socialAccounts';
import { SocialButton } from './socialButton/SocialButton';
import { type PromptResult, performAppleSignIn, performGoogleSignIn } from './socialPrompts';
import { describeUnanswered } from './unanswered';
import { useMPCAuth } from './useMPCAuth';

interface SocialLoginButtonsProps {
  onSuccess: (result: SignInResult) => void;
  /** Gets a text to show; a sign-in that the person gave up is no error. */
  onError?: (message: string) => void;
  disabled?: boolean;
  compactPresentation?: 'stacked';
  appearance?: 'default' | 'sheet';
}

/** From here on two pills no longer fit side by side. */
const LARGEST_FONT_SCALE_IN_A_ROW = 1.3;

/** Signs in with Google or Apple: brand buttons below each other, or a row of pills. */
export function SocialLoginButtonsCompact({
  onSuccess,
  onError,
  disabled = false,
  compactPresentation,
  appearance = 'default',
}: SocialLoginButtonsProps) {
  const { t } = useTranslation();
  const { isLoading, loginWithSocial } = useMPCAuth();
  const [busyProvider, setBusyProvider] = useState<SocialProvider | null>(null);
  useEffect(configureGoogle, []);

  const fail = (message: string) => {
    haptics.error();
    onError?.(message);
  };

  const press = async (provider: SocialProvider) => {
    if (disabled || busyProvider) return;
    setBusyProvider(provider);
    haptics.select();
    const prompt: () => Promise<PromptResult> =
      provider === 'google'
        ? () =>
            performGoogleSignIn(
              loginWithSocial,
              t(
                'wallet.auth.social.errors.googleNoToken',
                'Google did not confirm your account. Please try again.',
              ),
            )
        : () =>
            performAppleSignIn(
              loginWithSocial,
              t(
                'wallet.auth.social.errors.appleNoToken',
                'Apple did not confirm your account. Please try again.',
              ),
            );
    try {
      const result = await runSignIn(() =>
        trackOperation('auth.social_prompt', prompt, { auth_method: provider }),
      );
      if (result.success) {
        haptics.select();
        onSuccess(result.data);
      } else if (!result.cancelled && result.error) fail(result.error);
    } catch (error) {
      const obstacle = readGoogleObstacle(error);
      if (obstacle === 'dismissed' || isAppleDismissal(error)) return;
      if (obstacle === 'play_services') {
        fail(
          t(
            'wallet.auth.social.errors.playServicesUnavailable',
            'Google sign-in needs Google Play services, which this phone lacks.',
          ),
        );
      } else if (error instanceof Error) fail(describeUnanswered(error, t) ?? error.message);
      else if (provider === 'google') {
        fail(t('wallet.auth.social.errors.googleFailedShort', 'Google sign-in failed. Please try again.'));
      } else fail(t('wallet.auth.social.errors.appleFailedShort', 'Apple sign-in failed. Please try again.'));
    } finally {
      setBusyProvider(null);
    }
  };

  const labels = {
    google: t('wallet.auth.social.continueWithGoogle', 'Continue with Google'),
    apple: t('wallet.auth.social.continueWithApple', 'Continue with Apple'),
  };
  const entry = (provider: SocialProvider): SocialEntry => ({
    provider,
    label: labels[provider],
    isBusy: busyProvider === provider,
    disabled: disabled || isLoading || busyProvider !== null,
    onPress: () => void press(provider),
  });

  if (SOCIAL_PROVIDERS.length === 0) return null;
  return compactPresentation === 'stacked' ? (
    <View style={styles.stack}>
      {SOCIAL_PROVIDERS.map((provider) => (
        <StackedButton key={provider} {...entry(provider)} />
      ))}
    </View>
  ) : (
    <PillRow>
      {SOCIAL_PROVIDERS.map((provider) => (
        <Pill key={provider} {...entry(provider)} isRaised={appearance === 'sheet'} />
      ))}
    </PillRow>
  );
}

interface SocialEntry {
  provider: SocialProvider;
  label: string;
  isBusy: boolean;
  disabled: boolean;
  onPress: () => void;
}

function StackedButton({ provider, label, isBusy, disabled, onPress }: SocialEntry) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const { action, onAction } = getOnboardingColors(isDarkTheme(theme));
  // On this surface Apple's black mark would be lost; Google's keeps its colours.
  const icon = provider === 'apple' ? onAction : undefined;
  return (
    <SocialButton
      provider={provider}
      fullWidth
      borderWidth={0}
      radius={16}
      palette={{ surface: action, label: onAction, icon }}
      onPress={onPress}
      disabled={disabled}
      accessibilityLabel={label}
      accessibilityState={{ busy: isBusy }}
      testID={`onboarding.${provider}`}
      style={styles.stacked}
    >
      <SocialButton.Icon>
        {isBusy ? <ActivityIndicator size="small" color={onAction} /> : undefined}
      </SocialButton.Icon>
      <Text variant="body" fontWeight="semiBold" style={[styles.stackedLabel, { color: onAction }]}>
        {isBusy ? t('wallet.auth.social.connecting', 'Connecting…') : label}
      </Text>
    </SocialButton>
  );
}

function PillRow({ children }: { children: ReactNode }) {
  const { fontScale } = useAppDimensions();
  return (
    <View style={[styles.row, fontScale > LARGEST_FONT_SCALE_IN_A_ROW && styles.column]}>{children}</View>
  );
}

function Pill({ provider, label, isBusy, disabled, onPress, isRaised }: SocialEntry & { isRaised: boolean }) {
  const { theme } = useUnistyles();
  const color = theme.colors.typography;
  return (
    <Button
      // The raised colour shows through a button without a fill of its own.
      variant={isRaised ? 'text' : 'secondary'}
      size="large"
      onPress={onPress}
      disabled={disabled}
      testID={`onboarding.${provider}`}
      accessibilityRole="button"
      accessibilityLabel={label}
      style={[styles.pill, isRaised && styles.raised, disabled && styles.disabled]}
    >
      {isBusy ? (
        <ActivityIndicator size="small" color={color} />
      ) : (
        <View style={styles.pillContent}>
          <NativeIcon name={`logo-${provider}`} size={responsiveSize(17)} color={color} />
          <Text variant="bodySmall" fontWeight="semiBold" style={{ color }}>
            {provider === 'google' ? 'Google' : 'Apple'}
          </Text>
        </View>
      )}
    </Button>
  );
}

const styles = StyleSheet.create((theme) => ({
  stack: { gap: 10 },
  stacked: { minHeight: 56 },
  stackedLabel: { flexShrink: 1, textAlign: 'center' },
  row: { flexDirection: 'row', justifyContent: 'center', gap: responsiveSize(10), width: '100%' },
  column: { flexDirection: 'column' },
  pill: { flex: 1, minHeight: 56, borderRadius: theme.radius.full },
  raised: { backgroundColor: theme.semanticColors.surface.raised },
  disabled: { opacity: 0.5 },
  pillContent: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    gap: responsiveSize(8),
  },
}));
