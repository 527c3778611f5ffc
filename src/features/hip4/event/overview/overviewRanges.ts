import { MISSING } from '@/core/figures';
import type { CandleInterval } from '@/core/hyperliquid/perps/candleLookback';
import { isFiniteNumber } from '@/core/records';
import { ASSET_METADATA } from '@/core/rounds/assetMetadata';
import { formatNumber } from '@/platform/formats';
import { hip4UnderlyingLabel } from '../../prices/priceMarket';

/** How far back the overview shows the price: `limit` candles of an `interval` fill so many `seconds`. */
export const HIP4_OVERVIEW_RANGES = [
  { value: '15m', label: '15m', interval: '1m', seconds: 900, limit: 15 },
  { value: '1h', label: '1H', interval: '1m', seconds: 3600, limit: 60 },
  { value: '24h', label: '24H', interval: '15m', seconds: 86_400, limit: 96 },
  { value: '7d', label: '7D', interval: '1h', seconds: 604_800, limit: 168 },
] as const satisfies readonly {
  value: string;
  label: string;
  interval: CandleInterval;
  seconds: number;
  limit: number;
}[];

/** What the exchange lists under symbols of its own. */
const HIP4_UNDERLYING_NAMES: Readonly<Record<string, string>> = {
  GOLD: 'Gold',
  SILVER: 'Silver',
  SNDK: 'SanDisk',
  SP500: 'S&P 500',
  ZEC: 'Zcash',
};

/** "Gold" for "xyz:GOLD", "Bitcoin" for "BTC". */
export function getUnderlyingName(underlying: string): string {
  const label = hip4UnderlyingLabel(underlying);
  const ticker = label.toUpperCase();
  return HIP4_UNDERLYING_NAMES[ticker] ?? ASSET_METADATA[ticker]?.fullName ?? label;
}

/** "$118,400.00". */
export const formatUnderlyingPrice = (price: number): string =>
  formatNumber(price, { style: 'currency', currency: 'USD', maximumFractionDigits: 8 });

/** How far the price is above or below the target: "+$120.50 (+0.1%)". */
export function formatDistance(price: number, target: number): string {
  const difference = price - target;
  if (!isFiniteNumber(difference / target)) return MISSING;
  const sign = difference < 0 ? '−' : '+';
  const dollars = formatNumber(Math.abs(difference), {
    minimumFractionDigits: 2,
    // Decimals that the prices don't have would only be the noise of a subtraction.
    maximumFractionDigits: price >= 1 ? 2 : 6,
  });
  return `${sign}$${dollars} (${sign}${Math.abs((difference / target) * 100).toFixed(1)}%)`;
}
