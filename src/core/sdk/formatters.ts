/** Dollar amounts and prices as the backend's records show them. What is not a number shows as a dash. */
const UNKNOWN = '—';

const COMPACT_UNITS = [
  { from: 1e12, suffix: 'T' },
  { from: 1e9, suffix: 'B' },
  { from: 1e6, suffix: 'M' },
  { from: 1e3, suffix: 'K' },
];

const group = (digits: string) => digits.replace(/\B(?=(\d{3})+(?!\d))/g, ',');

/** Plain digits with thousands separators; never an exponent. */
function fixed(value: number, decimals: number): string {
  const [whole = '0', fraction] = value.toFixed(decimals).split('.');
  return fraction ? `${group(whole)}.${fraction}` : group(whole);
}

function compact(value: number): string {
  // What would read 1000 in one unit is shown in the next: 999,999 is 1M, not 1000K.
  const unit = COMPACT_UNITS.find(({ from }) => value >= from * 0.999995);
  if (!unit) return fixed(value, 2);
  return fixed(value / unit.from, 2).replace(/\.?0+$/, '') + unit.suffix;
}

/** 1234.5 → "$1,234.50"; compact: "$1.23K". A negative amount has its sign before the dollar. */
export function formatUsd(value: number, options: { compact?: boolean } = {}): string {
  if (!Number.isFinite(value)) return UNKNOWN;
  const size = Math.abs(value);
  const text = options.compact ? compact(size) : fixed(size, 2);
  return `${value < 0 && /[1-9]/.test(text) ? '-' : ''}$${text}`;
}

/** Two decimals from one dollar on, and four telling digits below: 0.000012346 → "0.00001235". */
export function formatPrice(value: number, options: { includeSymbol?: boolean } = {}): string {
  if (!Number.isFinite(value)) return UNKNOWN;
  const size = Math.abs(value);
  const leadingZeros = size > 0 && size < 1 ? -Math.floor(Math.log10(size)) - 1 : 0;
  const precise = size > 0 && size < 1 ? fixed(size, Math.min(leadingZeros + 4, 18)) : fixed(size, 2);
  const text = precise.replace(/(\.\d\d\d*?)0+$/, '$1');
  return `${value < 0 ? '-' : ''}${options.includeSymbol ? '$' : ''}${text}`;
}

export const formatters = { formatUsd, formatPrice };
