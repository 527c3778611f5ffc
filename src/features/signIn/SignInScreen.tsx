import { router } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/core/auth/AuthProvider';
import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import { KeyboardRoom } from '@/ui/layout/KeyboardRoom';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';
import { EmailLoginPanel } from './EmailLoginPanel';
import { SocialLoginButtonsCompact } from './SocialLoginButtonsCompact';
import { useSignInReady } from './useSignInReady';

/** Wider screens show a form as a column of this width. */
export const MAX_FORM_WIDTH = 480;

function leave(): void {
  if (router.canGoBack()) router.back();
  else router.replace('/');
}

/** All ways into the app: a code by e-mail, Google, Apple, or looking around as a guest. */
export function SignInScreen({ header, onDone = leave }: { header?: ReactNode; onDone?: () => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { enterGuestMode } = useAuth();
  const [hasSignedIn, setHasSignedIn] = useState(false);
  const [message, setMessage] = useState<string | null>(null);
  const isReady = useSignInReady(hasSignedIn);

  useEffect(() => {
    if (isReady) onDone();
  }, [isReady, onDone]);

  const enter = () => setHasSignedIn(true);
  const lookAround = () => {
    enterGuestMode();
    onDone();
  };

  return (
    <ScreenWrapper testID="signIn">
      {header}
      <KeyboardRoom>
        <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
          <Text variant="title" accessibilityRole="header">
            {t('signIn.title', 'Sign in to Nuvra')}
          </Text>
          {hasSignedIn ? (
            <View style={styles.waiting} aria-live="polite">
              <ActivityIndicator color={colors.primary} />
              <Text variant="body">{t('wallet.emailLogin.settingUp', 'Setting up your account…')}</Text>
            </View>
          ) : (
            <>
              <EmailLoginPanel onSuccess={enter} />
              <SocialLoginButtonsCompact
                compactPresentation="stacked"
                onSuccess={enter}
                onError={setMessage}
              />
              {message !== null && (
                <Text variant="bodySmall" color="error" role="alert" testID="signIn.error">
                  {message}
                </Text>
              )}
              <Button variant="text" onPress={lookAround} testID="signIn.guest">
                {t('signIn.guest', 'Browse as a guest')}
              </Button>
            </>
          )}
        </ScrollView>
      </KeyboardRoom>
    </ScreenWrapper>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: {
    flexGrow: 1,
    width: '100%',
    maxWidth: MAX_FORM_WIDTH,
    alignSelf: 'center',
    justifyContent: 'flex-end',
    gap: theme.layout.sectionGap,
    padding: theme.layout.pageGutter,
  },
  waiting: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
}));
