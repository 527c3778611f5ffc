import {
  compareDecimalStrings,
  decimalAmountToRaw,
  formatRawAmount,
  normalizeDecimalString,
} from '@/core/chains/decimalAmounts';
import { getFeeConfig, isGaslessEnabled } from '@/core/chains/sponsorship/gasless';
import { APP_CHAIN } from '@/core/sdk/chains';
import { ROUNDING } from '@/core/wallet/signing/costRoom';
import { CASH_OUT_BASE_USDC_ADDRESS, CASH_OUT_USDC_DECIMALS } from '../cashOutModel';

/** The USDC on Base that is sold for the payout, exact to its last unit. */

export const BASE_USDC = {
  chainID: APP_CHAIN.BASE,
  address: CASH_OUT_BASE_USDC_ADDRESS,
  decimals: CASH_OUT_USDC_DECIMALS,
  is_native: false,
};

/** In base units. Nothing for what is no amount, or has more decimals than USDC. */
export function toUsdcUnits(amount: string): bigint | undefined {
  const plain = normalizeDecimalString(amount);
  if (plain === null || compareDecimalStrings(plain, '0') !== 1) return undefined;
  try {
    return BigInt(decimalAmountToRaw(plain, CASH_OUT_USDC_DECIMALS));
  } catch {
    return undefined;
  }
}

export const fromUsdcUnits = (units: bigint | string): string =>
  formatRawAmount(units, CASH_OUT_USDC_DECIMALS);

/** Hundredths of a percent. Whoever pays the network in its coin is asked for no fee. */
const feeBps = (): bigint =>
  isGaslessEnabled(APP_CHAIN.BASE) ? BigInt(getFeeConfig('token_send').feeBps) : 0n;

/** What sending costs, on top of what is sent. */
export const sendingFee = (units: bigint): bigint => (units * feeBps()) / 10_000n;

const toCents = (units: bigint): bigint => units - (units % ROUNDING);

/** As much of `wanted` as a wallet can send with its fee: in whole cents, which MoonPay has nothing to round of. */
export function sendableUnits(wanted: bigint, held: bigint): bigint {
  if (wanted + sendingFee(wanted) <= held) return toCents(wanted);
  const units = (held * 10_000n) / (10_000n + feeBps());
  // Both divisions round down, so one unit more may fit.
  return toCents(units + 1n + sendingFee(units + 1n) <= held ? units + 1n : units);
}

/** What the wallet holds now, asked of the chain itself: indexers are seconds behind. */
export async function readWalletUsdc(address: string): Promise<bigint> {
  const [{ baseChainService }, { readTokenBalance }] = await Promise.all([
    import('@/core/chains/evm/BaseChainService'),
    import('@/core/chains/evm/abi'),
  ]);
  return readTokenBalance(baseChainService.getOwnNode(), address, CASH_OUT_BASE_USDC_ADDRESS);
}
