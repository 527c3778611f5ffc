import { useShallow } from 'zustand/react/shallow';
import {
  useLinkedAccounts,
  useLinkedPredictionTradingAccount,
} from '@/core/trading/linked/linkedAccountStore';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { useComboBuilderStore } from '../draft/comboDraftStore';
import { nameComboAccount } from '../execution/comboAccount';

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
  const account = nameComboAccount(payerId, accounts, t);
  if (!account) return null;
  return (
    <Text variant="caption" color="secondary" align="center" testID="combo.payer">
      {t('combo.review.payer', 'Paid from {{account}}', { account })}
    </Text>
  );
}
