import { getLinkedAccountStatus } from '@/core/trading/linked/linkedAccountStatus';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { openAccountTransfer } from '@/features/accounts/accountSheets';
import { accountDetail, accountLabel } from '@/features/accounts/accountTexts';
import { useTranslation } from '@/ui/language';
import type { BalanceShortcutRow } from '../pieces/ExistingBalanceShortcuts';

/**
 * Paying by card or bank: `usePredictRampFunding` prepares it, but its checkout has no screen yet, so no row is drawn.
 */
function useCardShortcut(): BalanceShortcutRow | undefined {
  return undefined;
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
    ...(card ? [card] : []),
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
