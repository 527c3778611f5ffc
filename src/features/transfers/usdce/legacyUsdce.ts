import { groupDigits } from '@/core/figures';
import { createPersonStore } from '@/core/stores/createStore';

/** In base units. Strangers send less than that to catch people's eyes, and nobody has to convert it. */
const CENT = 10_000n;

/** Base units of the older dollar, which trading does not take; 0 for less than a cent, and for what is no whole number. */
export function parseLegacyUsdceRaw(raw: string | null | undefined): bigint {
  const units = /^\d+$/.test(raw ?? '') ? BigInt(raw ?? 0) : 0n;
  return units < CENT ? 0n : units;
}

/** "1,234.50": with exactly two decimals, and never more than there is. */
export function formatUsdce(raw: bigint): string {
  const cents = String(raw / 10_000n).padStart(3, '0');
  return groupDigits(`${cents.slice(0, -2)}.${cents.slice(-2)}`);
}

/**
 * The balance at which a conversion was sent that has not been refused. While the wallet still says the same, it may be
 * under way: it is not offered again.
 */
export const useUnsettledConversion = createPersonStore<{ balanceRaw: bigint | null }>(() => ({
  balanceRaw: null,
}));
