import { getLinkedAccountStatus } from '@/core/trading/linked/linkedAccountStatus';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { useOldSafe } from '@/core/trading/setup/oldSafe';
import { openAccountTransfer } from '@/features/accounts/accountSheets';
import { accountDetail, accountLabel } from '@/features/accounts/accountTexts';
import { DOUBLE_TAP_MS, runGuarded } from '@/frame/navigationGuard';
import { useTranslation } from '@/ui/language';
import { openOldSafeMove } from '../entry/fundingRoutes';
import { usePredictRampFunding } from '../entry/usePredictRampFunding';
import type { BalanceShortcutRow } from '../pieces/ExistingBalanceShortcuts';
import { useHeldMoney } from './useHeldMoney';

/** Paying by card or bank. One press prepares one deposit. */
function useCardShortcut(): BalanceShortcutRow {
  const { t } = useTranslation();
  const { openPredictRampFunding, isPreparing } = usePredictRampFunding();
  return {
    key: 'card',
    icon: 'card-outline',
    label: t('deposit.add.card', 'Card or bank'),
    description: t(
      'deposit.add.localCurrencyHint',
      'See eligible methods, limits, and provider before you pay.',
    ),
    disabled: isPreparing,
    disabledLabel: t('deposit.add.preparing', 'Preparing…'),
    onPress: () => void openPredictRampFunding(),
    testID: 'funding.predict.ramp',
  };
}

/** What lies in a Safe of earlier days is the person's already: it comes before all that costs them something. */
function useOldSafeShortcut(enabled: boolean): BalanceShortcutRow[] {
  const { t } = useTranslation();
  const oldSafe = useOldSafe(enabled);
  if (!oldSafe) return [];
  return [
    {
      key: 'old-safe',
      icon: 'swap-horizontal-outline',
      label: t('oldSafe.title', 'Move your funds'),
      description: t('oldSafe.found', 'Old Polymarket Safe funds are still there.'),
      balanceUsd: oldSafe.cash > 0 ? oldSafe.cash : undefined,
      recommended: true,
      onPress: () => runGuarded(DOUBLE_TAP_MS, () => openOldSafeMove(oldSafe)),
      testID: 'funding.predict.old-safe',
    },
  ];
}

/** The ways to add Cash, each of which leads somewhere. While they are not shown, no balance is read for them. */
export function useCashShortcuts(depositCrypto: () => void, areShown: boolean): BalanceShortcutRow[] {
  const { t } = useTranslation();
  const card = useCardShortcut();
  const oldSafe = useOldSafeShortcut(areShown);
  const held = useHeldMoney(areShown);
  const { accounts, signerAvailability } = useLinkedAccounts();
  const senders = accounts.filter(
    (account) => getLinkedAccountStatus(account, signerAvailability[account.accountId] !== false).canSend,
  );
  return [
    ...oldSafe,
    card,
    {
      key: 'crypto',
      icon: 'qr-code-outline',
      label: t('deposit.add.crypto', 'Deposit crypto'),
      description: t(
        'deposit.add.cryptoHint',
        'From another wallet or exchange. Available after settlement.',
      ),
      onPress: depositCrypto,
      testID: 'funding.predict.crypto',
    },
    ...held,
    ...senders.map((account) => ({
      key: account.accountId,
      icon: 'swap-horizontal-outline',
      label: accountLabel(account, accounts, t),
      description: accountDetail(account, t),
      onPress: () => void openAccountTransfer({ source: account }),
      testID: `funding.predict.account.${account.accountId}`,
    })),
  ];
}
