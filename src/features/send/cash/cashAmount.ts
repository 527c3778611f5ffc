import { compareDecimalStrings } from '@/core/chains/decimalAmounts';
import { formatUsd } from '@/core/figures';
import { t } from '@/ui/language';
import { getCashMinimumUsd, SEND_CASH_MAX_USD, type SendDeliveryNetwork } from '../deliveryNetworks';

/** Why an amount can't go to a network; undefined for one that can. Both limits themselves can be sent. */
export function findCashAmountProblem(
  amountUsd: string,
  network: SendDeliveryNetwork | null,
): string | undefined {
  const minimum = getCashMinimumUsd(network);
  if (compareDecimalStrings(amountUsd, String(minimum)) === -1) {
    return t('send.cashAmount.tooLittle', 'Send at least {{amount}} on {{network}}.', {
      amount: formatUsd(minimum),
      network: network?.label,
    });
  }
  if (compareDecimalStrings(amountUsd, String(SEND_CASH_MAX_USD)) === 1) {
    return t('send.cashAmount.tooMuch', 'Send at most {{amount}} at a time.', {
      amount: formatUsd(SEND_CASH_MAX_USD),
    });
  }
}
