import { getLinkedAccountStatus } from '@/core/trading/linked/linkedAccountStatus';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { openAccountTransfer } from '@/features/accounts/accountSheets';
import { accountDetail, accountLabel } from '@/features/accounts/accountTexts';
import { useTranslation } from '@/ui/language';
import { usePredictRampFunding } from '../entry/usePredictRampFunding';
import type { BalanceShortcutRow } from '../pieces/ExistingBalanceShortcuts';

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

/** The ways to add Cash, each of which leads somewhere. */
export function useCashShortcuts(depositCrypto: () => void): BalanceShortcutRow[] {
  const { t } = useTranslation();
  const card = useCardShortcut();
  const { accounts, signerAvailability } = useLinkedAccounts();
  const senders = accounts.filter(
    (account) => getLinkedAccountStatus(account, signerAvailability[account.accountId] !== false).canSend,
  );
  return [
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
