import { useEffect } from 'react';
import { type UpOrDownMarkPrice, useUpOrDownStore } from '@/core/rounds/roundStore';
import { serverNow } from '@/core/serverClock';
import { upOrDownWS } from './upOrDownWS';

const ASSETS = ['BTC', 'ETH', 'SOL', 'XRP', 'HYPE', 'BNB', 'DOGE'];
const BATCH_MS = 500;

/** Keeps the listed coins' prices live in the store. */
export function useUpOrDownMarkPrices(enabled = true): void {
  useEffect(() => {
    if (!enabled) return;
    let pending: Record<string, UpOrDownMarkPrice> = {};
    const release = upOrDownWS.on('mark_price_update', ({ pair, markPrice, eventTime }) => {
      pending[pair] = { price: markPrice, timestamp: eventTime ?? serverNow() };
    });
    const timer = setInterval(() => {
      if (Object.keys(pending).length === 0) return;
      useUpOrDownStore.getState().updateMarkPrices(pending);
      pending = {};
    }, BATCH_MS);
    upOrDownWS.subscribeToMarkets(ASSETS);
    return () => {
      clearInterval(timer);
      release();
      upOrDownWS.unsubscribeFromMarkets(ASSETS);
      // By the time somebody looks again, they would be old.
      useUpOrDownStore.setState({ markPrices: {} });
    };
  }, [enabled]);
}
