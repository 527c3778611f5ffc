import { useEffect } from 'react';
import { type UpOrDownMarkPrice, useUpOrDownStore } from '../catalog/roundStore';
import { upOrDownWS } from './upOrDownWS';

const ASSETS = ['BTC', 'ETH', 'SOL', 'XRP', 'HYPE', 'BNB', 'DOGE'];
const BATCH_MS = 500;

/** Keeps the listed coins' prices live in the store. */
export function useUpOrDownMarkPrices(enabled = true): void {
  useEffect(() => {
    if (!enabled) return;
    let pending: Record<string, UpOrDownMarkPrice> = {};
    const release = upOrDownWS.on('mark_price_update', ({ pair, markPrice, eventTime }) => {
      pending[pair] = { price: markPrice, timestamp: eventTime ?? Date.now() };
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
    };
  }, [enabled]);
}
