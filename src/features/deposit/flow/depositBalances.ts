import { messageOf } from '@/core/errorMessage';
import { DEPOSIT_CHOICES, type DepositIntent } from '@/core/sdk/funding/depositIntent';
import type { Translate } from '@/ui/language';
import type { DepositDestination } from '../data/depositOptions';
import { MOST_RECENT_DEPOSITS, TERMINAL_DEPOSIT_STATUSES } from '../data/depositReceipts';

/** What people call the balance that a deposit goes to. */
export function getBalanceLabel(destination: DepositDestination, t: Translate): string {
  if (destination === 'polymarket') return t('topup.cash', 'Cash');
  return destination === 'crypto' ? t('topup.spot', 'Spot') : t('deposit.destination.perpsName', 'Perps');
}

/** What an address names, if it is one of them. */
export const readDepositDestination = (name: string): DepositDestination | undefined =>
  DEPOSIT_CHOICES.destination.find((destination) => destination === name);

/** The newest deposit that is still on its way, and the newest of the others. Unknown ones stay unknown. */
export function splitDeposits(deposits: readonly DepositIntent[] | undefined) {
  const pending = deposits?.find(({ status }) => !TERMINAL_DEPOSIT_STATUSES.has(status));
  return {
    pending,
    recent: deposits?.filter((deposit) => deposit !== pending).slice(0, MOST_RECENT_DEPOSITS),
  };
}

/** Why deposits are refused where the person is, if that is what the failure says. */
export function getRegionBlockReason(error: unknown, t: Translate): string | undefined {
  return /geoblock|restricted in your region/i.test(messageOf(error) ?? '')
    ? t('deposit.region.reason', 'Prediction trading isn’t available in your current region.')
    : undefined;
}
