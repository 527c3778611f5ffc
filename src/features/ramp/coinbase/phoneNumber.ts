import { keepDigits } from '@/ui/inputs/digits';

export interface PhoneCountry {
  /** "US". */
  iso2: string;
  name: string;
  /** "+1". */
  dialCode: string;
  nationalNumberLength?: number;
  placeholder: string;
}

export const US_PHONE_COUNTRY: PhoneCountry = {
  iso2: 'US',
  name: 'United States',
  dialCode: '+1',
  nationalNumberLength: 10,
  placeholder: '(415) 555-1234',
};

const country = (
  iso2: string,
  name: string,
  dialCode: string,
  nationalNumberLength: number,
  placeholder: string,
): PhoneCountry => ({ iso2, name, dialCode, nationalNumberLength, placeholder });

export const DEFAULT_PHONE_COUNTRIES: readonly PhoneCountry[] = [
  US_PHONE_COUNTRY,
  country('CA', 'Canada', '+1', 10, '(416) 555-1234'),
  country('GB', 'United Kingdom', '+44', 10, '7400 123456'),
  country('MA', 'Morocco', '+212', 9, '6 12 34 56 78'),
  country('FR', 'France', '+33', 9, '6 12 34 56 78'),
  country('DE', 'Germany', '+49', 10, '1512 3456789'),
  country('ES', 'Spain', '+34', 9, '612 34 56 78'),
  country('IT', 'Italy', '+39', 10, '312 345 6789'),
  country('MX', 'Mexico', '+52', 10, '55 1234 5678'),
  country('BR', 'Brazil', '+55', 11, '11 91234-5678'),
];

/** A number of the United States as "+14155551234", however it was typed. */
export function normalizePhone(text: string): string | undefined {
  const trimmed = text.trim();
  if (/^\+1\d{10}$/.test(trimmed)) return trimmed;
  const digits = keepDigits(text);
  if (digits.length === 10) return `+1${digits}`;
  return digits.length === 11 && digits.startsWith('1') ? `+${digits}` : undefined;
}

/** The digits of the number itself: without the country's code, and no more than the country has. */
export function readNationalDigits(
  typed: string,
  { dialCode, nationalNumberLength = 15 }: PhoneCountry,
): string {
  const digits = keepDigits(typed);
  const code = dialCode.slice(1);
  const isWhole = digits.startsWith(code) && digits.length === code.length + nationalNumberLength;
  return (isWhole ? digits.slice(code.length) : digits).slice(0, nationalNumberLength);
}

/** The digits so far, grouped like the country's example: "(415) 5". */
export function groupNationalDigits(digits: string, { placeholder }: PhoneCountry): string {
  let grouped = '';
  let count = 0;
  for (const sign of placeholder) {
    if (count === digits.length) return grouped;
    grouped += /\d/.test(sign) ? digits[count++] : sign;
  }
  return grouped + digits.slice(count);
}

/** The flag of a two-letter country code; anything else stays as it is. */
export function getCountryFlag(iso2: string): string {
  const code = iso2.trim().toUpperCase();
  if (!/^[A-Z]{2}$/.test(code)) return code;
  return String.fromCodePoint(...[...code].map((letter) => 127462 + letter.charCodeAt(0) - 65));
}
