import { useAuth } from '@/core/auth/AuthProvider';
import type { UserProfile } from '@/core/auth/authStore';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { buildLegacyWithdraw } from '@/core/trading/orders/legacyWithdraw';
import { useOldSafe } from '@/core/trading/setup/oldSafe';
import { openOldSafeMove } from '@/features/deposit/entry/fundingRoutes';
import type { PredictionWithdrawFields } from '@/features/deposit/entry/fundingTransferParams';
import { openPredictionWithdraw } from '@/features/transfers/entry/cashOutRoutes';
import { DOUBLE_TAP_MS, runGuarded, useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import { NativeMenu } from '@/ui/menu/NativeMenu';
import type { PredictionDetail } from '../model/usePredictionDetail';

type Account = Pick<UserProfile, 'polymarketProxyAddress' | 'polymarketLegacySafeAddress'>;

/** What the withdraw flow is asked for from the page of a market; nothing while there is nothing to take out. */
export function describeWithdraw(
  {
    platform,
    tradingBalance,
    isBalanceLoaded,
  }: Pick<PredictionDetail, 'platform' | 'tradingBalance' | 'isBalanceLoaded'>,
  user: Account | null,
): PredictionWithdrawFields | undefined {
  if (!isBalanceLoaded) return undefined;
  const isEmpty = !(Number(tradingBalance ?? '0') > 0);
  const { polymarketProxyAddress: wallet, polymarketLegacySafeAddress: safe } = user ?? {};
  // What is missing here may lie in the wallet of earlier days.
  if (isEmpty)
    return platform !== 'hyperliquid' && safe && wallet ? buildLegacyWithdraw(safe, wallet) : undefined;
  return platform === 'hyperliquid' ? {} : { platform: 'polymarket' };
}

interface MarketMenuProps {
  detail: PredictionDetail;
  onShare: () => void;
  onDeposit: () => void;
  /** The linked account whose cash the page shows; null for the managed one. */
  payer: LinkedPredictionAccount | null;
}

/** What can be done on the page of a market besides trading it. */
export function MarketMenu({ detail, onShare, onDeposit, payer }: MarketMenuProps) {
  const { t } = useTranslation();
  const { push } = useSimpleNavigationGuard();
  const { user, isAuthenticated } = useAuth();
  const withdrawal = payer ? {} : describeWithdraw(detail, user);
  const oldSafe = useOldSafe();
  const hidden = !isAuthenticated;

  function choose(id: string): void {
    if (id === 'share') onShare();
    else if (id === 'orders') push('/prediction/positions?tab=history');
    else if (id === 'deposit') onDeposit();
    else if (id === 'old-safe') {
      if (oldSafe) runGuarded(DOUBLE_TAP_MS, () => openOldSafeMove(oldSafe));
    } else if (withdrawal)
      runGuarded(DOUBLE_TAP_MS, () => openPredictionWithdraw({ ...withdrawal, account: payer }));
  }
  return (
    <NativeMenu
      label={t('common.more', 'More market actions')}
      actions={[
        { id: 'share', title: t('prediction.detail.share', 'Share market') },
        { id: 'orders', title: t('prediction.detail.openOrderHistory', 'Open order history') },
        { id: 'deposit', title: t('prediction.hero.deposit', 'Deposit'), attributes: { hidden } },
        {
          id: 'withdraw',
          title: t('prediction.hero.withdraw', 'Withdraw'),
          attributes: { hidden, disabled: !withdrawal },
        },
        {
          id: 'old-safe',
          title: t('oldSafe.title', 'Move your funds'),
          attributes: { hidden: hidden || !oldSafe },
        },
      ]}
      onSelect={choose}
      iconOnly
      variant="ghost"
      size="compact"
      triggerTestID="prediction.detail.menu"
    />
  );
}
