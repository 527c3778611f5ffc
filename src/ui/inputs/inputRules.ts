import { getDecimalSign } from '@/platform/locale';
import { t } from '@/ui/language';
import { keepDigits, toLatinDigits } from './digits';

/** What a field takes: it decides the keyboard and which characters survive typing and pasting. */
export type InputType = 'text' | 'email' | 'number' | 'amount' | 'address' | 'pin' | 'otp' | 'password';

export interface InputRule {
  required?: boolean;
  pattern?: RegExp;
  minLength?: number;
  maxLength?: number;
  /** True passes, false fails, a text fails with that message. */
  custom?: (text: string) => boolean | string;
  /** Replaces the usual message of the checks above. */
  message?: string;
}

/** Types whose texts are cut to length after cleaning: a pasted blank must not cost a character. */
export const cutAfterCleaning: ReadonlySet<InputType> = new Set(['address', 'pin', 'otp']);

const keepAmountSigns = (text: string): string => toLatinDigits(text).replace(/[^0-9.,]/g, '');

/**
 * Many keyboards have a comma where others have a point. On a device that writes "10,5", a single comma is the decimal
 * one. On others it parts thousands in "1,234", which in "0,125" and "10,5" it cannot. In "1.234,5" the point does.
 */
function hasDecimalComma(text: string): boolean {
  if (!/^[^,]*,\d*$/.test(text)) return false;
  const isUsual = getDecimalSign() === ',';
  if (text.includes('.')) return /^[1-9]\d{0,2}(?:\.\d{3})+,/.test(text) && (isUsual || !text.endsWith(','));
  return isUsual || !/^[1-9]\d{0,2},\d{3}$/.test(text);
}

/**
 * What an amount field shows while somebody types: "1,5" may yet become "1,500", which is another number. Undefined when
 * the comma has been decided, or there is none.
 */
export function keepOpenComma(typed: string): string | undefined {
  const text = keepAmountSigns(typed);
  return getDecimalSign() !== ',' && /^[1-9]\d{0,2}(?:,\d{3})*,\d{0,3}$/.test(text) ? text : undefined;
}

/** Keeps what a field of this type can hold. */
export function cleanInput(
  type: InputType,
  text: string,
  { decimals, maxLength }: { decimals: number; maxLength?: number },
): string {
  switch (type) {
    case 'amount': {
      const typed = keepAmountSigns(text);
      const pointed = hasDecimalComma(typed) ? typed.replaceAll('.', '').replace(',', '.') : typed;
      const [whole = '', ...rest] = pointed.replaceAll(',', '').split('.');
      return rest.length === 0 ? whole : `${whole}.${rest.join('').slice(0, Math.max(0, decimals))}`;
    }
    case 'address':
      return text.replace(/[^0-9A-Za-z]/g, '').slice(0, maxLength);
    case 'pin':
      return keepDigits(text).slice(0, maxLength ?? 4);
    case 'otp':
      return keepDigits(text).slice(0, maxLength ?? 6);
    default:
      return text;
  }
}

/** The message of the first check that fails, or undefined when the text passes them all. */
export function findInputFault(text: string, rules: readonly InputRule[]): string | undefined {
  for (const { required, pattern, minLength, maxLength, custom, message } of rules) {
    if (required && text === '') return message ?? t('input.required', 'This field is required');
    // A pattern may be sticky or global and remember its last match.
    if (pattern && text.search(pattern) < 0) return message ?? t('input.pattern', 'Invalid format');
    if (minLength && text.length < minLength) {
      return (
        message ??
        t('input.minLength', 'Minimum {{minLength}} characters required', { minLength: String(minLength) })
      );
    }
    if (maxLength && text.length > maxLength) {
      return (
        message ??
        t('input.maxLength', 'Maximum {{maxLength}} characters allowed', { maxLength: String(maxLength) })
      );
    }
    const answer = custom?.(text);
    if (typeof answer === 'string') return answer;
    if (answer === false) return message ?? t('input.custom', 'Validation failed');
  }
  return undefined;
}
