/*
 * Keeps one market board for as long as the calling component is mounted, has it follow the
 * cleaned token ids while enabled, and passes feed events to the callbacks of the latest render.
 */
import { useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
import { useSubscription } from '../useSubscription';
import { createMarketBoard, followMarkets, type MarketBoard, type MarketEvents } from './marketBoard';
import { cleanTokenIds, reconnectPolymarketWs } from './polymarketWs';

interface MarketWebSocketOptions extends MarketEvents {
  assetIds: readonly string[];
  enabled?: boolean;
}

/** The live books and prices of a few outcome tokens, for the screen that calls this. */
export function usePolymarketMarketWebSocket(
  options: MarketWebSocketOptions,
): MarketBoard & { reconnect(): void } {
  const { assetIds, enabled = true } = options;
  const [board] = useState(createMarketBoard);
  const { isConnected, orderBooks, priceData } = useStore(board);
  const tellLatest = useEffectEvent((use: (events: MarketEvents) => void) => use(options));

  // Sorting and joining turns the ids into one string that compares by value: a new array with b
  // and a gives the same a,b as one with a and b.
  const followed = cleanTokenIds(assetIds).sort().join(',');
  useSubscription(enabled ? followed : '', (list) =>
    followMarkets(board, list.split(','), (use) => tellLatest(use)),
  );

  const reconnect = () => {
    if (assetIds.length > 0) reconnectPolymarketWs();
  };
  return { isConnected, orderBooks, priceData, reconnect };
}
