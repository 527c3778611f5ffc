import { numberOrZero } from '@/core/markets/numbers';
import { formatNumber } from '@/platform/formats';

/** Dollars in full: "$1,234.50". What is no number shows as $0.00. */
export function formatFullUsd(amount: number): string {
  return `$${formatNumber(numberOrZero(amount), { minimumFractionDigits: 2, maximumFractionDigits: 2 })}`;
}
