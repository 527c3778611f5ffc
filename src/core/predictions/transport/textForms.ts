import { isRecord, type UnknownRecord } from '@/core/records';

/** The written forms of amounts and ids that money answers must have. */

const DECIMAL = /^(0|[1-9]\d*)(\.\d{1,8})?$/;
const BASE_UNITS = /^(0|[1-9]\d*)$/;
const IDENTIFIER = /^[A-Za-z0-9_-]{8,128}$/;

export const isText = (value: unknown): value is string => typeof value === 'string';
export const isFilled = (value: unknown): value is string => isText(value) && value !== '';
/** "0.5" and "12", with at most 8 digits after the point. */
export const isDecimal = (value: unknown): value is string => isText(value) && DECIMAL.test(value);
/** A whole amount in a token's smallest unit. */
export const isBaseUnits = (value: unknown): value is string => isText(value) && BASE_UNITS.test(value);
export const isIdentifier = (value: unknown): value is string => isText(value) && IDENTIFIER.test(value);
export const isDate = (value: unknown): value is string =>
  isText(value) && Number.isFinite(Date.parse(value));
export const isHex = (value: unknown, digits: number): value is string =>
  isText(value) && value.length === digits + 2 && /^0x[0-9a-fA-F]+$/.test(value);
/** A whole number from 1 on that a number can hold exactly. */
export const isPositiveWhole = (value: unknown): value is number =>
  Number.isSafeInteger(value) && Number(value) > 0;

/** An outcome token's number: below 2^256, written without a leading zero. */
export function isTokenId(value: unknown): value is string {
  return isText(value) && /^[1-9]\d{0,77}$/.test(value) && BigInt(value) < 2n ** 256n;
}

/** Only undefined counts as absent; null does not. */
export const isAbsentOr = (value: unknown, isGood: (value: unknown) => boolean): boolean =>
  value === undefined || isGood(value);
export const isNullOr = (value: unknown, isGood: (value: unknown) => boolean): boolean =>
  value === null || isGood(value);
export const isOneOf = (value: unknown, choices: readonly unknown[]): boolean => choices.includes(value);
export const recordOf = (value: unknown): UnknownRecord | undefined => (isRecord(value) ? value : undefined);
