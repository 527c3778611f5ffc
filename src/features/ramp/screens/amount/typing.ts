import { keepDigits, toLatinDigits } from '@/ui/inputs/digits';

/** How the keypad types an amount, a phone number of the United States and a code. "back" deletes. */

export const PHONE_DIGITS = 10;
export const CODE_DIGITS = 6;

export function typeAmount(amount: string, key: string): string {
  if (key === 'back') return normalizeAmount(amount.slice(0, -1));
  if (key === '.' && amount.includes('.')) return amount;
  return normalizeAmount(amount === '0' && key !== '.' ? key : amount + key);
}

/** No leading zeros, and cents at most. A point at the end stays: more may follow. */
function normalizeAmount(amount: string): string {
  const [whole = '', decimals] = amount.split('.');
  const digits = whole.replace(/^0+(?=\d)/, '') || '0';
  return decimals === undefined ? digits : `${digits}.${decimals.slice(0, 2)}`;
}

/** The ten digits, or those that are there, without the country code. */
export function readPhoneDigits(phoneNumber: string): string {
  const trimmed = toLatinDigits(phoneNumber).trim();
  const isInternational = trimmed.startsWith('+1');
  const digits = (isInternational ? trimmed.slice(2) : trimmed).replace(/\D/g, '');
  const hasCountryCode = !isInternational && digits.length > PHONE_DIGITS && digits.startsWith('1');
  return (hasCountryCode ? digits.slice(1) : digits).slice(0, PHONE_DIGITS);
}

export function typePhoneNumber(phoneNumber: string, key: string): string {
  const digits = typeDigits(readPhoneDigits(phoneNumber), key, PHONE_DIGITS);
  return digits && `+1${digits}`;
}

export const readCodeDigits = (code: string): string => keepDigits(code).slice(0, CODE_DIGITS);

export const typeCode = (code: string, key: string): string =>
  typeDigits(readCodeDigits(code), key, CODE_DIGITS);

function typeDigits(digits: string, key: string, length: number): string {
  if (key === 'back') return digits.slice(0, -1);
  return /^\d$/.test(key) && digits.length < length ? digits + key : digits;
}

/** "(415) 55_-____". */
export function showPhoneDigits(digits: string): string {
  const padded = digits.padEnd(PHONE_DIGITS, '_');
  return `(${padded.slice(0, 3)}) ${padded.slice(3, 6)}-${padded.slice(6)}`;
}
