import { formatNumber } from '@/platform/formats';

/** Dollars in full: "$1,234.50". What is no number shows as $0.00. */
export function formatCashOutUsd(amount: number): string {
  const dollars = Number.isFinite(amount) ? amount : 0;
  return `$${formatNumber(dollars, { minimumFractionDigits: 2, maximumFractionDigits: 2 })}`;
}
