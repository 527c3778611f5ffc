import { typeAmountKey } from './amountKeys';

/** How the keypad edits the amounts, prices and share counts of the trade screens. */

/** The text after a digit or ".". A key that would add more decimals than allowed changes nothing. */
export function appendKeypadKey(current: string, key: string, maxDecimals: number): string {
  const next = typeAmountKey(current, key) ?? current;
  const fraction = next.split('.')[1];
  const fits = fraction === undefined || (maxDecimals > 0 && fraction.length <= maxDecimals);
  return fits ? next : current;
}

export const backspaceKeypadValue = (current: string): string => current.slice(0, -1) || '0';
