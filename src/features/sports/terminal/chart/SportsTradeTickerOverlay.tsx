import { useEffect, useEffectEvent, useState } from 'react';
import { useSportsMarketPriceStore } from '@/core/sports/live/sportsPrices';
import { useIsInFront } from '@/ui/charts/surface/useIsInFront';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import { ChartTradeTicker } from './ChartTradeTicker';
import {
  addTrade,
  getVisibleTrades,
  mergeTickerTrades,
  type TradeColors,
  type TradeTickerItem,
  toLiveTrade,
} from './tradeTicker';

interface SportsTradeTickerOverlayProps extends TradeColors {
  /** What the trades belong to. It names the game and the charted tokens; with another one the ticker starts anew. */
  tickerKey: string;
  /** Trades from before. */
  seededTrades: readonly TradeTickerItem[];
  /** Whose trades to follow, joined by commas. */
  tradeTokenIdsKey: string;
}

/** The trades of what is charted, as they happen. A market that is quiet shows its last ones in turn. */
export function SportsTradeTickerOverlay({
  tickerKey,
  seededTrades,
  tradeTokenIdsKey,
  ...colors
}: SportsTradeTickerOverlayProps) {
  const live = useLiveTrades(tickerKey, tradeTokenIdsKey, colors);
  const trades = mergeTickerTrades(live, seededTrades);
  const start = useRotation(trades.map(({ id }) => id).join(), trades.length);
  return (
    <ChartTradeTicker trades={getVisibleTrades(trades, start, MAX_LINES)} maxVisible={MAX_LINES} compact />
  );
}

const MAX_LINES = 4;
/** Trades that come at once appear one after the other. */
const DRIP_MS = 260;
const ROTATION_MS = 1800;

const NO_TRADES: readonly TradeTickerItem[] = [];

/** The trades of these tokens from now on, the newest first. */
function useLiveTrades(tickerKey: string, tokenIdsKey: string, colors: TradeColors) {
  const [shown, setShown] = useState({ tickerKey, feed: NO_TRADES });
  const toItem = useEffectEvent((tokenId: string, trade: Parameters<typeof toLiveTrade>[1]) =>
    toLiveTrade(tokenId, trade, colors),
  );

  useEffect(() => {
    const tokenIds = tokenIdsKey.split(',').filter(Boolean);
    if (tokenIds.length === 0) return;
    const waiting: TradeTickerItem[] = [];
    const seen = new Set<string>();
    let timer: ReturnType<typeof setTimeout> | undefined;

    function showNext(): void {
      const next = waiting.shift();
      timer = waiting.length > 0 ? setTimeout(showNext, DRIP_MS) : undefined;
      if (!next) return;
      setShown((before) => ({
        tickerKey,
        feed: addTrade(before.tickerKey === tickerKey ? before.feed : NO_TRADES, next),
      }));
    }

    const stop = useSportsMarketPriceStore.subscribe(({ lastTrades }, before) => {
      if (lastTrades === before.lastTrades) return;
      for (const tokenId of tokenIds) {
        const trade = lastTrades[tokenId];
        if (!trade || trade === before.lastTrades[tokenId]) continue;
        const item = toItem(tokenId, trade);
        if (!item || seen.has(item.id)) continue;
        seen.add(item.id);
        waiting.push(item);
        timer ??= setTimeout(showNext, DRIP_MS);
      }
    });
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [tickerKey, tokenIdsKey]);
  return shown.tickerKey === tickerKey ? shown.feed : NO_TRADES;
}

/** The first line of a list that is longer than there is room for; it moves on by one at a time. */
function useRotation(listKey: string, length: number): number {
  const [turn, setTurn] = useState({ listKey, start: 0 });
  const isStill = useReducedMotionPreference();
  const isInFront = useIsInFront();
  const isTurning = length > MAX_LINES && isInFront && !isStill;
  useEffect(() => {
    if (!isTurning) return;
    const timer = setInterval(
      () =>
        setTurn((before) => ({
          listKey,
          start: before.listKey === listKey ? (before.start + 1) % length : 1,
        })),
      ROTATION_MS,
    );
    return () => clearInterval(timer);
  }, [listKey, length, isTurning]);
  return turn.listKey === listKey ? turn.start : 0;
}
