import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { useTranslation } from '@/ui/language';
import { nameComboAccount } from '../execution/comboAccount';
import { useComboPlacementStore } from '../execution/placementStore';

/** Where the combo is that has just been bought: the portfolio shows one account at a time. */
export function usePlacedComboText(): string {
  const { t } = useTranslation();
  const { accounts } = useLinkedAccounts();
  const payerId = useComboPlacementStore(({ ending }) => ending?.linkedAccountId ?? null);
  const account = nameComboAccount(payerId, accounts, t);
  return account
    ? t(
        'combo.empty.placedIn',
        'Your combo is among the positions of {{account}}. It pays if every pick wins.',
        { account },
      )
    : t('combo.empty.placedText', 'Your combo is among your positions. It pays if every pick wins.');
}
