import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { ARBITRUM_CHAIN_KEY } from '@/core/chains/walletOnlyChains';
import { APP_CHAIN } from '@/core/sdk/chains';
import { formatAmount } from '../baseUnitAmount';

/** What stays in the wallet to pay for gas when the chain's own coin is converted, in whole coins. */
export const CONVERT_NATIVE_GAS_RESERVE: Readonly<Record<string, string | undefined>> = {
  [APP_CHAIN.SOLANA]: '0.003',
  [APP_CHAIN.BSC]: '0.0008',
  [APP_CHAIN.BASE]: '0.00005',
  [APP_CHAIN.ROBINHOOD]: '0.00005',
  [APP_CHAIN.POLYGON]: '0.2',
  [ARBITRUM_CHAIN_KEY]: '0.00005',
};

interface HeldToken {
  chainID: string;
  decimals: number;
  isNative: boolean;
  /** In base units. */
  quantityRaw: string;
  /** In whole units. */
  uiAmount: number;
}

interface ConvertSpendable {
  maxRaw: string;
  maxUiAmount: number;
  /** What stays for gas. */
  reservedUiAmount: number;
}

/** The most of an asset that can be converted. */
export function convertSpendable(asset: HeldToken): ConvertSpendable {
  const { chainID, decimals, isNative, quantityRaw, uiAmount } = asset;
  const reserve = isNative ? CONVERT_NATIVE_GAS_RESERVE[chainID] : undefined;
  if (!reserve) return { maxRaw: quantityRaw, maxUiAmount: uiAmount, reservedUiAmount: 0 };
  const left = BigInt(quantityRaw) - BigInt(formatAmount(reserve, decimals) ?? 0);
  if (left <= 0n) return { maxRaw: '0', maxUiAmount: 0, reservedUiAmount: uiAmount };
  return {
    maxRaw: String(left),
    maxUiAmount: Number(formatRawAmount(left, decimals)),
    reservedUiAmount: Number(reserve),
  };
}
