import { formatCompactCurrency } from '@/core/figures';
import { parseNumeric } from '@/core/records';
import type { MarketTrade } from '@/core/sdk/predictions/PredictionMarketService';
import type { HubGame } from '@/core/sports/hubGame';
import type { SportsTrade } from '@/core/sports/live/sportsPrices';
import { getOutcomeColorForLabel } from '@/core/sports/teamColors';
import type { ChartPalette } from './outcomes';

/** Trades as short lines over a chart. */

export interface TradeTickerItem {
  /** Unique per trade. */
  id: string;
  /** Dollars. */
  amount: number;
  color: string;
  isLarge: boolean;
}

/** What gives a trade its colour. */
export interface TradeColors {
  /** By token id. */
  tradeColorByAssetId: ReadonlyMap<string, string>;
  game: HubGame;
  palette: ChartPalette;
}

const LARGE_TRADE = 1000;

export function resolveTradeColor(
  { assetId, outcome, side }: { assetId?: string; outcome?: string; side: unknown },
  { tradeColorByAssetId, game, palette }: TradeColors,
): string {
  const known = assetId && tradeColorByAssetId.get(assetId);
  if (known) return known;
  if (!outcome) return side === 'SELL' ? palette.awayColor : palette.homeColor;
  return getOutcomeColorForLabel(outcome, game, palette, palette.drawColor);
}

export const formatTradeTickerId = (parts: readonly unknown[]): string =>
  parts.filter((part) => part !== null && part !== undefined && part !== '').join(':');

/** Null for an amount that cannot be shown. */
export function normalizeTradeForTicker(
  id: string,
  amount: number | undefined,
  color: string,
): TradeTickerItem | null {
  if (amount === undefined || !(amount > 0)) return null;
  return { id, amount, color, isLarge: amount >= LARGE_TRADE };
}

/** What changed hands: the size is in shares. */
function getTradeAmount({ size, price }: { size: unknown; price: unknown }): number | undefined {
  const [shares, each] = [parseNumeric(size), parseNumeric(price)];
  return shares === undefined || each === undefined ? undefined : shares * each;
}

/** The trades that a market has seen before anybody looked. */
export function toSeededTrades(trades: readonly MarketTrade[], colors: TradeColors): TradeTickerItem[] {
  return trades.flatMap((trade, index) => {
    const { transactionHash, timestamp, size, side, asset, outcome } = trade;
    const id = formatTradeTickerId([transactionHash, timestamp, size, side, index]);
    const color = resolveTradeColor({ assetId: asset, outcome, side }, colors);
    return normalizeTradeForTicker(id, getTradeAmount(trade), color) ?? [];
  });
}

export function toLiveTrade(
  tokenId: string,
  trade: SportsTrade,
  colors: TradeColors,
): TradeTickerItem | null {
  const { timestamp, side, price, size } = trade;
  const id = formatTradeTickerId([tokenId, timestamp, side, price, size]);
  return normalizeTradeForTicker(
    id,
    getTradeAmount(trade),
    resolveTradeColor({ assetId: tokenId, side }, colors),
  );
}

/** Longer feeds are cut. */
const MAX_TRADES = 50;

/** The newest first. */
export const addTrade = (feed: readonly TradeTickerItem[], trade: TradeTickerItem): TradeTickerItem[] =>
  [trade, ...feed.filter(({ id }) => id !== trade.id)].slice(0, MAX_TRADES);

/** Live trades stand before those that were there already. */
export function mergeTickerTrades(
  live: readonly TradeTickerItem[],
  seeded: readonly TradeTickerItem[],
): TradeTickerItem[] {
  const shown = new Set(live.map(({ id }) => id));
  return [...live, ...seeded.filter(({ id }) => !shown.has(id))].slice(0, MAX_TRADES);
}

/** So many lines from `start` on, going round. */
export function getVisibleTrades(
  trades: readonly TradeTickerItem[],
  start: number,
  maxVisible: number,
): TradeTickerItem[] {
  if (trades.length <= maxVisible) return [...trades];
  return [...trades.slice(start), ...trades.slice(0, start)].slice(0, maxVisible);
}

/** "+ $12", "+ $1.2K". */
export const formatTradeAmount = (amount: number): string => `+ ${formatCompactCurrency(Math.abs(amount))}`;
