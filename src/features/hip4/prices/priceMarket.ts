import type { Hip4Event } from '@/core/hyperliquid/catalog/hip4Event';
import type { RealtimeAssetContext } from '@/core/hyperliquid/marketData/assetContexts';
import { parseHip4ExpiryToISO } from '@/core/hyperliquid/outcomes/expiry';
import { normalizeSymbol } from '@/core/hyperliquid/perps/values';
import { ASSET_METADATA, type AssetCategory } from '@/core/rounds/assetMetadata';
import { serverNow } from '@/core/serverClock';
import { isHip4PriceEvent } from '@/features/cards/hip4Price';
import { formatDateAs, formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';

/** Above a level at the deadline, reaching a level before it, or ending in one of several ranges. */
type Hip4PriceKind = 'at-expiry' | 'touch' | 'range';

/** An event that asks where an asset's price will stand. */
export interface Hip4PriceMarket {
  event: Hip4Event;
  /** "BTC", or "xyz:GOLD" for what trades on another dex. */
  underlying: string;
  kind: Hip4PriceKind;
  /** One level, or for a range its edges from low to high. */
  targets: number[];
  /** Milliseconds. */
  endTime: number;
}

/** What a filter offers. */
export interface ChoiceOption<Value extends string = string> {
  value: Value;
  label: string;
}

type Hip4AssetGroup = 'crypto' | 'stocks' | 'commodities' | 'other';

/** In the order in which a filter offers them. */
export const HIP4_ASSET_GROUPS: readonly { id: Hip4AssetGroup; readonly label: string }[] = [
  {
    id: 'crypto',
    get label() {
      return t('hip4.prices.crypto', 'Crypto');
    },
  },
  {
    id: 'stocks',
    get label() {
      return t('hip4.prices.stocks', 'Stocks & indices');
    },
  },
  {
    id: 'commodities',
    get label() {
      return t('hip4.prices.commodities', 'Commodities');
    },
  },
  {
    id: 'other',
    get label() {
      return t('hip4.prices.other', 'Other');
    },
  },
];

const UNDERLYING = /^[\w-]+(:[\w-]+)?$/;
const DECIMAL = /^\d+(\.\d+)?$/;

interface Terms {
  kind: Hip4PriceKind;
  underlying: string;
  thresholds: readonly string[];
}

/** How the first market pays says what is asked; only a market that does not say leaves it to the event. */
function readTerms({ type, priceBinary, priceTouch, priceBucket, markets }: Hip4Event): Terms | null {
  const payoff = markets[0]?.backendPayoff;
  switch (payoff?.kind) {
    case 'binary_at_time':
      return { kind: 'at-expiry', underlying: payoff.underlying, thresholds: [payoff.threshold] };
    case 'binary_touch':
      return { kind: 'touch', underlying: payoff.underlying, thresholds: [payoff.target] };
    case 'scalar':
      return { kind: 'range', underlying: payoff.underlying, thresholds: [payoff.low, payoff.high] };
    case 'custom':
      return null;
  }
  if (priceBucket) {
    return { kind: 'range', underlying: priceBucket.underlying, thresholds: priceBucket.priceThresholds };
  }
  if (payoff) return null;
  const binary = type === 'priceBinary' ? priceBinary : null;
  if (binary) return { kind: 'at-expiry', underlying: binary.underlying, thresholds: [binary.targetPrice] };
  const touch = type === 'priceTouch' ? priceTouch : null;
  return touch && { kind: 'touch', underlying: touch.underlying, thresholds: [touch.targetPrice] };
}

/** The event as a price market, or null when it asks about anything else or can't be read whole. */
export function getHip4PriceMarket(event: Hip4Event): Hip4PriceMarket | null {
  const terms = isHip4PriceEvent(event) ? readTerms(event) : null;
  if (!terms) return null;
  const { kind, underlying, thresholds } = terms;
  const targets = thresholds.map((threshold) => (DECIMAL.test(threshold) ? Number(threshold) : 0));
  const isRising = targets.every((target, index) => target > (targets[index - 1] ?? 0));
  const endTime = Date.parse(event.endDate || parseHip4ExpiryToISO(event.priceBucket?.expiry) || '');
  const isWhole = UNDERLYING.test(underlying) && targets.length > 0 && isRising && Number.isFinite(endTime);
  return isWhole ? { event, underlying, kind, targets, endTime } : null;
}

/** The markets that still run, the next to end first. */
export function selectHip4PriceMarkets(events: readonly Hip4Event[], now = serverNow()): Hip4PriceMarket[] {
  const isOpen = ({ markets, settledOutcomeIds }: Hip4Event) =>
    markets.some(({ outcomeId }) => !settledOutcomeIds.includes(outcomeId));
  return events
    .map(getHip4PriceMarket)
    .filter((market) => market !== null)
    .filter(({ event, endTime }) => endTime > now && isOpen(event))
    .sort((one, other) => one.endTime - other.endTime || one.event.id.localeCompare(other.event.id));
}

export function hip4PriceKindLabel(kind: Hip4PriceKind): string {
  if (kind === 'touch') return t('hip4.prices.touch', 'Touch target');
  return kind === 'range' ? t('hip4.prices.range', 'Price range') : t('hip4.prices.atExpiry', 'At expiry');
}

/** "GOLD" of "xyz:GOLD". */
export const hip4UnderlyingLabel = (underlying: string): string =>
  underlying.slice(underlying.lastIndexOf(':') + 1);

/** How often the question is asked anew: "1d". */
export const getHip4Period = ({ priceBinary, priceBucket }: Hip4Event): string | null =>
  priceBinary?.period ?? priceBucket?.period ?? null;

export function getHip4PeriodOptions(markets: readonly Hip4PriceMarket[]): ChoiceOption[] {
  const periods = new Set(
    markets.map(({ event }) => getHip4Period(event)).filter((period) => period !== null),
  );
  periods.delete('');
  return [
    { value: 'all', label: t('hip4.prices.allPeriods', 'All') },
    ...[...periods].map((value) => ({
      value,
      label: value === '1d' ? t('hip4.prices.daily', 'Daily') : value,
    })),
  ];
}

/** "$119,000", "$0.12345": a level with all of its decimals. */
export const formatHip4Level = (price: number): string =>
  formatNumber(price, {
    style: 'currency',
    currency: 'USD',
    minimumFractionDigits: 0,
    maximumFractionDigits: 8,
  });

/** "Mar 5, 2:00 PM". */
export const formatHip4Expiry = (time: number): string =>
  formatDateAs(time, {
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
  });

/** Goes before the metadata: what the exchange lists under symbols of its own. */
const GROUPS_BY_SYMBOL: Readonly<Record<string, Hip4AssetGroup>> = {
  GOLD: 'commodities',
  SILVER: 'commodities',
  ZEC: 'crypto',
  PONS: 'crypto',
  SNDK: 'stocks',
  SPCX: 'stocks',
  NBIS: 'stocks',
  DRAM: 'stocks',
  SKHX: 'stocks',
  SP500: 'stocks',
  XYZ100: 'stocks',
};

const GROUPS_BY_CATEGORY: Readonly<Partial<Record<AssetCategory, Hip4AssetGroup>>> = {
  crypto: 'crypto',
  commodity: 'commodities',
  stock: 'stocks',
  index: 'stocks',
};

export function getHip4AssetGroup(underlying: string): Hip4AssetGroup {
  const symbol = hip4UnderlyingLabel(underlying).toUpperCase();
  const category = ASSET_METADATA[symbol]?.category;
  return GROUPS_BY_SYMBOL[symbol] ?? (category && GROUPS_BY_CATEGORY[category]) ?? 'other';
}

export interface MarketSparklinePoint {
  timestampMs: number;
  price: number;
}

/** A candle as the exchange sends it. */
interface SparklineCandle {
  s: string;
  i: string;
  t: number;
  c: string | number;
}

/** The latest closing prices, oldest first. A cache may still hold another market's candles: they are left out. */
export function getHip4SparklinePoints(
  candles: readonly SparklineCandle[] | null | undefined,
  symbol: string,
  interval = '1m',
  limit = 60,
): MarketSparklinePoint[] {
  return (candles ?? [])
    .filter(({ s, i }) => normalizeSymbol(s) === normalizeSymbol(symbol) && i === interval)
    .map(({ t: timestampMs, c }) => ({ timestampMs, price: Number(c) }))
    .filter(({ timestampMs, price }) => isPositive(timestampMs) && isPositive(price))
    .sort((one, other) => one.timestampMs - other.timestampMs)
    .slice(-limit);
}

const isPositive = (value: unknown): value is number => Number.isFinite(value) && Number(value) > 0;

/** A chance from 0 to 1; NaN for everything else. */
export function parseHip4OutcomePrice(value: unknown): number {
  const price = typeof value === 'string' && DECIMAL.test(value) ? Number(value) : value;
  return typeof price === 'number' && price >= 0 && price <= 1 ? price : Number.NaN;
}

/** The underlying's live price. The store's keys are in upper case, also "XYZ:GOLD". */
export function selectHip4MarkPrice(
  assetContexts: Readonly<Record<string, RealtimeAssetContext>>,
  symbol: string | null | undefined,
): number | null {
  const price = symbol ? assetContexts[symbol.trim().toUpperCase()]?.markPx : undefined;
  return isPositive(price) ? price : null;
}
