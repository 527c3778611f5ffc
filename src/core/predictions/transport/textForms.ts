import * as v from 'valibot';
import { DateText, DecimalText, Identifier, PositiveWhole } from '@/core/schemas';

/** The written forms of amounts and ids that money answers must have. */

export const isText = (value: unknown): value is string => typeof value === 'string';
export const isFilled = (value: unknown): value is string => isText(value) && value !== '';
export const isDecimal = (value: unknown): value is string => v.is(DecimalText, value);
export const isIdentifier = (value: unknown): value is string => v.is(Identifier, value);
export const isDate = (value: unknown): value is string => v.is(DateText, value);
export const isHex = (value: unknown, digits: number): value is string =>
  isText(value) && value.length === digits + 2 && /^0x[0-9a-fA-F]+$/.test(value);
export const isPositiveWhole = (value: unknown): value is number => v.is(PositiveWhole, value);

/** An outcome token's number: below 2^256, written without a leading zero. */
export function isTokenId(value: unknown): value is string {
  return isText(value) && /^[1-9]\d{0,77}$/.test(value) && BigInt(value) < 2n ** 256n;
}

export const isNullOr = (value: unknown, isGood: (value: unknown) => boolean): boolean =>
  value === null || isGood(value);
export const isOneOf = (value: unknown, choices: readonly unknown[]): boolean => choices.includes(value);
