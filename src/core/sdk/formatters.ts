import { formatCompactUsd, formatUsd, groupDigits, MISSING } from '@/core/figures';

/** Two decimals from one dollar on, and four telling digits below: 0.000012346 → "0.00001235". */
function formatPrice(value: number, options: { includeSymbol?: boolean } = {}): string {
  if (!Number.isFinite(value)) return MISSING;
  const size = Math.abs(value);
  const leadingZeros = size > 0 && size < 1 ? -Math.floor(Math.log10(size)) - 1 : 0;
  const decimals = size > 0 && size < 1 ? Math.min(leadingZeros + 4, 18) : 2;
  const text = groupDigits(size.toFixed(decimals)).replace(/(\.\d\d\d*?)0+$/, '$1');
  return `${value < 0 ? '-' : ''}${options.includeSymbol ? '$' : ''}${text}`;
}

/** What `NuvraSDK` writes dollars with; everybody else takes them from `figures.ts`. */
export const formatters = {
  /** Compact amounts keep their cents below a thousand: "$12.50", "$1.23K". */
  formatUsd: (value: number, { compact = false }: { compact?: boolean } = {}): string =>
    compact && Math.abs(value) >= 1000 ? formatCompactUsd(value) : formatUsd(value),
  formatPrice,
};
