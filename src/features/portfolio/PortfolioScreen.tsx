import { type Href, router, useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { openPredictFunding } from '@/features/deposit/entry/fundingRoutes';
import { openPredictionSmartSearchModal } from '@/features/search/searchRoutes';
import { openPredictionWithdraw } from '@/features/transfers/entry/cashOutRoutes';
import { useGlobalDockInset } from '@/frame/docks/dockMetrics';
import { HomeHeader } from '@/frame/headers/HomeHeader';
import { DOUBLE_TAP_MS, runGuarded, useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { openPositionMarket } from '@/frame/routes/openMarket';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';
import { useFloatingBottomBarOffset } from '@/frame/tabs/tabBarMetrics';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { GuestPortfolio } from './GuestPortfolio';
import { PredictionPositionsView } from './list/PredictionPositionsView';
import { useFundsAccounts } from './useFundsAccounts';
import { getWalletHandover, type HandoverParams } from './walletHandover';

/** The portfolio tab. A guest sees what it will be. */
export function PortfolioScreen() {
  const { isGuestMode, isAuthenticated } = useAuth();
  return isGuestMode && !isAuthenticated ? <GuestPortfolioScreen /> : <AuthenticatedPortfolioScreen />;
}

function GuestPortfolioScreen() {
  const { t } = useTranslation();
  const { requireAuth } = useGuestGuard({
    actionContext: t('signIn.context.managePortfolio', 'Manage your prediction portfolio'),
  });
  const { push } = useSimpleNavigationGuard();
  const bottomInset = useFloatingBottomBarOffset(16);
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} testID="home.guest.screen">
      <HomeHeader
        userName={t('portfolio.title', 'Portfolio')}
        onUserPress={() => push('/account')}
        onSearchPress={() => openPredictionSmartSearchModal({ initialScope: 'my_positions' })}
      />
      <GuestPortfolio onSignIn={() => requireAuth()} bottomInset={bottomInset} />
    </ScreenWrapper>
  );
}

function AuthenticatedPortfolioScreen() {
  const { navigate } = useSimpleNavigationGuard();
  const { filled, emptied } = useFundsAccounts('all');
  const bottomInset = useFloatingBottomBarOffset(16) + useGlobalDockInset();
  useWalletHandover();
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} testID="tab.portfolio">
      <PredictionPositionsView
        initialTab="positions"
        initialPlatform="all"
        showTopBar
        onSelectPosition={openPositionMarket}
        onBrowseMarkets={() => navigate(GLOBAL_DESTINATION_ROUTES.markets)}
        onDepositPress={() => runGuarded(DOUBLE_TAP_MS, () => openPredictFunding(filled))}
        onWithdrawPress={() => runGuarded(DOUBLE_TAP_MS, () => openPredictionWithdraw({ account: emptied }))}
        bottomInset={bottomInset}
      />
    </ScreenWrapper>
  );
}

/** Links to the wallets of the portfolio lead on to the connected accounts. */
function useWalletHandover(): void {
  const params = getWalletHandover(useLocalSearchParams() as HandoverParams);
  const navigation = useNavigation<{ setParams(params: Partial<HandoverParams>): void }>();
  const target = params && `/connected-accounts?${new URLSearchParams(params)}`;
  useEffect(() => {
    if (!target) return;
    // Used up: whoever comes back from there stays here.
    navigation.setParams({ wallets: undefined, accountId: undefined, returnAfterReimport: undefined });
    router.push(target as Href);
  }, [target, navigation]);
}
