import { router, useLocalSearchParams } from 'expo-router';
import { useRef } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/core/auth/AuthProvider';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { HeaderSection } from '@/frame/headers/section/HeaderSection';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { Button } from '@/ui/controls/Button';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';
import { type LinkedWalletsHandle, PortfolioLinkedWalletsFrame } from './PortfolioLinkedWalletsFrame';

type Params = Partial<Record<'reimport' | 'accountId' | 'add' | 'returnAfterReimport', RouteParam>>;

/** Where people choose, add, re-import and unlink their prediction accounts. */
export function ConnectedAccountsScreen() {
  const { t } = useTranslation();
  const { user, isAuthLoading } = useAuth();
  const params = useLocalSearchParams<Params>();
  const isSet = (name: keyof Params) => firstParam(params[name]) === '1';
  const frame = useRef<LinkedWalletsHandle>(null);
  const accountId = firstParam(params.accountId);
  const adds = isSet('add');
  const header = (
    <HeaderSection
      variant="compact"
      title={t('connectedAccounts.title', 'Connected accounts')}
      showBackButton
      centerContent
    />
  );
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']}>
      {user ? (
        <PortfolioLinkedWalletsFrame
          // Nothing that one person has typed or opened may outlast them.
          key={`${user.id}:${accountId}`}
          ref={frame}
          userId={String(user.id)}
          header={header}
          reimportAccountId={isSet('reimport') ? accountId : undefined}
          openWalletsOnMount={!isSet('reimport') && !adds}
          openAddOnMount={adds}
          returnAfterReimport={isSet('returnAfterReimport')}
        >
          <ConnectedAccountsIntro onManage={() => frame.current?.presentAccountSwitcher()} />
        </PortfolioLinkedWalletsFrame>
      ) : (
        <>
          {header}
          {isAuthLoading ? <Waiting /> : <SignInFirst />}
        </>
      )}
    </ScreenWrapper>
  );
}

function ConnectedAccountsIntro({ onManage }: { onManage: () => void }) {
  const { t } = useTranslation();
  return (
    <View style={styles.intro} testID="connectedAccounts.screen">
      <Text variant="body" color="secondary">
        {t(
          'connectedAccounts.intro',
          'Your Nuvra account and any Polymarket accounts you connect. Pick which one trades, re-import a wallet, or unlink it.',
        )}
      </Text>
      <Button size="full" variant="secondary" onPress={onManage} testID="connectedAccounts.manage.open">
        {t('connectedAccounts.manage', 'Manage accounts')}
      </Button>
    </View>
  );
}

function Waiting() {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <ActivityIndicator
      color={colors.secondaryText}
      accessibilityLabel={t('common.loading', 'Loading')}
      style={{ flex: 1 }}
    />
  );
}

function SignInFirst() {
  const { t } = useTranslation();
  const { isGuestMode, requireAuth } = useGuestGuard({
    actionContext: t('signIn.context.connectAccounts', 'Connect your accounts'),
  });
  return (
    <EmptyState
      animated={false}
      icon="wallet-outline"
      title={t('connectedAccounts.signIn.title', 'Sign in to connect accounts')}
      subtitle={t('connectedAccounts.signIn.line', 'Wallets and Polymarket accounts belong to your profile.')}
      primaryAction={{
        label: t('connectedAccounts.signIn.action', 'Sign in'),
        onPress: () => (isGuestMode ? requireAuth() : router.push('/(wallet)')),
      }}
      testID="connectedAccounts.signedOut"
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  intro: { gap: theme.spacing.lg },
}));
