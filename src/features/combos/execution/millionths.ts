import * as v from 'valibot';
import { formatRawAmount, legacyNumberToDecimalString } from '@/core/chains/decimalAmounts';

/** Combos count dollars and shares in millionths. A digit too many is cut off: nobody gets or gives more than there is. */
export function cutToMillionths(amount: string): string {
  const [, whole = '', fraction = ''] = /^(\d+)(?:\.(\d*))?$/.exec(amount.trim()) ?? [];
  return String(BigInt(`0${whole}${fraction.slice(0, 6).padEnd(6, '0')}`));
}

/** An amount however exactly it is written, as decimal text of whole millionths. */
export const MillionthsText = v.pipe(
  v.union([v.string(), v.number()]),
  v.transform((amount) =>
    typeof amount === 'number' ? (legacyNumberToDecimalString(amount) ?? '') : amount,
  ),
  v.regex(/^\d+(\.\d*)?$/),
  v.transform((amount) => formatRawAmount(cutToMillionths(amount), 6)),
);
