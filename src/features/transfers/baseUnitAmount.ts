/**
 * An entered amount in the token's base units; null when it is no amount above zero. Digits beyond the token's decimals
 * are cut off, so an amount below one base unit gives "0": callers refuse that one too.
 */
export function formatAmount(amount: string, decimals: number): string | null {
  const [, whole = '', fraction = ''] = /^(\d*)\.?(\d*)$/.exec(amount.trim()) ?? [];
  if (!/[1-9]/.test(whole + fraction)) return null;
  return String(BigInt(whole + fraction.slice(0, decimals).padEnd(decimals, '0')));
}
