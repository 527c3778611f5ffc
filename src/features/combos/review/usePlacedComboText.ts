import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { useTranslation } from '@/ui/language';
import { nameComboAccount } from '../execution/comboAccount';
import { useComboPlacementStore } from '../execution/placementStore';
import { formatExactUsd } from './comboTexts';

/** What the combo has cost that has just been bought, what it can pay, and where it is: the portfolio shows one account at a time. */
export function usePlacedComboText(): string {
  const { t } = useTranslation();
  const { accounts } = useLinkedAccounts();
  const ending = useComboPlacementStore((placement) => placement.ending);
  const account = nameComboAccount(ending?.linkedAccountId ?? null, accounts, t);
  const pays =
    ending?.stake && ending.payout
      ? t('combo.empty.paid', 'You paid {{stake}}. It pays {{payout}} if every pick wins.', {
          stake: formatExactUsd(ending.stake),
          payout: formatExactUsd(ending.payout),
        })
      : t('combo.empty.pays', 'It pays if every pick wins.');
  const place = account
    ? t('combo.empty.placeOf', 'Your combo is among the positions of {{account}}.', { account })
    : t('combo.empty.place', 'Your combo is among your positions.');
  return `${place} ${pays}`;
}
