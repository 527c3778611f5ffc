import { type ReactNode, useState } from 'react';
import { ActivityIndicator, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/core/auth/AuthProvider';
import { useSession } from '@/core/session';
import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';
import { MAX_FORM_WIDTH, SignInScreen } from './SignInScreen';

const stay = () => undefined;

/** Who is signed in, with their wallets, and the way out. Whoever isn't signed in can do so here. */
export function AccountScreen({ header }: { header?: ReactNode }) {
  const { authStatus } = useAuth();
  return authStatus === 'unauthenticated' ? (
    <SignInScreen header={header} onDone={stay} />
  ) : (
    <Account header={header} />
  );
}

function Account({ header }: { header: ReactNode }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { email } = useSession();
  const { authStatus, authError, user, walletInfo, retryAuth, logout } = useAuth();
  const [isLeaving, setIsLeaving] = useState(false);
  const signOut = () => {
    // This view goes with the person; the next one finds a new button.
    setIsLeaving(true);
    void logout();
  };
  return (
    <ScreenWrapper testID="account">
      {header}
      <ScrollView contentContainerStyle={styles.content}>
        {authStatus === 'checking' && <ActivityIndicator color={colors.primary} />}
        {authStatus === 'error' && (
          <>
            <Text variant="body" role="alert">
              {t('account.unavailable', 'Your profile could not be loaded. You are still signed in.')}
            </Text>
            <Button onPress={() => void retryAuth()} testID="account.retry">
              {t('account.retry', 'Try again')}
            </Button>
          </>
        )}
        {user && (
          <View style={styles.person}>
            <Text variant="title" accessibilityRole="header" testID="account.name">
              {user.userName || email}
            </Text>
            {user.userName ? <Text variant="body">{email}</Text> : null}
            <Wallet
              label={t('account.evmWallet', 'EVM wallet')}
              address={walletInfo?.bnbAddress}
              testID="account.evm"
            />
            <Wallet
              label={t('account.solanaWallet', 'Solana wallet')}
              address={walletInfo?.solanaAddress}
              testID="account.solana"
            />
            {authError !== null && (
              <Text variant="bodySmall" role="alert">
                {t('account.outOfDate', 'This may be out of date: the latest profile could not be loaded.')}
              </Text>
            )}
          </View>
        )}
        <Button variant="secondary" loading={isLeaving} onPress={signOut} testID="account.signOut">
          {t('account.signOut', 'Sign out')}
        </Button>
      </ScrollView>
    </ScreenWrapper>
  );
}

function Wallet({ label, address, testID }: { label: string; address?: string; testID: string }) {
  const { t } = useTranslation();
  return (
    <View>
      <Text variant="caption">{label}</Text>
      <Text variant="body" selectable testID={testID}>
        {address || t('account.walletPending', 'Being set up…')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: {
    flexGrow: 1,
    width: '100%',
    maxWidth: MAX_FORM_WIDTH,
    alignSelf: 'center',
    justifyContent: 'center',
    gap: theme.layout.sectionGap,
    padding: theme.layout.pageGutter,
  },
  person: { gap: theme.spacing.md },
}));
