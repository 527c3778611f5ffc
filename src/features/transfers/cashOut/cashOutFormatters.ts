import { formatUsd } from '@/core/figures';
import { numberOrZero } from '@/core/markets/numbers';
import type { CashOutSource } from '@/core/predictions/cashOuts/cashOutRecords';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';
import {
  CASH_OUT_DAILY_MAX_USD,
  CASH_OUT_MIN_USD,
  CASH_OUT_SOURCE,
  CASH_OUT_USDC_DECIMALS,
} from './cashOutModel';

/** With the sign and the decimals of the currency: "€12.50". */
export function formatCashOutFiat(amount: number, currency = 'USD'): string {
  try {
    return formatNumber(numberOrZero(amount), { style: 'currency', currency });
  } catch {
    return `${numberOrZero(amount).toFixed(2)} ${currency}`;
  }
}

/** "$5,000", and "$20.50". */
export function formatCashOutUsdCompact(amount: number): string {
  const known = numberOrZero(amount);
  return Number.isInteger(known) ? `$${formatNumber(known)}` : formatUsd(known);
}

/** "25.00", without the unit. */
export const formatCashOutUsdc = (amount: number): string =>
  formatNumber(numberOrZero(amount), {
    minimumFractionDigits: 2,
    maximumFractionDigits: CASH_OUT_USDC_DECIMALS,
  });

export const formatCashOutAmount = (amount: number, source: CashOutSource): string =>
  source === CASH_OUT_SOURCE.USDC ? `${formatCashOutUsdc(amount)} USDC` : formatUsd(numberOrZero(amount));

export const formatCashOutLimits = (minimum = CASH_OUT_MIN_USD, maximum = CASH_OUT_DAILY_MAX_USD): string =>
  t('cashOut.limits', 'Min {{minimum}} · Max {{maximum}} a day', {
    minimum: formatCashOutUsdCompact(minimum),
    maximum: formatCashOutUsdCompact(maximum),
  });

/** "Bank …6789", or as much as is known. */
export function formatCashOutDestination(
  accountLast4: string | null | undefined,
  methodName: string | null | undefined,
): string {
  const digits = accountLast4?.replace(/\D/g, '').slice(-4) ?? '';
  if (digits.length === 4) return t('cashOut.bankAccount', 'Bank …{{digits}}', { digits });
  return methodName?.trim() || t('cashOut.yourBank', 'Your bank');
}
