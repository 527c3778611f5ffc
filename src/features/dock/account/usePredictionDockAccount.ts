import { trackCta } from '@/core/analytics/track';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useSession } from '@/core/session';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { openLinkedPredictionAccountRecovery } from '@/core/trading/linked/linkedAccountRecovery';
import { getLinkedAccountCapability } from '@/core/trading/linked/linkedAccountStatus';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { useLinkedPredictionAccountBalance } from '@/core/trading/linked/useLinkedPredictionAccountBalance';
import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';
import { openAccountFunding, openTradingAccountPicker } from '@/features/accounts/accountSheets';
import { openPredictFunding } from '@/features/deposit/entry/fundingRoutes';
import { formatHeaderBalance } from '@/frame/headers/prediction/balancePill';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { haptics } from '@/ui/haptics';
import { t } from '@/ui/language';
import { type DockAccountCapability, type FundsStep, getManagedFundsStep } from './fundsStep';
import { usePredictionAccountBarBalance } from './usePredictionAccountBarBalance';

/** The account side of a dock. The sheets that it opens are the app's shared ones, so a dock mounts none. */
export interface PredictionDockAccount {
  /** Nobody is signed in: there is no dock. */
  isGuest: boolean;
  /** The linked account that new trades use; null for the managed one. */
  activeAccount: LinkedPredictionAccount | null;
  accountCapability: DockAccountCapability;
  balanceLabel: string;
  needsAuthorization: boolean;
  onAccountPress: () => void;
  onFundsPress: () => void;
  /** Brings back the key of a linked account. */
  onRecoveryPress: () => void;
}

/** Whose cash new trades spend, how much it is, and what the dock's two ends do. Polls only while `visible`. */
export function usePredictionDockAccount(analyticsSection: string, visible: boolean): PredictionDockAccount {
  const { isSignedIn } = useSession();
  const { requireAuth } = useGuestGuard();
  const isActive = visible && isSignedIn;
  const linked = useLinkedPredictionAccountBalance({ scope: 'trading', enabled: isActive });
  const { account } = linked;
  const setup = useUnifiedTradingSetup('polymarket', { enabled: isActive && !account, withBalance: false });
  const own = account ? linked : setup;
  const { balance, loaded } = usePredictionAccountBarBalance(
    account,
    isActive,
    own.balance,
    own.isBalanceLoaded,
  );

  const { signerAvailability } = useLinkedAccounts();
  const hasKey = account ? signerAvailability[account.accountId] : undefined;
  const accountCapability =
    account && hasKey !== undefined ? getLinkedAccountCapability(account, hasKey) : undefined;

  const steps: Record<FundsStep, () => void> = {
    enableTrading: () => setup.enableTrading(),
    setUp: () => presentSheet(SHEET_IDS.TRADING_SETUP, { platforms: ['polymarket'] }),
    addFunds: () => runGuarded(DOUBLE_TAP_MS, openPredictFunding),
  };
  function onFundsPress(): void {
    if (!requireAuth(t('signIn.context.manageFunds', 'Manage prediction funds'))) return;
    void trackCta('predict', 'funds_clicked', {
      location: 'holdings_bar',
      section: analyticsSection,
      platform: 'polymarket',
      linked_account: account !== null,
    });
    if (account) openAccountFunding(account);
    else steps[getManagedFundsStep(setup)]();
  }

  return {
    isGuest: !isSignedIn,
    activeAccount: account,
    accountCapability,
    balanceLabel: formatHeaderBalance(loaded ? balance : null),
    needsAuthorization: account ? account.providerAuthentication !== 'ready' : setup.state === 'needs_setup',
    onAccountPress() {
      haptics.select();
      // The picker itself is where the funds button leads while nobody has looked for the key.
      const isKeyUnknown = account !== null && accountCapability === undefined;
      void openTradingAccountPicker({ onAddFunds: isKeyUnknown ? undefined : onFundsPress });
    },
    onFundsPress,
    onRecoveryPress: () => openLinkedPredictionAccountRecovery(account?.accountId),
  };
}
