import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { getLinkedAccountDisplayLabel } from '@/core/trading/linked/linkedAccountStatus';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { useTranslation } from '@/ui/language';

/** "Polymarket account 2" → "Polymarket 2". */
export function getDockVenueLabel(accountLabel: string): string {
  const short = accountLabel.replace(/\baccounts?\b/gi, ' ').replace(/\s+/g, ' ');
  return short.trim() || accountLabel;
}

/** The full and the short name of a linked account, or else of the managed one. */
export function useDockAccountLabels(linked: LinkedPredictionAccount | null) {
  const { t } = useTranslation();
  const accounts = useLinkedPredictionAccountStore((state) => state.accounts);
  const accountLabel = linked
    ? getLinkedAccountDisplayLabel(linked, accounts, t)
    : t('dock.managedAccount', 'Nuvra account');
  // Short, it is a name and a number, the same in every language.
  const venueLabel = linked ? getDockVenueLabel(getLinkedAccountDisplayLabel(linked, accounts)) : 'Nuvra';
  return { accountLabel, venueLabel };
}
