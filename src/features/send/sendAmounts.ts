import type { AssetQuantity } from '@/core/assets/portfolio/portfolioToken';
import { formatRawAmount, legacyNumberToDecimalString } from '@/core/chains/decimalAmounts';

/** Amounts between what is typed and what is sent. Sums are made in whole base units, never in floating point. */

/** An amount held in base units. */
export type SendQuantity = Pick<AssetQuantity, 'raw' | 'decimals'>;

export const isPlainInteger = (text: string): boolean => /^(0|[1-9]\d*)$/.test(text);

/** Cuts typed text to the decimals that the token has. A point at the end stays, so that typing can go on. */
export function clampDecimalInput(text: string, maximumDecimals: number): string {
  const typed = text.replace(',', '.');
  if (typed.endsWith('.')) return `${clampDecimalInput(typed.slice(0, -1), maximumDecimals)}.`;
  const [whole = '', fraction = ''] = typed.split('.');
  return fraction.length > maximumDecimals ? `${whole}.${fraction.slice(0, maximumDecimals)}` : typed;
}

/** The exact base units, 0 included; null when the text is no amount or finer than the token. */
export function decimalAmountToRawOrNull(text: string, decimals: number): bigint | null {
  if (!Number.isInteger(decimals) || decimals < 0) return null;
  const match = /^(\d+)(?:\.(\d+))?$/.exec(text.trim());
  const [, whole = '', fraction = ''] = match ?? [];
  if (!match || fraction.length > decimals) return null;
  return BigInt(whole + fraction.padEnd(decimals, '0'));
}

export const isPositiveDecimalAmount = (text: string, decimals: number): boolean =>
  (decimalAmountToRawOrNull(text, decimals) ?? 0n) > 0n;

export function isAmountWithinQuantity(
  text: string,
  decimals: number,
  quantity: SendQuantity | null | undefined,
): boolean {
  const raw = decimalAmountToRawOrNull(text, decimals);
  if (!raw || !quantity || !isPlainInteger(quantity.raw) || quantity.decimals !== decimals) return false;
  return raw <= BigInt(quantity.raw);
}

/** A share of a balance, cut off to whole base units. */
export function percentageOfQuantity({ raw, decimals }: SendQuantity, percent: number): string {
  if (!isPlainInteger(raw)) return '0';
  return formatRawAmount((BigInt(raw) * BigInt(percent)) / 100n, decimals);
}

/** What is left of a balance after a fee that may still rise by `bufferBasisPoints`. */
export function subtractFeeWithBuffer(
  { raw, decimals }: SendQuantity,
  fee: string,
  bufferBasisPoints = 1000,
): string {
  const feeRaw = decimalAmountToRawOrNull(fee, decimals);
  if (!isPlainInteger(raw) || feeRaw === null) return '0';
  const buffered = (feeRaw * BigInt(10_000 + bufferBasisPoints) + 9999n) / 10_000n;
  const left = BigInt(raw) - buffered;
  return left > 0n ? formatRawAmount(left, decimals) : '0';
}

/** For balances and fees that arrive as numbers. */
export const legacyNumberToDecimal = (value: number, maximumFractionDigits: number): string =>
  value > 0 ? (legacyNumberToDecimalString(value, maximumFractionDigits) ?? '0') : '0';

/** A short form to look at, cut off and never rounded up. What is no amount comes back as it is. */
export function formatSendAmountForDisplay(text: string, maximumFractionDigits = 6): string {
  const trimmed = text.trim();
  if (!/^\d+(\.\d*)?$/.test(trimmed)) return text;
  const [whole = '', fraction = ''] = trimmed.split('.');
  const digits = Math.max(1, maximumFractionDigits);
  if (fraction.length <= digits) return trimmed;
  const shown = fraction.slice(0, digits);
  const isLost = /^0+$/.test(whole + shown) && /[1-9]/.test(fraction);
  return isLost ? `< 0.${'0'.repeat(digits - 1)}1` : `${whole}.${shown}`;
}
