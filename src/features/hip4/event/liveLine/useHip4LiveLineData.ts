import { useEffect, useRef } from 'react';
import { useHyperliquidStore } from '@/core/hyperliquid/marketData/marketStore';
import { useHyperliquidRealtime } from '@/core/hyperliquid/realtime/useHyperliquidRealtime';
import { clamp } from '@/core/markets/numbers';
import type { TimedPrice } from '@/features/rounds/priceBuffer/priceBuffer';
import { useRealtimePriceBuffer } from '@/features/rounds/priceBuffer/useRealtimePriceBuffer';
import { useHip4ReferenceMark } from '../../prices/useHip4ReferenceMark';
import { isWorthASample, NO_SAMPLE } from './liveSamples';

export interface Hip4LiveLineData {
  mode: 'underlying' | 'probability';
  points: readonly TimedPrice[];
  /** Null until the underlying has a live price. */
  currentPrice: number | null;
  /** The target, or the chance that was known before there was a live one. */
  referencePrice: number;
  isLive: boolean;
}

export interface Hip4LiveLineOptions {
  enabled?: boolean;
  /** As the exchange spells it: "BTC", "xyz:GOLD". */
  underlyingSymbol?: string | null;
  targetPrice?: number | string | null;
  /** The side whose price is the chance: "#1010". */
  probabilityCoin?: string | null;
  fallbackProbability?: number;
}

/** The underlying's price against the market's target, or where there is none the chance of one side. */
export function useHip4LiveLineData({
  enabled = true,
  underlyingSymbol,
  targetPrice,
  probabilityCoin,
  fallbackProbability = 0.5,
}: Hip4LiveLineOptions): Hip4LiveLineData {
  const coin = underlyingSymbol?.toUpperCase().replace(/[^A-Z0-9:_-]/g, '') ?? '';
  const target = readPrice(targetPrice);
  const isUnderlying = coin !== '' && target !== null;
  const side = probabilityCoin?.trim().toUpperCase() ?? '';

  useHyperliquidRealtime({
    coin: underlyingSymbol?.trim(),
    enabled: enabled && isUnderlying,
    subscribeAssetContext: true,
  });
  const underlyingPrice = useHip4ReferenceMark(isUnderlying ? coin : '', enabled && isUnderlying);
  const chance = useHyperliquidStore(({ spotAssetContexts }) => {
    const context = isUnderlying ? undefined : spotAssetContexts[side];
    return readPrice(context?.markPx ?? context?.midPx);
  });

  const fallback = clamp(fallbackProbability, 0.01, 0.99);
  const referencePrice = isUnderlying ? target : fallback;
  const currentPrice = isUnderlying ? underlyingPrice : (chance ?? fallback);
  const pair = `hip4:${isUnderlying ? coin : side || 'probability'}`;
  const { points, pushPrice, setOpenPrice } = useRealtimePriceBuffer({
    pair,
    initialOpenPrice: isUnderlying ? 0 : referencePrice,
    enabled: false,
    trackPoints: 'only',
  });

  useEffect(() => {
    if (enabled && referencePrice > 0) setOpenPrice(referencePrice, Date.now());
  }, [enabled, referencePrice, setOpenPrice]);

  const last = useRef({ pair, sample: NO_SAMPLE });
  useEffect(() => {
    if (!enabled || !currentPrice) return;
    const sample = { price: currentPrice, timestamp: Date.now() };
    // Another series begins with its first price, even when that is the last one of the series before.
    if (!isWorthASample(sample, last.current.pair === pair ? last.current.sample : NO_SAMPLE)) return;
    last.current = { pair, sample };
    pushPrice(sample.price, sample.timestamp);
  }, [enabled, currentPrice, pair, pushPrice]);

  return {
    mode: isUnderlying ? 'underlying' : 'probability',
    points,
    currentPrice,
    referencePrice,
    isLive: Boolean(currentPrice),
  };
}

function readPrice(value: number | string | null | undefined): number | null {
  const price = Number(value ?? 0);
  return Number.isFinite(price) && price > 0 ? price : null;
}
