/** USDC on the exchange as whole units of 0.00000001, the finest step of a spot balance. */
import {
  formatRawAmount,
  legacyNumberToDecimalString,
  normalizeDecimalString,
} from '@/core/chains/decimalAmounts';

/** The exchange's own id of USDC, by which the bridge names what lies in spot. It has another name for what lies in perps. */
export const SPOT_USDC = '0x6d1e7cde53ba9467b783cb7c530ce054';
export const PERPS_USDC = `0x${'0'.repeat(32)}`;

/** Both are the same dollars of one account. */
export const isExchangeUsdc = (currency: string): boolean =>
  [SPOT_USDC, PERPS_USDC].includes(currency.toLowerCase());

/** In USDC. Hand on what a person typed as text. */
export type UsdcAmount = number | string;

const DECIMALS = 8;
/** A transfer between spot and perps has six decimals. */
const TRANSFER_STEP = 100n;

/** Null when it is no amount. A text is cut off after the last unit; a number is rounded, which drops its noise. */
export function readUsdc(amount: UsdcAmount | null | undefined): bigint | null {
  const text =
    typeof amount === 'number'
      ? legacyNumberToDecimalString(amount, DECIMALS)
      : normalizeDecimalString(amount ?? '');
  if (text === null) return null;
  const [whole = '', fraction = ''] = text.split('.');
  return BigInt(whole + fraction.slice(0, DECIMALS).padEnd(DECIMALS, '0'));
}

export const usdcUnits = (amount: UsdcAmount | null | undefined): bigint => readUsdc(amount) ?? 0n;

export const usdcNumber = (units: bigint): number => Number(formatRawAmount(units, DECIMALS));

export const atLeastZero = (units: bigint): bigint => (units > 0n ? units : 0n);

export const smallerOf = (a: bigint, b: bigint): bigint => (a < b ? a : b);

/** A balance that is one unit short still covers the amount. */
export const covers = (balance: bigint, amount: bigint): boolean => balance + 1n >= amount;

const roundDown = (units: bigint) => units - (units % TRANSFER_STEP);
const roundUp = (units: bigint) => roundDown(units + TRANSFER_STEP - 1n);

/** An amount as a transfer between spot and perps names it: rounded up to the micro-dollar. */
export const formatHyperliquidUsdAmount = (amount: UsdcAmount): string =>
  formatRawAmount(roundUp(atLeastZero(usdcUnits(amount))), DECIMALS);

/** The same, but never more than the source holds. */
export const transferAmount = (units: bigint, source: bigint): string =>
  formatRawAmount(smallerOf(roundUp(units), roundDown(source)), DECIMALS);
