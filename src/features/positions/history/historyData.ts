import type { Hip4HistoricalOrder, Hip4UserFill } from '@/core/hyperliquid/orders/activityRecords';
import { timestampToSeconds } from '@/core/markets/account/timestamps';
import type { ComboActivityEntry } from '@/core/positions/combos/comboRecords';
import { comboActivityToPolymarketActivity } from './entries/comboHistory';
import type { HistoryDataItem } from './historyEntry';
import type { PolymarketActivity, PolymarketClosedPosition, PolymarketTrade } from './historyRecords';

export interface HistorySources {
  /** Without it there is nothing to build: another tab is open. */
  isHistoryTab: boolean;
  trades: readonly PolymarketTrade[];
  activity: readonly PolymarketActivity[];
  comboActivity: readonly ComboActivityEntry[];
  closedPositions: readonly PolymarketClosedPosition[];
  hyperliquidEnabled: boolean;
  hip4Fills: readonly Hip4UserFill[];
  hip4HistoricalOrders: readonly Hip4HistoricalOrder[];
}

/** All that an account did on any venue, the latest first. What has no time comes last. */
export function buildHistoryData({ isHistoryTab, hyperliquidEnabled, ...sources }: HistorySources) {
  if (!isHistoryTab) return [];
  const { trades, activity, comboActivity, closedPositions } = sources;
  // The combos' own feed tells more of a combo than the lists of plain trades do.
  const comboHashes = new Set(comboActivity.map(({ txHash }) => txHash?.toLowerCase()));
  const isToldByCombos = ({ isCombo, transactionHash }: PolymarketTrade | PolymarketActivity) =>
    isCombo === true && Boolean(transactionHash) && comboHashes.has(transactionHash?.toLowerCase());
  const polymarket = ({ timestamp = 0, isCombo }: { timestamp?: number; isCombo?: boolean }) => ({
    _platform: 'polymarket' as const,
    _polymarketType: isCombo ? ('combos' as const) : ('markets' as const),
    timestamp: timestamp * 1000,
  });
  const hyperliquid = ({ timestamp }: { timestamp: number | null }) => ({
    _platform: 'hyperliquid' as const,
    timestamp: Math.round((timestampToSeconds(timestamp ?? 0) ?? 0) * 1000),
  });

  const items: HistoryDataItem[] = [
    ...trades
      .filter((trade) => !isToldByCombos(trade))
      .map((data) => ({ ...polymarket(data), _historyType: 'trade' as const, data })),
    ...activity
      .filter((record) => record.type !== 'TRADE' && !isToldByCombos(record))
      .concat(comboActivity.map(comboActivityToPolymarketActivity))
      .map((data) => ({ ...polymarket(data), _historyType: 'activity' as const, data })),
    ...closedPositions.map((data) => ({ ...polymarket(data), _historyType: 'closed' as const, data })),
  ];
  if (hyperliquidEnabled) {
    for (const fill of sources.hip4Fills) {
      items.push({ ...hyperliquid(fill), _historyType: 'trade', data: { kind: 'fill', fill } });
    }
    for (const order of sources.hip4HistoricalOrders) {
      items.push({ ...hyperliquid(order), _historyType: 'activity', data: { kind: 'order', order } });
    }
  }
  return items.sort((one, other) => other.timestamp - one.timestamp);
}

interface HistoryDataFilter {
  isHistoryTab: boolean;
  historyData: readonly HistoryDataItem[];
  historyFilter: 'all' | HistoryDataItem['_historyType'];
  platformFilter: 'all' | HistoryDataItem['_platform'];
  /** Counts only while Polymarket alone is shown. */
  polymarketFilter: 'all' | 'markets' | 'combos';
}

export function filterHistoryData(filter: HistoryDataFilter): HistoryDataItem[] {
  const { isHistoryTab, historyData, historyFilter, platformFilter, polymarketFilter } = filter;
  if (!isHistoryTab) return [];
  return historyData.filter(({ _historyType, _platform, _polymarketType, entry }) => {
    const isResult = historyFilter === 'closed' && entry?.kind === 'result';
    if (historyFilter !== 'all' && _historyType !== historyFilter && !isResult) return false;
    if (platformFilter !== 'all' && _platform !== platformFilter) return false;
    return (
      platformFilter !== 'polymarket' || polymarketFilter === 'all' || _polymarketType === polymarketFilter
    );
  });
}

/**
 * Lists that are loaded page by page reach back differently far. The merged one is whole only from this moment on;
 * before it, a sale can still be missing whose result is there.
 */
export const getHistoryHorizon = (
  lists: readonly { rows: readonly { timestamp?: number }[]; hasMore: boolean }[],
): number =>
  Math.max(0, ...lists.map(({ rows, hasMore }) => (hasMore ? (rows.at(-1)?.timestamp ?? 0) * 1000 : 0)));
