import type { Hip4UserFill } from '@/core/hyperliquid/orders/activityRecords';
import { formatShareTimestamp, timestampToSeconds } from '@/core/markets/account/timestamps';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import { canShareHip4HistoryEntry } from '@/features/positions/history/historyOptions';
import type { PolymarketClosedPosition, PolymarketTrade } from '@/features/positions/history/historyRecords';
import type { PositionShareInput } from '@/features/share/cards/positionCard';
import type { TradeShareInput } from '@/features/share/cards/tradeCard';
import { sharePosition, shareTrade } from '@/features/share/present/shareCards';

/** What shares a line of the history; none for a line that tells too little. */
export function getHistoryShare(entry: HistoryEntry): (() => void) | undefined {
  const { source } = entry;
  if (source._platform === 'hyperliquid') {
    const { data } = source;
    if (data.kind !== 'fill' || !canShareHip4HistoryEntry(entry)) return undefined;
    return () => void shareTrade(createFillCard(data.fill, entry.title), 'prediction_hip4_fill_history');
  }
  if (source._historyType === 'trade') {
    const trade = source.data;
    if (!Number.isFinite(trade.price) || !Number.isFinite(trade.size)) return undefined;
    return () => void shareTrade(createTradeCard(trade), 'prediction_trade_history');
  }
  if (source._historyType === 'closed') {
    const position = source.data;
    const isKnown = [entry.pnl, position.avgPrice, position.totalBought].every(Number.isFinite);
    return isKnown ? () => void sharePosition(createClosedPositionCard(position)) : undefined;
  }
  // A payout stands in the list for the position that it closed.
  return entry.linkedResult && getHistoryShare(entry.linkedResult);
}

export function createClosedPositionCard(position: PolymarketClosedPosition): PositionShareInput {
  const { title, asset, outcome, icon, slug, eventSlug } = position;
  const { totalBought: shares = 0, avgPrice = 0, realizedPnl: pnl = 0 } = position;
  const invested = shares * avgPrice;
  return {
    question: title || 'Prediction market',
    tokenId: asset,
    outcome: outcome || 'Unknown',
    icon,
    shares,
    avgPrice,
    invested,
    value: invested + pnl,
    pnl,
    pnlPercent: invested > 0 ? (pnl / invested) * 100 : 0,
    isResolved: true,
    slug,
    eventSlug,
  };
}

function createTradeCard(trade: PolymarketTrade): TradeShareInput {
  const { title, asset, price, size, value, timestamp } = trade;
  return {
    ...trade,
    title: title || 'Prediction market',
    tokenId: asset,
    value: value ?? (price === undefined || size === undefined ? undefined : price * size),
    timestamp: timestampToSeconds(timestamp),
    timestampLabel: formatShareTimestamp(timestamp),
  };
}

/** `title` is that of the line: of a question with several outcomes it also names the one that was traded. */
function createFillCard(fill: Hip4UserFill, title: string): TradeShareInput {
  const { display, orderSide, price, size, value, timestamp, hash, id } = fill;
  const { sideLabel, eventId, outcomeId } = display;
  return {
    title,
    outcome: sideLabel,
    side: orderSide === 'buy' ? 'BUY' : 'SELL',
    price,
    size,
    value,
    timestampLabel: formatShareTimestamp(timestamp ?? undefined),
    transactionHash: hash || id,
    platformLabel: 'Hyperliquid Predictions',
    route: { type: 'hip4', eventId, outcomeId },
  };
}
