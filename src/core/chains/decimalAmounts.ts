/**
 * Amounts between what a person types and what is signed: decimal text on one side, whole base units on the
 * other. Nothing here goes through floating point; a result is exact, or there is none.
 */

const DECIMAL = /^([+-]?)(\d+)(?:\.(\d+))?$/;

interface DecimalParts {
  /** All digits as one whole number; the value is `coefficient / 10 ** scale`. */
  coefficient: bigint;
  scale: number;
}

/** The one way to write a decimal text: no "+", no needless zeros, never "-0". Null when it is not one. */
export function normalizeDecimalString(text: string): string | null {
  const match = DECIMAL.exec(text.trim());
  if (!match) return null;
  const [, sign, integer = '', fraction = ''] = match;
  const whole = integer.replace(/^0+(?=\d)/, '');
  const rest = fraction.replace(/0+$/, '');
  const plain = rest ? `${whole}.${rest}` : whole;
  return sign === '-' && plain !== '0' ? `-${plain}` : plain;
}

/** An entered amount in the token's base units. It must fit the token's decimals exactly and be above zero. */
export function decimalAmountToRaw(amount: string, decimals: number): string {
  if (!Number.isInteger(decimals) || decimals < 0) {
    throw new Error('Token decimals must be a non-negative integer.');
  }
  const match = /^(\d+)(?:\.(\d+))?$/.exec(amount.trim());
  if (!match) throw new Error('Amount must be a positive decimal string.');
  const [, integer = '', fraction = ''] = match;
  if (fraction.length > decimals) {
    throw new Error(`Amount exceeds the token's ${decimals} decimal places.`);
  }
  const raw = BigInt(integer + fraction.padEnd(decimals, '0'));
  if (raw === 0n) throw new Error('Amount must be greater than zero.');
  return String(raw);
}

/** Base units as decimal text of whole tokens. */
export function formatRawAmount(raw: string | bigint, decimals: number): string {
  const value = BigInt(raw);
  const sign = value < 0n ? '-' : '';
  const digits = String(value < 0n ? -value : value).padStart(decimals + 1, '0');
  if (decimals === 0) return sign + digits;
  const fraction = digits.slice(-decimals).replace(/0+$/, '');
  const whole = digits.slice(0, -decimals);
  return sign + (fraction ? `${whole}.${fraction}` : whole);
}

/** For amounts that older code still holds as floating-point numbers. */
export function legacyNumberToDecimalString(value: number, maximumFractionDigits = 20): string | null {
  if (!Number.isFinite(value)) return null;
  // The shortest digits that give this number, which every engine writes alike; `Intl` differs from phone to phone.
  const [mantissa = '', exponent] = Math.abs(value).toExponential().split('e');
  const digits = mantissa.replace('.', '');
  const shift = Number(exponent) - (digits.length - 1) + maximumFractionDigits;
  const power = 10n ** BigInt(Math.abs(shift));
  const units = shift >= 0 ? BigInt(digits) * power : (BigInt(digits) + power / 2n) / power;
  return formatRawAmount(value < 0 ? -units : units, maximumFractionDigits);
}

/** -1, 0 or 1 by value; null when either text is not a decimal. */
export function compareDecimalStrings(a: string, b: string): -1 | 0 | 1 | null {
  const first = getDecimalParts(a);
  const second = getDecimalParts(b);
  if (!first || !second) return null;
  const scale = Math.max(first.scale, second.scale);
  const difference = atScale(first, scale) - atScale(second, scale);
  if (difference === 0n) return 0;
  return difference > 0n ? 1 : -1;
}

/** The exact sum; null when any of the texts is not a decimal. */
export function addDecimalStrings(texts: readonly string[]): string | null {
  const parts = texts.map(getDecimalParts);
  const known = parts.filter((part) => part !== null);
  if (known.length < parts.length) return null;
  const scale = Math.max(0, ...known.map((part) => part.scale));
  return formatRawAmount(
    known.reduce((sum, part) => sum + atScale(part, scale), 0n),
    scale,
  );
}

/** The quotient, cut off (never rounded) after `scale` fraction digits; null for a divisor of zero. */
export function divideDecimalStrings(dividend: string, divisor: string, scale = 18): string | null {
  if (!Number.isInteger(scale) || scale < 0) return null;
  const above = getDecimalParts(dividend);
  const below = getDecimalParts(divisor);
  if (!above || !below || below.coefficient === 0n) return null;
  const quotient =
    (above.coefficient * 10n ** BigInt(below.scale + scale)) /
    (below.coefficient * 10n ** BigInt(above.scale));
  return formatRawAmount(quotient, scale);
}

function getDecimalParts(text: string): DecimalParts | null {
  const canonical = normalizeDecimalString(text);
  if (canonical === null) return null;
  const [integer = '', fraction = ''] = canonical.split('.');
  return { coefficient: BigInt(integer + fraction), scale: fraction.length };
}

const atScale = ({ coefficient, scale }: DecimalParts, wanted: number): bigint =>
  coefficient * 10n ** BigInt(wanted - scale);
