import * as v from 'valibot';
import type { TransportMessage } from '@/core/realtime/NuvraTransport';
import type { UpOrDownMarket } from '@/core/rounds/round';
import { Figure, FilledText, KnownFigure, maybe } from '@/core/schemas';
import type { MarketResolvedMessage } from './roundResolution';

/** What the live channel tells of rounds. Times are milliseconds. */

interface UpOrDownUpdate {
  type: 'UP_OR_DOWN_UPDATE';
  timestamp?: number;
  markets: readonly UpOrDownMarket[];
}

/** The price that will decide a round. */
export interface MarketResolverPriceUpdate {
  type: 'MARKET_RESOLVER_PRICE_UPDATE';
  timestamp: number;
  /** When the source saw the price. */
  sourceTimestamp: number;
  slug: string;
  asset: string;
  timeframe: string;
  currentPrice: number;
  /** Seconds over which the price is averaged; missing for a price of one moment. */
  resolverWindowSeconds?: 30 | 60;
}

/** A coin's price, whatever round it matters to. */
export const MarkPriceUpdate = v.object({
  type: v.literal('MARK_PRICE_UPDATE'),
  /** Such as "BTCUSDT". */
  pair: FilledText,
  markPrice: KnownFigure,
  indexPrice: Figure,
  eventTime: Figure,
  /** "chainlink" or "binance". */
  source: maybe(v.string()),
  speed: maybe(v.string()),
  fundingRate: Figure,
  nextFundingTime: Figure,
});
export type MarkPriceUpdate = v.InferOutput<typeof MarkPriceUpdate>;

export interface UpOrDownEvents {
  connected: [];
  disconnected: [];
  /** The rounds of other assets are wanted than before. */
  assets_changed: [];
  up_or_down_update: [UpOrDownUpdate];
  market_price_update: [MarketResolverPriceUpdate];
  mark_price_update: [MarkPriceUpdate];
  market_resolved: [MarketResolvedMessage];
  candle_update: [TransportMessage];
  live_bet: [TransportMessage];
  subscription_confirmed: [TransportMessage];
}

export type EmitRoundEvent = <Name extends keyof UpOrDownEvents>(
  event: Name,
  ...payload: UpOrDownEvents[Name]
) => void;
