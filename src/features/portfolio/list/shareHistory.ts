import { formatShareTimestamp } from '@/core/markets/account/timestamps';
import type {
  CardOwner,
  PositionShareCard,
  ShareCards,
  TradeShareCard,
} from '@/features/positions/actions/laterActions';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import { canShareHip4HistoryEntry } from '@/features/positions/history/historyOptions';
import type { PolymarketClosedPosition, PolymarketTrade } from '@/features/positions/history/historyRecords';
import type { Hip4UserFill } from '../hip4History/records';

/** What shares a line of the history; none for a line that tells too little. */
export function getHistoryShare(
  entry: HistoryEntry,
  cards: ShareCards,
  owner: CardOwner,
): (() => void) | undefined {
  const { source } = entry;
  if (source._platform === 'hyperliquid') {
    const { data } = source;
    if (data.kind !== 'fill' || !canShareHip4HistoryEntry(entry)) return undefined;
    return () => cards.shareTrade(createFillCard(data.fill), { username: owner.username });
  }
  if (source._historyType === 'trade') {
    const trade = source.data;
    if (!Number.isFinite(trade.price) || !Number.isFinite(trade.size)) return undefined;
    return () => cards.shareTrade(createTradeCard(trade), { username: owner.username });
  }
  if (source._historyType === 'closed') {
    const position = source.data;
    const isKnown = [entry.pnl, position.avgPrice, position.totalBought].every(Number.isFinite);
    return isKnown ? () => cards.sharePosition(createClosedPositionCard(position), owner) : undefined;
  }
  return undefined;
}

export function createClosedPositionCard(position: PolymarketClosedPosition): PositionShareCard {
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

function createTradeCard(trade: PolymarketTrade): TradeShareCard {
  const { title, asset, price, size, value, transactionHash, timestamp } = trade;
  return {
    ...trade,
    title: title || 'Prediction market',
    tokenId: asset,
    value: value ?? (price === undefined || size === undefined ? undefined : price * size),
    timestampLabel: formatShareTimestamp(timestamp),
    shareId: transactionHash,
    campaign: 'prediction_trade_history',
  };
}

function createFillCard({
  display,
  orderSide,
  price,
  size,
  value,
  timestamp,
  hash,
  id,
}: Hip4UserFill): TradeShareCard {
  const { eventTitle, sideLabel, eventType, eventId, outcomeId } = display;
  const shareId = hash || id;
  return {
    title: eventTitle,
    outcome: sideLabel,
    side: orderSide === 'buy' ? 'BUY' : 'SELL',
    price,
    size,
    value,
    timestampLabel: formatShareTimestamp(timestamp ?? undefined),
    transactionHash: shareId,
    platformLabel: 'Hyperliquid Predictions',
    eventType,
    route: { type: 'hip4', eventId, outcomeId },
    shareId,
    campaign: 'prediction_hip4_fill_history',
  };
}
