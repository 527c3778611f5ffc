/*
 * Turns numbers into the text of balances, prices, volumes and changes, and sums up what holdings
 * gained in a day. The formatters pick decimals or a unit by the size of the value and mostly
 * leave the digits to one grouping helper. Where a formatter can hide its figure, that is checked
 * first, so a hidden figure looks the same whether or not it is valid.
 */
import { formatStrictlySignedPercent, formatUsd, formatWholeUsd, MISSING } from '@/core/figures';
import { isFiniteNumber } from '@/core/records';
import { formatNumber } from '@/platform/formats';
import { HIDDEN } from './hidden';

/** Amounts, prices and changes as wallet and token screens show them. */

const UNITS = [
  { from: 1e9, suffix: 'B' },
  { from: 1e6, suffix: 'M' },
  { from: 1e3, suffix: 'K' },
];

/**
 * `least` pads with zeros and `most` rounds. Without a currency the spread adds nothing and a
 * plain number comes out.
 */
const grouped = (value: number, least: number, most: number, currency?: 'USD'): string =>
  formatNumber(value, {
    minimumFractionDigits: least,
    maximumFractionDigits: most,
    ...(currency && { style: 'currency', currency }),
  });

/**
 * Currency style puts the minus before the sign, "-$1,200.00", unlike the formatters below that
 * write "$" in front of a finished number.
 */
export const USDollarFormatter = { format: (value: number) => grouped(value, 2, 2, 'USD') };
export const CryptoFormatter = { format: (value: number) => grouped(value, 4, 4) };
export const ExchangeRateFormatter = { format: (value: number) => grouped(value, 4, 4) };
/** Writes no percent sign. */
export const percentFormatter = { format: (value: number) => grouped(value, 0, 2) };

/** 1234567.891 → "1,234,567.89". */
export function formatBalance(balance?: number | null, fourDecimals = false): string | undefined {
  return balance == null ? undefined : grouped(balance, fourDecimals ? 4 : 2, fourDecimals ? 4 : 2);
}

function abbreviated(value: number, size: number): string {
  // Units run from large to small, so the first that fits is the largest: 1500 misses B and M and
  // becomes "1.50K".
  const unit = UNITS.find(({ from }) => size >= from);
  return unit ? (value / unit.from).toFixed(2) + unit.suffix : grouped(value, 0, 2);
}

/** 1500 → "$1.50K"; plain: "1.50K". Negative values are written out. */
export function formatLargeNumber(value: number | null | undefined, plain = false): string {
  if (!isFiniteNumber(value)) return '0';
  // The signed value also serves as the size, so a negative one reaches no unit.
  return `${plain ? '' : '$'}${abbreviated(value, value)}`;
}

/** -2500000 → "$-2.50M". */
export function formatVolume(value: number): string {
  return !isFiniteNumber(value) ? '$0' : `$${abbreviated(value, Math.abs(value))}`;
}

/** What a holding is worth: the smaller it is, the more decimals. */
export function formatUsdValue(value: number, isHidden = false): string {
  if (isHidden) return HIDDEN;
  if (!isFiniteNumber(value)) return MISSING;
  if (value >= 1000) return formatWholeUsd(value);
  if (value >= 1) return formatUsd(value);
  // From one cent up four decimals, below that six: 0.12345 gives "$0.1235" and 0.000123456 gives
  // "$0.000123".
  return `$${grouped(value, 2, value >= 0.01 ? 4 : 6)}`;
}

export function formatTokenPrice(price: number): string {
  if (!isFiniteNumber(price) || price <= 0) return '$0.00';
  // `toFixed` keeps trailing zeros, so 0.005 reads "$0.005000".
  if (price < 1) return `$${price.toFixed(price < 0.01 ? 6 : 4)}`;
  return formatUsd(price);
}

/** Empty when nothing is held. */
export function formatTokenAmount(amount: number | null | undefined, isHidden = false): string {
  if (isHidden) return HIDDEN;
  // The first test also catches NaN, null and undefined.
  if (!amount || amount < 0) return '';
  if (amount >= 1000) return grouped(amount, 0, 2);
  if (amount >= 1) return grouped(amount, 2, 4);
  return amount >= 0.0001 ? grouped(amount, 4, 6) : '<0.0001';
}

/** 1.234 → "+1.23%", -1.5 → "-1.50%". */
export const formatPriceChange = (percent: number): string =>
  formatStrictlySignedPercent(percent, 2) ?? MISSING;

type DayPrices = Readonly<Record<string, { value: number; priceChange24h?: number } | undefined>>;

/** What the holdings gained over a day, in dollars and in percent of their worth. Prices are by lower-case address. */
export function calculate24hPnL(
  holdings: readonly { address: string; uiAmount: number }[],
  prices?: DayPrices | null,
): { totalPnL: number; percentageChange: number } {
  let total = 0;
  let totalPnL = 0;
  for (const { address, uiAmount } of holdings) {
    const price = prices?.[address.toLowerCase()];
    if (!price) continue;
    const worth = uiAmount * price.value;
    total += worth;
    // The change is taken from present worth, so the percentage below is an average weighted by
    // worth: $300 at +10% and $100 at -10% give $20, or 5%.
    totalPnL += (worth * (price.priceChange24h ?? 0)) / 100;
  }
  // With nothing priced the total is 0, and dividing by it would give NaN.
  return { totalPnL, percentageChange: total === 0 ? 0 : (totalPnL / total) * 100 };
}
