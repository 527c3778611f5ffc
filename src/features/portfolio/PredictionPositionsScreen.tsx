import { router, useLocalSearchParams } from 'expo-router';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { openPredictionDeposit } from '@/features/deposit/entry/fundingRoutes';
import { openPredictionWithdraw } from '@/features/transfers/entry/cashOutRoutes';
import { HeaderSection } from '@/frame/headers/section/HeaderSection';
import { DOUBLE_TAP_MS, runGuarded, useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { openPositionMarket } from '@/frame/routes/openMarket';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { GuestPortfolio } from './GuestPortfolio';
import { getPortfolioLabel } from './list/PortfolioHeaderFeed';
import { PredictionPositionsView } from './list/PredictionPositionsView';
import { usePortfolioScope } from './list/usePortfolioScope';
import type { PortfolioTab } from './rows/PortfolioTabs';
import { useFundsAccounts } from './useFundsAccounts';

/** By the parameter of the route. Any other word opens the positions. */
const TABS = new Map<string, PortfolioTab>([
  ['history', 'activity'],
  ['activity', 'activity'],
  ['highlights', 'performance'],
  ['performance', 'performance'],
  ['assets', 'assets'],
]);

/** The portfolio as a screen of its own, for whoever comes from a market or a dock. */
export function PredictionPositionsScreen() {
  const { t } = useTranslation();
  const params = useLocalSearchParams<{ platform?: RouteParam; tab?: RouteParam }>();
  const { withNavigationGuard } = useSimpleNavigationGuard();
  const { requireAuth, canAct, isGuestMode } = useGuestGuard({
    actionContext: t('signIn.context.manageFunds', 'Manage prediction funds'),
    promptTitle: t('prediction.positions.prompt.title', 'Create Wallet to Trade'),
    promptDescription: t(
      'prediction.positions.prompt.description',
      'Sign up to deposit, withdraw, and manage prediction positions.',
    ),
  });
  const bottomInset = useBottomSafeArea() + 16;
  const isHyperliquid = firstParam(params.platform) === 'hyperliquid';
  const { filled, emptied } = useFundsAccounts(isHyperliquid ? 'hyperliquid' : 'all');
  const { accounts } = useLinkedAccounts();
  const scope = usePortfolioScope(isHyperliquid ? 'hyperliquid' : 'all');
  const venue = isHyperliquid ? ({ platform: 'hyperliquid' } as const) : undefined;
  const deposit = () => {
    if (requireAuth(t('signIn.context.depositFunds', 'Deposit prediction funds')))
      runGuarded(DOUBLE_TAP_MS, () => openPredictionDeposit({ ...venue, account: filled }));
  };
  const withdraw = () => {
    if (requireAuth(t('signIn.context.withdrawFunds', 'Withdraw prediction funds')))
      runGuarded(DOUBLE_TAP_MS, () => openPredictionWithdraw({ ...venue, account: emptied }));
  };
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} testID="prediction.positions">
      <HeaderSection
        variant="compact"
        centerContent
        showBackButton
        title={
          isHyperliquid
            ? t('prediction.positions.hyperliquidScreenTitle', 'Hyperliquid predictions')
            : t('prediction.positions.screenTitle', 'Portfolio')
        }
        // Whoever comes from a dock has seen the account that trades, and this can be another one.
        subtitle={accounts.length > 0 ? getPortfolioLabel(scope, accounts, t) : undefined}
      />
      {isGuestMode && !canAct ? (
        <GuestPortfolio onSignIn={() => requireAuth()} bottomInset={bottomInset} />
      ) : (
        <PredictionPositionsView
          initialTab={TABS.get(firstParam(params.tab)) ?? 'positions'}
          initialPlatform={isHyperliquid ? 'hyperliquid' : 'all'}
          showTopBar={false}
          onSelectPosition={openPositionMarket}
          // Back to the tabs that are open already, not to a second set of them.
          onBrowseMarkets={withNavigationGuard(() => router.dismissTo(GLOBAL_DESTINATION_ROUTES.markets))}
          onDepositPress={deposit}
          onWithdrawPress={withdraw}
          bottomInset={bottomInset}
        />
      )}
    </ScreenWrapper>
  );
}
