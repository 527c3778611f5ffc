import { formatNumber } from '@/platform/formats';

type DollarFormatter = (value: number) => string;

let formatDollars: DollarFormatter = (value) =>
  formatNumber(value, { style: 'currency', currency: 'USD', maximumFractionDigits: 4 });

/** The app's own writing of dollar prices, so that a price reads the same in every place. Set once at start-up. */
export function setDollarFormatter(formatter: DollarFormatter): void {
  formatDollars = formatter;
}

export interface PriceFormat {
  /** The value is a fraction; 0.5 is 50 percent. */
  percent?: boolean;
  showDollarSign?: boolean;
  decimals?: number;
}

export function formatPriceText(
  value: number,
  { percent = false, showDollarSign = true, decimals }: PriceFormat = {},
): string {
  if (percent) return `${(value * 100).toFixed(decimals ?? 2)}%`;
  if (!showDollarSign) return decimals === undefined ? String(value) : value.toFixed(decimals);
  return value > 0 && value < 0.0001 ? formatTinyPrice(value) : formatDollars(value);
}

const SUPERSCRIPTS = '⁰¹²³⁴⁵⁶⁷⁸⁹';

/** "$0.0³123" for 0.0000123: the raised figure counts the zeros after the first one. */
function formatTinyPrice(value: number): string {
  const digits = value.toFixed(12).slice(2);
  const zeros = /^0*/.exec(digits)?.[0].length ?? 0;
  const raised = [...String(zeros - 1)].map((digit) => SUPERSCRIPTS[Number(digit)]).join('');
  return `$0.0${raised}${digits.slice(zeros, zeros + 3)}`;
}
