import { formatUnits, parseUnits } from 'viem';

/** Dollars, prices and sizes on the exchange are all whole numbers of hundred-millionths. */
export const DECIMALS = 8;
export const ONE = 10n ** BigInt(DECIMALS);

/** Decimal text that the exchange can count exactly. */
export const DECIMAL_TEXT = /^\d+(\.\d{1,8}0*)?$/;

export const units = (value: string | number): bigint =>
  parseUnits(typeof value === 'number' ? value.toFixed(DECIMALS) : value, DECIMALS);

export const text = (amount: bigint): string => formatUnits(amount, DECIMALS);

export const valueAt = (price: bigint, size: bigint): bigint => (price * size) / ONE;

/** The smallest amount that can be written with so many decimals. */
export const stepOf = (decimals: number): bigint => 10n ** BigInt(DECIMALS - decimals);

export const min = (a: bigint, b: bigint): bigint => (a < b ? a : b);
export const max = (a: bigint, b: bigint): bigint => (a > b ? a : b);
export const abs = (amount: bigint): bigint => max(amount, -amount);
export const sum = (amounts: readonly bigint[]): bigint => amounts.reduce((all, one) => all + one, 0n);

/** Everywhere else a dollar has 6 decimals. */
export const fromMicro = (micro: bigint): bigint => micro * 100n;
export const toMicro = (amount: bigint): bigint => amount / 100n;
