import { formatMarketPrice, formatShares, formatWholeUsd } from '@/core/figures';
import { getHandle } from '@/core/markets/texts/nameTexts';
import { counted, formatWindow, toMilliseconds } from '@/core/markets/texts/timeTexts';
import type { ActivityTrade } from '@/core/predictions/discovery/marketDetail';
import { parseNumeric } from '@/core/records';
import type { MarketTrade } from '@/core/sdk/predictions/PredictionMarketService';

/** One trade, whichever of the two sources told of it. */
export interface TradeRow {
  id: string;
  name: string;
  imageUrl?: string;
  side: 'BUY' | 'SELL';
  /** Empty when nothing names it. */
  outcome: string;
  outcomeIndex?: number;
  shares: number;
  price: number;
  valueUsd: number;
  /** Milliseconds. */
  timestamp: number;
}

/** What one trade does not say of its outcome, another of the same token does. */
function withOutcomes(items: readonly ActivityTrade[]): ActivityTrade[] {
  const named = new Map(items.flatMap((item) => (item.outcome ? [[item.tokenId, item]] : [])));
  return items.map((item) => {
    const { outcome, outcomeIndex } = named.get(item.tokenId) ?? item;
    return item.outcome ? item : { ...item, outcome, outcomeIndex: item.outcomeIndex ?? outcomeIndex };
  });
}

export function mapActivityTrades(items: readonly ActivityTrade[] | null | undefined): TradeRow[] {
  return withOutcomes(items ?? []).map((item, position) => ({
    id: `${item.txHash ?? 'trade'}:${item.tokenId}:${position}`,
    name: getHandle(item),
    imageUrl: item.profileImage || undefined,
    side: item.side,
    outcome: item.outcome?.trim() || (['Yes', 'No'][item.outcomeIndex ?? -1] ?? ''),
    outcomeIndex: item.outcomeIndex,
    shares: item.shares,
    price: item.price,
    valueUsd: item.valueUsd ?? item.shares * item.price,
    timestamp: toMilliseconds(item.timestamp),
  }));
}

export function mapFallbackTrades(trades: readonly MarketTrade[] | null | undefined): TradeRow[] {
  return (trades ?? []).map((trade, position) => ({
    id: `${trade.transactionHash || 'trade'}:${trade.asset ?? ''}:${position}`,
    name: getHandle({ displayName: trade.name, pseudonym: trade.pseudonym, wallet: trade.proxyWallet }),
    imageUrl: trade.profileImage || undefined,
    side: trade.side,
    outcome: trade.outcome?.trim() ?? '',
    outcomeIndex: trade.outcomeIndex,
    shares: trade.size,
    price: trade.price,
    valueUsd: trade.size * trade.price,
    timestamp: toMilliseconds(trade.timestamp),
  }));
}

const deed = ({ side, outcome }: TradeRow) => `${side === 'BUY' ? 'Bought' : 'Sold'} ${outcome}`.trimEnd();

/** "Bought Yes · 120 shares at 45¢". */
export const describeTrade = (row: TradeRow): string =>
  `${deed(row)} · ${formatShares(row.shares)} shares at ${formatMarketPrice(row.price)}`;

/** "Bought Yes · 45¢". */
export const describeTradeShort = (row: TradeRow): string => `${deed(row)} · ${formatMarketPrice(row.price)}`;

/** The backend's own count, over more trades than it lists. */
interface MoneyFlowStats {
  buyCount?: number;
  sellCount?: number;
  buyUsd?: number;
  sellUsd?: number;
  windowSeconds?: number;
}

interface MoneyFlow {
  title: string;
  detail: string;
  windowLabel?: string;
  intoYesUsd: number;
  intoNoUsd: number;
  /** The Yes part of all that was bought; none without buys. */
  intoYesShare?: number;
}

const dollarsOf = (rows: readonly TradeRow[]) => rows.reduce((sum, { valueUsd }) => sum + valueUsd, 0);
const isNo = ({ outcomeIndex, outcome }: TradeRow) => outcomeIndex === 1 || outcome.toLowerCase() === 'no';

function secondsCovered(rows: readonly TradeRow[]): number {
  const times = rows.map(({ timestamp }) => timestamp);
  return rows.length > 1 ? (Math.max(...times) - Math.min(...times)) / 1000 : 0;
}

/** Where money went lately; none when nobody traded. */
export function summarizeMoneyFlow(
  stats: MoneyFlowStats | null | undefined,
  rows: readonly TradeRow[],
): MoneyFlow | undefined {
  const buys = rows.filter(({ side }) => side === 'BUY');
  const sells = rows.filter(({ side }) => side === 'SELL');
  const buyCount = parseNumeric(stats?.buyCount) ?? buys.length;
  const sellCount = parseNumeric(stats?.sellCount) ?? sells.length;
  if (buyCount === 0 && sellCount === 0) return undefined;

  const busierFirst = (buying: string, selling: string) =>
    sellCount > buyCount ? [selling, buying] : [buying, selling];
  const counts = busierFirst(counted(buyCount, 'buy'), counted(sellCount, 'sell')).join(', ');
  const window = formatWindow(parseNumeric(stats?.windowSeconds) ?? secondsCovered(rows));
  const intoNoUsd = dollarsOf(buys.filter(isNo));
  const intoYesUsd = dollarsOf(buys.filter((row) => !isNo(row)));
  return {
    title: window ? `Last ${window}: ${counts}` : counts,
    detail: busierFirst(
      `${formatWholeUsd(parseNumeric(stats?.buyUsd) ?? dollarsOf(buys))} bought`,
      `${formatWholeUsd(parseNumeric(stats?.sellUsd) ?? dollarsOf(sells))} sold`,
    ).join(' · '),
    windowLabel: window && `last ${window}`,
    intoYesUsd,
    intoNoUsd,
    intoYesShare: intoYesUsd + intoNoUsd > 0 ? intoYesUsd / (intoYesUsd + intoNoUsd) : undefined,
  };
}
