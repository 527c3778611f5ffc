import { formatNumberToMaxDecimals } from '@/ui/inputs/amountText';
import { toLatinDigits } from '@/ui/inputs/digits';

/** The keys of a number keyboard in grid order, three to a row. */
export const NUMBER_KEYS = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '.', '0', 'back'] as const;
export type NumberKey = (typeof NUMBER_KEYS)[number];

/** The amount after a key, or undefined when the key changes nothing. Limits are the owner's business. */
export function typeAmountKey(current: string, key: string): string | undefined {
  if (key === '.') {
    if (current.includes('.')) return undefined;
    return current === '' ? '0.' : `${current}.`;
  }
  return current === '0' ? key : current + key;
}

/**
 * A text from the clipboard as plain amount text, undefined when it is not an amount and nothing else. It is read as
 * the app writes amounts ("1,234.5"); the writing with a decimal comma is taken where the first cannot be meant.
 */
export function readPastedAmount(text: string): string | undefined {
  const bare = toLatinDigits(text)
    .trim()
    .replace(/^(?:[$€£¥₿]|[A-Z]{3,5}\s)\s*|\s*(?:[$€£¥₿]|\s[A-Za-z]{3,5})$/g, '');
  const pointed = [/^\d*\.?\d*$/, /^[1-9]\d{0,2}(?:,\d{3})+(?:\.\d*)?$/].some((form) => form.test(bare));
  const commaed = [/^\d*,\d*$/, /^\d{1,3}(?:[.\s]\d{3})+,\d*$/].some((form) => form.test(bare));
  if (!/\d/.test(bare) || (!pointed && !commaed)) return undefined;
  const plain = pointed ? bare.replace(/,/g, '') : bare.replace(/[.\s]/g, '').replace(',', '.');
  const [whole = '', fraction] = plain.split('.');
  const digits = whole.replace(/^0+(?=\d)/, '') || '0';
  return fraction ? `${digits}.${fraction}` : digits;
}

/** The lower of an amount and its cap. A capped amount is the cap's own text, to the last digit. */
export function capAmount(amount: string, cap: string): string {
  const [first, second] = toSameUnits(amount, cap);
  return first > second ? cap : amount;
}

/**
 * A whole percentage of a balance, cut to the decimals that the amount may have. All of it is the balance's exact
 * text, never a product.
 */
export function shareOfBalance(balance: string, percent: number, maxDecimals?: number): string {
  if (percent >= 100) return balance;
  const { digits, decimals } = readUnits(balance);
  const share = (digits * BigInt(Math.max(0, Math.round(percent)))).toString().padStart(decimals + 3, '0');
  const point = share.length - decimals - 2;
  return formatNumberToMaxDecimals(`${share.slice(0, point)}.${share.slice(point)}`, maxDecimals);
}

/** The whole percentage of a balance that an amount is, for a slider that follows the typed text. */
export function percentOfBalance(amount: string, balance: string): number {
  const [part, whole] = toSameUnits(amount, balance);
  if (whole <= 0n) return 0;
  return Number(part >= whole ? 100n : (part * 200n + whole) / (whole * 2n));
}

function readUnits(amount: string): { digits: bigint; decimals: number } {
  const [whole = '', fraction = ''] = amount.split('.');
  const digits = whole + fraction;
  return { digits: /^\d+$/.test(digits) ? BigInt(digits) : 0n, decimals: fraction.length };
}

function toSameUnits(first: string, second: string): [bigint, bigint] {
  const [a, b] = [readUnits(first), readUnits(second)];
  const decimals = Math.max(a.decimals, b.decimals);
  const scale = ({ digits, decimals: own }: typeof a) => digits * 10n ** BigInt(decimals - own);
  return [scale(a), scale(b)];
}
