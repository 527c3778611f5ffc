import { decimalAmountToRaw, legacyNumberToDecimalString } from '@/core/chains/decimalAmounts';

/**
 * An amount of whole tokens in base units. A text has to fit exactly; a number's tail beyond the token's decimals comes
 * from calculating, and is cut off. Fails unless something is left.
 */
export function toBaseUnits(amount: string | number, decimals: number): bigint {
  if (typeof amount === 'string') return BigInt(decimalAmountToRaw(amount, decimals));
  const [whole = '', fraction = ''] = (legacyNumberToDecimalString(amount) ?? '').split('.');
  const kept = fraction.slice(0, decimals);
  return BigInt(decimalAmountToRaw(kept ? `${whole}.${kept}` : whole, decimals));
}
