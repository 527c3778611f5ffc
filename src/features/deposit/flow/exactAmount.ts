import { compareDecimalStrings, normalizeDecimalString } from '@/core/chains/decimalAmounts';

/** What was typed, written as the backend writes amounts: it must come back letter by letter. Null until it is one. */
export function readExactAmount(typed: string): string | null {
  const amount = normalizeDecimalString(typed.replace(/^\./, '0.').replace(/\.$/, ''));
  return amount !== null && compareDecimalStrings(amount, '0') === 1 ? amount : null;
}
