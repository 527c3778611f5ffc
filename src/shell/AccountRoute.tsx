import { router } from 'expo-router';
import { useAuth } from '@/core/auth/AuthProvider';
import { AccountScreen } from '@/features/signIn/AccountScreen';
import { SignInScreen } from '@/features/signIn/SignInScreen';
import { Header } from '@/frame/headers/Header';
import { useTranslation } from '@/ui/language';

/** The account, or the way to one, with the way back to the tabs above it. */
export function AccountRoute() {
  const { t } = useTranslation();
  const { authStatus } = useAuth();
  const header = (
    <Header
      title={t('tabs.account', 'Account')}
      onBackPress={() => (router.canGoBack() ? router.back() : router.replace('/'))}
    />
  );
  return authStatus === 'unauthenticated' ? (
    <SignInScreen header={header} />
  ) : (
    <AccountScreen header={header} />
  );
}
