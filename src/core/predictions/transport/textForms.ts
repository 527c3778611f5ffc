import * as v from 'valibot';
import { isRecord } from '@/core/records';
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

/** An amount with more digits than the app counts with. */
const LONG_AMOUNT = /^(\d+\.\d{8})\d+$/;

/** For an answer that is shown or followed, not signed. Hands on the same value where no amount in it is too long. */
export const cutAmounts = <Value>(value: Value): Value => cut(value) as Value;

function cut(value: unknown): unknown {
  if (isText(value)) return value.replace(LONG_AMOUNT, '$1');
  if (Array.isArray(value)) {
    const items = value.map(cut);
    return items.some((one, index) => one !== value[index]) ? items : value;
  }
  if (!isRecord(value)) return value;
  const fields = Object.entries(value).map(([name, one]) => [name, cut(one)] as const);
  return fields.some(([name, one]) => one !== value[name]) ? Object.fromEntries(fields) : value;
}
