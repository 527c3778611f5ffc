import { formatUsd } from '@/core/figures';
import {
  getPredictionExecutionErrorCode,
  getPredictionExecutionRecovery,
  type PredictionExecutionRecovery,
} from '@/core/trading/notices/executionErrors';
import { t } from '@/ui/language';

/** All in dollars. */
interface Spending {
  amount: number;
  /** Unknown while it has not been read. */
  cash?: number;
  /** What "Max" enters. */
  most: number;
}

/** For an amount that the cash would pay for without fees. Nothing when the amount alone is too much. */
export function describeFeeRoom({ amount, cash = 0, most }: Spending): string | undefined {
  if (amount > cash || amount <= most || most <= 0) return undefined;
  return t('trade.buy.feeRoom', 'You can spend up to {{amount}}, plus fees', { amount: formatUsd(most) });
}

/** What can be done about a purchase that got no quote. */
export function getQuoteRecovery(
  error: unknown,
  venue: string,
  spending: Spending,
): PredictionExecutionRecovery {
  const recovery = getPredictionExecutionRecovery(error, venue, t);
  const isShort = getPredictionExecutionErrorCode(error) === 'PREDICTION_SOURCE_CASH_INSUFFICIENT';
  return { ...recovery, message: (isShort && describeFeeRoom(spending)) || recovery.message };
}
