/** Decimals that an amount may have when nobody says otherwise. */
export const MAX_AMOUNT_DECIMALS = 6;

/**
 * What a person typed or pasted as plain amount text: digits with at most one point, no leading zeros. Further
 * decimals are cut, never rounded. A point that was just typed stays.
 */
export function sanitizeAmountInput(text: string, maxDecimals = MAX_AMOUNT_DECIMALS): string {
  const [integer = '', ...rest] = text.replace(/[^0-9.]/g, '').split('.');
  const whole = integer.replace(/^0+(?=\d)/, '') || '0';
  if (rest.length === 0) return whole;
  const digits = rest.join('');
  if (digits === '') return `${whole}.`;
  const fraction = digits.slice(0, Math.max(0, maxDecimals));
  return fraction === '' ? whole : `${whole}.${fraction}`;
}

/** A value in plain notation with at most so many decimals, cut toward zero; "0" when it is not a number. */
export function formatNumberToMaxDecimals(value: string | number, maxDecimals = MAX_AMOUNT_DECIMALS): string {
  const parts = /^([+-]?)(\d*)\.?(\d*)(?:e([+-]?\d{1,3}))?$/i.exec(String(value).trim());
  const [, sign, integer = '', fraction = '', exponent = '0'] = parts ?? [];
  const digits = integer + fraction;
  if (digits === '') return '0';
  // The exponent moves the point; zeros fill the places it moves over.
  const point = integer.length + Number(exponent);
  const padded = '0'.repeat(Math.max(0, -point)) + digits.padEnd(point, '0');
  const whole = padded.slice(0, Math.max(0, point)).replace(/^0+/, '') || '0';
  const decimals = padded.slice(Math.max(0, point)).slice(0, Math.max(0, maxDecimals)).replace(/0+$/, '');
  const text = decimals ? `${whole}.${decimals}` : whole;
  return sign === '-' && text !== '0' ? `-${text}` : text;
}

/**
 * One backspace on an amount of which the screen shows only so many decimals: the hidden digits go together with the
 * last visible character.
 */
export function backspaceVisibleNumericInput(text: string, maxDecimals: number): string {
  const decimals = Math.max(0, maxDecimals);
  const [integer = '', fraction = ''] = text.split('.');
  if (fraction.length <= decimals) return text.slice(0, -1);
  const whole = integer || '0';
  const visible = decimals > 0 ? `${whole}.${fraction.slice(0, decimals)}` : whole;
  return visible.slice(0, -1);
}
