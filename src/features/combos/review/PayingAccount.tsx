import { useShallow } from 'zustand/react/shallow';
import {
  useLinkedAccounts,
  useLinkedPredictionTradingAccount,
} from '@/core/trading/linked/linkedAccountStore';
import { accountLabel } from '@/features/accounts/accountTexts';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useComboBuilderStore } from '../draft/comboDraftStore';

/** Says whose cash the combo costs, to people who have more than one account. */
export function PayingAccount() {
  const { t } = useTranslation();
  const { accounts } = useLinkedAccounts();
  const selected = useLinkedPredictionTradingAccount();
  const [isPending, pendingId] = useComboBuilderStore(
    useShallow((draft) => [draft.pendingExecutionId !== null, draft.pendingLinkedAccountId]),
  );
  // A quote is paid by the account that asked for it, whichever is selected by now.
  const payerId = isPending ? pendingId : (selected?.accountId ?? null);
  const payer = accounts.find(({ accountId }) => accountId === payerId) ?? null;
  // An account that has been unlinked has no name any more.
  if (accounts.length === 0 || (payerId !== null && !payer)) return null;
  return (
    <Text variant="caption" color="secondary" align="center" testID="combo.payer">
      {t('combo.review.payer', 'Paid from {{account}}', { account: accountLabel(payer, accounts, t) })}
    </Text>
  );
}
