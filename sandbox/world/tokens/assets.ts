import { drift, hashText } from '../noise.ts';

/** Coins whose prices questions are asked about. */
export const ASSETS = {
  BTC: { name: 'Bitcoin', price: 118_400, volatility: 1, decimals: 2, color: '#F7931A' },
  ETH: { name: 'Ethereum', price: 4_120, volatility: 1.35, decimals: 2, color: '#627EEA' },
  SOL: { name: 'Solana', price: 196.5, volatility: 1.7, decimals: 2, color: '#14C794' },
  XRP: { name: 'XRP', price: 2.84, volatility: 1.6, decimals: 4, color: '#5B6B7C' },
  DOGE: { name: 'Dogecoin', price: 0.2315, volatility: 1.9, decimals: 5, color: '#C2A633' },
  BNB: { name: 'BNB', price: 1_012, volatility: 1.1, decimals: 2, color: '#F0B90B' },
  HYPE: { name: 'Hyperliquid', price: 44.2, volatility: 2, decimals: 3, color: '#3FB8A0' },
} as const;

export type AssetSymbol = keyof typeof ASSETS;

/** What is priced, but is no coin, under the names that Hyperliquid trades it by. */
export const GOODS = {
  'xyz:GOLD': { name: 'Gold', price: 3_870, volatility: 0.4, decimals: 1 },
  'xyz:SILVER': { name: 'Silver', price: 47.3, volatility: 0.7, decimals: 3 },
} as const;

const PRICED: Record<string, { price: number; volatility: number; decimals: number } | undefined> = {
  ...ASSETS,
  ...GOODS,
};

export const isAsset = (symbol: string): symbol is AssetSymbol => Object.hasOwn(ASSETS, symbol);

/** An asset's price in dollars at any moment, the same for every question about it. */
export function assetPrice(symbol: string, at: number): number {
  const asset = PRICED[symbol];
  if (!asset) throw new Error(`No such asset: ${symbol}`);
  const price =
    asset.price * Math.exp(drift(hashText(`asset/${symbol}`), at, 0.35) * 0.045 * asset.volatility);
  return Number(price.toFixed(asset.decimals));
}

/** How far a price usually moves over a span, as a part of itself. */
export function usualMove(symbol: string, spanMs: number): number {
  const volatility = PRICED[symbol]?.volatility ?? 1;
  return 0.019 * volatility * Math.sqrt(Math.max(spanMs, 1000) / 86_400_000);
}
