import { APP_CHAIN, type AppChain } from '@/core/sdk/chains';
import { isNativeSolMint, NATIVE_SOL_MINT, SOL_DECIMALS, SOL_SYMBOL } from './nativeSol';

/** The address that the bridge expects for the native coin of an EVM chain. */
export const EVM_NATIVE_TOKEN_ADDRESS = '0x0000000000000000000000000000000000000000';
export const BASE_NATIVE_ETH_ADDRESS = '0xeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeee';
export const ROBINHOOD_NATIVE_ETH_ADDRESS = '0xeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeee1237';
export const ROBINHOOD_RELAY_NATIVE_ADDRESS = EVM_NATIVE_TOKEN_ADDRESS;
/** Portfolios list native POL under this address, too. */
export const POLYGON_NATIVE_POL_PORTFOLIO_ADDRESS = '0x0000000000000000000000000000000000001010';

interface NativeToken {
  symbol: string;
  /** Stands for the coin, which has no contract, in token lists, balances and portfolios. */
  address: string;
  decimals: number;
}

export const NATIVE_TOKEN_META: Readonly<Record<AppChain, NativeToken>> = {
  [APP_CHAIN.SOLANA]: { symbol: SOL_SYMBOL, address: NATIVE_SOL_MINT, decimals: SOL_DECIMALS },
  [APP_CHAIN.BSC]: { symbol: 'BNB', address: EVM_NATIVE_TOKEN_ADDRESS, decimals: 18 },
  [APP_CHAIN.BASE]: { symbol: 'ETH', address: BASE_NATIVE_ETH_ADDRESS, decimals: 18 },
  [APP_CHAIN.POLYGON]: { symbol: 'POL', address: EVM_NATIVE_TOKEN_ADDRESS, decimals: 18 },
  [APP_CHAIN.ROBINHOOD]: { symbol: 'ETH', address: ROBINHOOD_NATIVE_ETH_ADDRESS, decimals: 18 },
};

/** What these questions read of a token's record. */
export interface TokenIdentity {
  chainID?: string | null;
  address?: string | null;
  is_native?: boolean | null;
}

export const getNativeSymbol = (chain: string): string => nativeTokenOf(chain).symbol;
export const getNativeAddress = (chain: string): string => nativeTokenOf(chain).address;

/** Whether a token is the coin that pays for gas on its chain. A given chain replaces the record's own. */
export function isNativeGasToken(
  { chainID, address, is_native }: TokenIdentity,
  givenChain?: string | null,
): boolean {
  if (is_native === true) return true;
  const chain = givenChain ?? chainID;
  if (!chain || !address) return false;
  if (chain === APP_CHAIN.SOLANA) return isNativeSolMint(address);
  if (chain === APP_CHAIN.POLYGON && isSame(address, POLYGON_NATIVE_POL_PORTFOLIO_ADDRESS)) return true;
  return hasNativeToken(chain) && isSame(address, NATIVE_TOKEN_META[chain].address);
}

const isSame = (address: string, other: string) => address.toLowerCase() === other.toLowerCase();

const hasNativeToken = (chain: string): chain is AppChain => Object.hasOwn(NATIVE_TOKEN_META, chain);

function nativeTokenOf(chain: string): NativeToken {
  if (!hasNativeToken(chain)) throw new Error(`Unsupported chain: ${chain}`);
  return NATIVE_TOKEN_META[chain];
}
