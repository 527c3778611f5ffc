import { LISTED_TOKENS } from '../tokens/catalogue.ts';
import { STRAY_TOKENS } from '../tokens/strayTokens.ts';

/** Every simulated chain. Nothing is traded on Arbitrum, so the backend's token data does not know it. */
export type ChainName = 'solana' | 'bsc' | 'base' | 'polygon' | 'robinhood' | 'arbitrum';

/** A coin or token on one chain: "native", a contract or a mint. */
export type AssetName = 'native' | (string & {});

/** A coin or token as its chain knows it. */
export interface ChainToken {
  chain: ChainName;
  /** "native" for the chain's coin, else the contract or mint. */
  asset: AssetName;
  symbol: string;
  name: string;
  decimals: number;
}

/** What exists on the chains besides the tokens that the backend lists. */
const UNLISTED: readonly [
  chain: ChainName,
  asset: AssetName,
  symbol: string,
  name: string,
  decimals: number,
][] = [
  ['bsc', '0x8ac76a51cc950d9822d68b83fe1ad97b32cd580d', 'USDC', 'USD Coin', 18],
  ['robinhood', '0x0bd7d308f8e1639fab988df18a8011f41eacad73', 'WETH', 'Wrapped Ether', 18],
  ['arbitrum', 'native', 'ETH', 'Ether', 18],
  ['arbitrum', '0xaf88d065e77c8cc2239327c5edb3a432268e5831', 'USDC', 'USD Coin', 6],
  ['arbitrum', '0xff970a61a04b1ca14834a43f5de4533ebddb5cc8', 'USDC.e', 'USD Coin (Bridged)', 6],
  ['arbitrum', '0xfd086bc7cd5c481dcc9c85ebe478a1c0b69fcbb9', 'USDT', 'Tether USD', 6],
  ['arbitrum', '0x82af49447d8a07e3bd95bd0d56f35241523fbab1', 'WETH', 'Wrapped Ether', 18],
];

export const CHAIN_TOKENS: readonly ChainToken[] = [
  ...LISTED_TOKENS.map(({ chainID, address, symbol, name, decimals, is_native }) => ({
    chain: chainID,
    asset: is_native ? 'native' : address,
    symbol,
    name,
    decimals,
  })),
  ...STRAY_TOKENS.map(({ chainID, address, symbol, name, decimals }) => ({
    chain: chainID,
    asset: address,
    symbol,
    name,
    decimals,
  })),
  ...UNLISTED.map(([chain, asset, symbol, name, decimals]) => ({ chain, asset, symbol, name, decimals })),
];

/** The token at an address; EVM addresses in any letter case. */
export function tokenAt(chain: ChainName, asset: AssetName): ChainToken | undefined {
  const wanted = chain === 'solana' ? asset : asset.toLowerCase();
  return CHAIN_TOKENS.find((token) => token.chain === chain && token.asset === wanted);
}

export function tokenBySymbol(chain: ChainName, symbol: string): ChainToken {
  const token = CHAIN_TOKENS.find((one) => one.chain === chain && one.symbol === symbol);
  if (!token) throw new Error(`There is no ${symbol} on ${chain}`);
  return token;
}
