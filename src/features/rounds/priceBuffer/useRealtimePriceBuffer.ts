import { useCallback, useEffect, useRef, useState } from 'react';
import { useSharedValue } from 'react-native-reanimated';
import { scheduleOnUI } from 'react-native-worklets';
import { getTimestamp } from '@/core/realtime/feedTime';
import type { ChartPoint } from '@/ui/charts/chartData';
import { isResolverAlignedPriceUpdate } from '../live/roundResolution';
import { upOrDownWS } from '../live/upOrDownWS';
import { createEmptyBufferWorklet, type TimedPrice } from './priceBuffer';
import {
  clearSeries,
  type PriceSeries,
  takeHistory,
  takeLivePrice,
  takeOpenPrice,
  takePushedPrice,
} from './priceSeries';
import { addTrackedPoint, isNegligible, type TrackedPoints } from './trackedPoints';

export interface RealtimePriceBufferOptions {
  /** The coin against USDT: "BTCUSDT". */
  pair: string;
  /** The round's slug. With it the buffer follows the very price that decides the round. */
  roundKey?: string;
  /** Seconds over which that price is averaged: 30 or 60. */
  resolverWindowSeconds?: number;
  /** Where the round's verdict comes from; without a round, only prices from there are taken. */
  resolutionSource?: string;
  initialOpenPrice?: number;
  /** Milliseconds; a round's own `candleStartTime` is in seconds. */
  initialCandleStartTime?: number;
  /** False for a buffer that only its caller feeds. */
  enabled?: boolean;
  /** Keeps `points`. With "only", nothing is written for a chart on the UI thread: `points` is all that is read. */
  trackPoints?: boolean | 'only';
  /** Earlier prices, for the chart. */
  history?: readonly { price: number; timestampMs: number }[];
}

interface RealtimePriceBuffer extends PriceSeries {
  /** Oldest first. */
  points: readonly TimedPrice[];
  /** Takes a price above 0. Callers see to it that not every small change comes here. */
  pushPrice(price: number, timestamp?: number): void;
  setOpenPrice(price: number, candleStartTime: number): void;
  reset(): void;
}

const NO_POINT: TimedPrice = { price: 0, timestamp: 0 };
const NO_POINTS: readonly TimedPrice[] = [];

const isPrice = (price: number): boolean => Number.isFinite(price) && price > 0;

/** Averages over 30 and over 60 seconds are different prices. What does not say its window is taken. */
const isOfWindow = (window: number | undefined, own: number | undefined): boolean =>
  window === undefined || window === own || (own !== 30 && own !== 60);

const writeNothing: typeof scheduleOnUI = () => undefined;

function usePriceSeries(): PriceSeries {
  const [empty] = useState(createEmptyBufferWorklet);
  const buffer = useSharedValue(empty);
  const chartData = useSharedValue<ChartPoint[]>([]);
  const currentPrice = useSharedValue(0);
  const isReady = useSharedValue(false);
  const [series] = useState({ buffer, chartData, currentPrice, isReady });
  return series;
}

/** The price series behind a live chart. It begins anew with another pair or round. */
export function useRealtimePriceBuffer({
  pair,
  roundKey = '',
  resolverWindowSeconds,
  resolutionSource,
  initialOpenPrice = 0,
  initialCandleStartTime,
  enabled = true,
  trackPoints = false,
  history,
}: RealtimePriceBufferOptions): RealtimePriceBuffer {
  const series = usePriceSeries();
  const write = trackPoints === 'only' ? writeNothing : scheduleOnUI;
  const scopeKey = `${pair}/${roundKey}`;
  const lastScope = useRef(scopeKey);
  const lastTracked = useRef(NO_POINT);
  const [tracked, setTracked] = useState<TrackedPoints>({ scopeKey, points: NO_POINTS });

  const trackPoint = useCallback(
    (price: number, time?: number, force = false) => {
      if (!trackPoints || !isPrice(price)) return;
      const point = { price, timestamp: getTimestamp(time) };
      if (!force && isNegligible(point, lastTracked.current)) return;
      lastTracked.current = point;
      setTracked((known) => addTrackedPoint(known, scopeKey, point));
    },
    [scopeKey, trackPoints],
  );

  // The order of the effects is that of their work on the UI thread.
  useEffect(() => {
    if (lastScope.current !== scopeKey) {
      lastScope.current = scopeKey;
      lastTracked.current = NO_POINT;
      write(clearSeries, series);
    }
    if (!history?.length) return;
    const points = history.map(({ price, timestampMs }) => ({ time: timestampMs / 1000, value: price }));
    write(takeHistory, series, points);
  }, [series, write, scopeKey, history]);

  useEffect(() => {
    if (initialOpenPrice <= 0) return;
    const openedAt = initialCandleStartTime ?? Date.now();
    write(takeOpenPrice, series, initialOpenPrice, initialCandleStartTime ?? 0, openedAt);
    // A price of unknown time can open a series. In one that has begun it would pass for a price of now.
    const isPlaced = initialCandleStartTime !== undefined || lastTracked.current === NO_POINT;
    if (isPlaced) trackPoint(initialOpenPrice, openedAt, true);
  }, [series, write, trackPoint, initialOpenPrice, initialCandleStartTime]);

  useEffect(() => {
    if (!enabled || !pair) return;
    const take = (price: number, time?: number) => {
      if (!isPrice(price)) return;
      const timestamp = getTimestamp(time);
      trackPoint(price, timestamp);
      write(takeLivePrice, series, price, timestamp);
    };
    const stopListening = roundKey
      ? upOrDownWS.on('market_price_update', (event) => {
          const isMine =
            event.slug === roundKey && isOfWindow(event.resolverWindowSeconds, resolverWindowSeconds);
          if (isMine) take(event.currentPrice, event.sourceTimestamp);
        })
      : upOrDownWS.on('mark_price_update', (event) => {
          const isMine = event.pair === pair && isResolverAlignedPriceUpdate(event.source, resolutionSource);
          if (isMine) take(event.markPrice, event.eventTime);
        });
    const assets = [pair.replace('USDT', '')];
    upOrDownWS.subscribeToMarkets(assets);
    return () => {
      stopListening();
      upOrDownWS.unsubscribeFromMarkets(assets);
    };
  }, [series, write, trackPoint, enabled, pair, roundKey, resolverWindowSeconds, resolutionSource]);

  const pushPrice = useCallback(
    (price: number, timestamp = Date.now()) => {
      trackPoint(price, timestamp, true);
      write(takePushedPrice, series, price, timestamp);
    },
    [series, write, trackPoint],
  );
  const setOpenPrice = useCallback(
    (price: number, candleStartTime: number) =>
      write(takeOpenPrice, series, price, candleStartTime, candleStartTime),
    [series, write],
  );
  const reset = useCallback(() => {
    lastTracked.current = NO_POINT;
    setTracked({ scopeKey, points: NO_POINTS });
    write(clearSeries, series);
  }, [series, write, scopeKey]);

  const points = tracked.scopeKey === scopeKey ? tracked.points : NO_POINTS;
  return { ...series, points, pushPrice, setOpenPrice, reset };
}
