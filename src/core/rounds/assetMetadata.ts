export type AssetCategory = 'crypto' | 'stock' | 'index' | 'forex' | 'commodity' | 'ratio';

interface AssetMetadata {
  fullName: string;
  /** A coin's own mark, or that of its category. */
  icon: string;
  color: string;
  category: AssetCategory;
}

/** What price questions are asked about, by upper-case symbol. */
export const ASSET_METADATA: Readonly<Record<string, AssetMetadata>> = {
  SOL: { fullName: 'Solana', icon: 'solana', color: '#9945FF', category: 'crypto' },
  BTC: { fullName: 'Bitcoin', icon: 'bitcoin', color: '#F7931A', category: 'crypto' },
  ETH: { fullName: 'Ethereum', icon: 'ethereum', color: '#627EEA', category: 'crypto' },
  XRP: { fullName: 'XRP', icon: 'xrp', color: '#C8D6E5', category: 'crypto' },
  DOGE: { fullName: 'Dogecoin', icon: 'dogecoin', color: '#C2A633', category: 'crypto' },
  ADA: { fullName: 'Cardano', icon: 'cardano', color: '#0033AD', category: 'crypto' },
  LINK: { fullName: 'Chainlink', icon: 'chainlink', color: '#375BD2', category: 'crypto' },
  AVAX: { fullName: 'Avalanche', icon: 'avalanche', color: '#E84142', category: 'crypto' },
  MATIC: { fullName: 'Polygon', icon: 'polygon', color: '#8247E5', category: 'crypto' },
  DOT: { fullName: 'Polkadot', icon: 'polkadot', color: '#E6007A', category: 'crypto' },
  BNB: { fullName: 'BNB', icon: 'bnb', color: '#F3BA2F', category: 'crypto' },
  HYPE: { fullName: 'Hyperliquid', icon: 'hyperliquid', color: '#00D1FF', category: 'crypto' },
  PLTR: { fullName: 'Palantir', icon: 'stock', color: '#1A1A2E', category: 'stock' },
  ABNB: { fullName: 'Airbnb', icon: 'stock', color: '#FF5A5F', category: 'stock' },
  NFLX: { fullName: 'Netflix', icon: 'stock', color: '#E50914', category: 'stock' },
  NDX: { fullName: 'Nasdaq 100', icon: 'index', color: '#0057B8', category: 'index' },
  HSI: { fullName: 'Hang Seng', icon: 'index', color: '#DC143C', category: 'index' },
  DJI: { fullName: 'Dow Jones', icon: 'index', color: '#1E3A5F', category: 'index' },
  GBPUSD: { fullName: 'GBP/USD', icon: 'forex', color: '#00247D', category: 'forex' },
  USDCAD: { fullName: 'USD/CAD', icon: 'forex', color: '#FF0000', category: 'forex' },
  USDCHF: { fullName: 'USD/CHF', icon: 'forex', color: '#D52B1E', category: 'forex' },
  NZDUSD: { fullName: 'NZD/USD', icon: 'forex', color: '#00247D', category: 'forex' },
  USDMXN: { fullName: 'USD/MXN', icon: 'forex', color: '#006847', category: 'forex' },
  EURUSD: { fullName: 'EUR/USD', icon: 'forex', color: '#003399', category: 'forex' },
  CL: { fullName: 'Crude Oil (WTI)', icon: 'commodity', color: '#2D2D2D', category: 'commodity' },
  BRENT: { fullName: 'Brent Crude Oil', icon: 'commodity', color: '#4A4A4A', category: 'commodity' },
  COPPER: { fullName: 'Copper', icon: 'commodity', color: '#B87333', category: 'commodity' },
  XPD: { fullName: 'Palladium', icon: 'commodity', color: '#CED0DD', category: 'commodity' },
  RBOB: { fullName: 'Gasoline (RBOB)', icon: 'commodity', color: '#FF6600', category: 'commodity' },
  XAG: { fullName: 'Silver', icon: 'commodity', color: '#C0C0C0', category: 'commodity' },
  SOLETH: { fullName: 'SOL/ETH Ratio', icon: 'ratio', color: '#9945FF', category: 'ratio' },
  BTCDOM: { fullName: 'Bitcoin Dominance', icon: 'ratio', color: '#F7931A', category: 'ratio' },
};

export const CATEGORY_LABELS: Readonly<Record<AssetCategory, string>> = {
  crypto: 'Crypto',
  stock: 'Stocks',
  index: 'Indices',
  forex: 'Forex',
  commodity: 'Commodities',
  ratio: 'Ratios',
};

export const CATEGORY_COLORS: Readonly<Record<AssetCategory, string>> = {
  crypto: '#9945FF',
  stock: '#10B981',
  index: '#0057B8',
  forex: '#F59E0B',
  commodity: '#6B7280',
  ratio: '#8B5CF6',
};

/** Stakes in dollars that are one press away. */
export const DEFAULT_BET_PRESETS = [
  { amount: 5, label: '$5' },
  { amount: 10, label: '$10' },
  { amount: 25, label: '$25' },
  { amount: 50, label: '$50' },
] as const;

type PriceSource = 'chainlink' | 'binance';

/** Whose prices decide a market, from the address that its rules name. */
export function getPriceSourceFromResolution(resolutionSource?: string | null): PriceSource | undefined {
  const address = resolutionSource?.toLowerCase() ?? '';
  if (address.includes('data.chain.link')) return 'chainlink';
  return address.includes('binance.com') ? 'binance' : undefined;
}
