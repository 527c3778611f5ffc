import { drift, hashText } from '../noise.ts';
import { ASSETS, assetPrice } from './assets.ts';

export type ChainKey = 'solana' | 'bsc' | 'base' | 'polygon' | 'robinhood';

export interface ListedToken {
  chainID: ChainKey;
  address: string;
  symbol: string;
  name: string;
  decimals: number;
  is_native: boolean;
  verified: boolean;
  categories: string[];
  logoURI: string;
  holders: number;
}

export const CHAINS: Record<ChainKey, { networkId: string; relayId: number; name: string; coin: string }> = {
  solana: { networkId: 'mainnet-beta', relayId: 792703809, name: 'Solana', coin: 'SOL' },
  bsc: { networkId: '56', relayId: 56, name: 'BNB Smart Chain', coin: 'BNB' },
  base: { networkId: '8453', relayId: 8453, name: 'Base', coin: 'ETH' },
  polygon: { networkId: '137', relayId: 137, name: 'Polygon', coin: 'POL' },
  robinhood: { networkId: '4663', relayId: 4663, name: 'Robinhood Chain', coin: 'ETH' },
};

export const isChainKey = (chain: unknown): chain is ChainKey =>
  typeof chain === 'string' && Object.hasOwn(CHAINS, chain);

/** Native coins have no contract; token data names them by these markers. */
const NATIVE: Record<ChainKey, string> = {
  solana: 'So11111111111111111111111111111111111111111',
  bsc: '0x0000000000000000000000000000000000000000',
  base: '0xeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeee',
  polygon: '0x0000000000000000000000000000000000000000',
  robinhood: '0xeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeee1237',
};

/** The dollar that the prediction venue trades in. */
export const PREDICTION_CASH = '0xc011a7e12a19f7b1f670d46f03b03f3342e82dfb';

type Row = [
  chain: ChainKey,
  address: string,
  symbol: string,
  name: string,
  decimals: number,
  categories: string,
];

const ROWS: Row[] = [
  ['solana', NATIVE.solana, 'SOL', 'Solana', 9, 'native,layer-1'],
  ['solana', 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v', 'USDC', 'USD Coin', 6, 'stablecoin'],
  ['solana', 'Es9vMFrzaCERmJfrF4H2FYD4KCoNkY11McCe8BenwNYB', 'USDT', 'Tether USD', 6, 'stablecoin'],
  ['solana', 'JUPyiwrYJFskUPiHa7hkeR8VUtAeFoSYbKedZNsDvCN', 'JUP', 'Jupiter', 6, 'defi'],
  ['solana', 'DezXAZ8z7PnrnRJjz3wXBoRgixCa6xjnB7YaB1pPB263', 'BONK', 'Bonk', 5, 'meme'],
  ['bsc', NATIVE.bsc, 'BNB', 'BNB', 18, 'native,layer-1'],
  ['bsc', '0x55d398326f99059ff775485246999027b3197955', 'USDT', 'Tether USD', 18, 'stablecoin'],
  ['bsc', '0x0e09fabb73bd3ade0a17ecc321fd13a19e81ce82', 'CAKE', 'PancakeSwap', 18, 'defi'],
  ['base', NATIVE.base, 'ETH', 'Ether', 18, 'native,layer-1'],
  ['base', '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913', 'USDC', 'USD Coin', 6, 'stablecoin'],
  ['base', '0x940181a94a35a4569e4529a3cdfb74e38fd98631', 'AERO', 'Aerodrome', 18, 'defi'],
  ['polygon', NATIVE.polygon, 'POL', 'POL', 18, 'native,layer-1'],
  ['polygon', '0x3c499c542cef5e3811e1192ce70d8cc03d5c3359', 'USDC', 'USD Coin', 6, 'stablecoin'],
  ['polygon', '0x2791bca1f2de4661ed88a30c99a7a9449aa84174', 'USDC.e', 'USD Coin (Bridged)', 6, 'stablecoin'],
  ['polygon', '0xc2132d05d31c914a87c6611c10748aeb04b58e8f', 'USDT', 'Tether USD', 6, 'stablecoin'],
  ['polygon', PREDICTION_CASH, 'pUSD', 'Prediction USD', 6, 'stablecoin'],
  ['robinhood', NATIVE.robinhood, 'ETH', 'Ether', 18, 'native,layer-1'],
  ['robinhood', '0x5fc5360d0400a0fd4f2af552add042d716f1d168', 'USDG', 'Global Dollar', 6, 'stablecoin'],
];

export const LISTED_TOKENS: readonly ListedToken[] = ROWS.map(
  ([chainID, address, symbol, name, decimals, categories]) => ({
    chainID,
    address,
    symbol,
    name,
    decimals,
    is_native: categories.startsWith('native'),
    verified: true,
    categories: categories.split(','),
    logoURI: `http://localhost:8787/art/coin/${symbol}.svg`,
    holders: 1000 + (hashText(chainID + symbol) % 900_000),
  }),
);

/** Addresses that differ only in letter case are one on every chain but Solana. */
export function findToken(chain: string, address: string | undefined): ListedToken | undefined {
  const isSame = (token: ListedToken) =>
    chain === 'solana' ? token.address === address : token.address === address?.toLowerCase();
  return LISTED_TOKENS.find((token) => token.chainID === chain && isSame(token));
}

/** USDC on Base: what deposits become, and what the payout partner takes. */
export function baseUsdc(): ListedToken {
  const token = findToken('base', '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913');
  if (!token) throw new Error('USDC on Base is not listed');
  return token;
}

export function nativeToken(chain: ChainKey): ListedToken {
  const coin = LISTED_TOKENS.find((token) => token.chainID === chain && token.is_native);
  if (!coin) throw new Error(`${chain} has no native coin`);
  return coin;
}

const SMALL_PRICES: Record<string, number> = {
  JUP: 0.48,
  BONK: 0.0000214,
  CAKE: 2.61,
  AERO: 1.12,
  POL: 0.236,
  OLDC: 0.031,
  GIFT: 0.92,
};

/** Dollars for one token at any moment, the same for every endpoint that speaks of it. */
export function tokenPrice({ symbol }: Pick<ListedToken, 'symbol'>, at: number): number {
  if (symbol === 'WETH') return assetPrice('ETH', at);
  if (Object.hasOwn(ASSETS, symbol)) return assetPrice(symbol, at);
  const usual = SMALL_PRICES[symbol];
  if (usual === undefined) return 1;
  return Number((usual * Math.exp(drift(hashText(symbol), at, 0.4) * 0.08)).toPrecision(6));
}

const DAY = 86_400_000;

/** The change over the last day, in percent. */
export function dayChange(token: Pick<ListedToken, 'symbol'>, at: number): number {
  const before = tokenPrice(token, at - DAY);
  return Number((((tokenPrice(token, at) - before) / before) * 100).toFixed(2));
}
