import type { FreePrediction } from '@/core/trading/purchases/purchaseStore';
import { presentFill, presentOrder } from './entries/presentHip4';
import { presentActivity, presentClosedPosition, presentTrade } from './entries/presentPolymarket';
import { noteFreePrediction } from './firstPrediction';
import type { HistoryDataItem, HistoryEntry } from './historyEntry';

/** Makes lines for a list of what an account did, in the same order. Each thing that happened has one line. */
export function presentHistoryData(items: readonly HistoryDataItem[], free?: FreePrediction): HistoryEntry[] {
  const entries: HistoryEntry[] = [];
  const seen = new Set<string>();
  const filledOrders = new Set(
    items.flatMap(({ _platform, data }) =>
      _platform === 'hyperliquid' && data.kind === 'fill' ? (data.fill.oid ?? []) : [],
    ),
  );
  for (const item of items) {
    const presented = presentItem(item);
    if (!presented || seen.has(presented.id)) continue;
    seen.add(presented.id);
    if (!isToldByFills(item, filledOrders)) entries.push({ ...presented, source: item });
  }
  noteFreePrediction(entries, free);
  linkResults(entries);
  return entries;
}

function presentItem(item: HistoryDataItem): Omit<HistoryEntry, 'source'> | undefined {
  if (item._platform === 'hyperliquid') {
    const { data } = item;
    return data.kind === 'fill' ? presentFill(item, data.fill) : presentOrder(item, data.order);
  }
  if (item._historyType === 'trade') return presentTrade(item, item.data);
  if (item._historyType === 'activity') return presentActivity(item, item.data);
  return presentClosedPosition(item, item.data);
}

/** An order that was filled whole says nothing that its fills don't. */
function isToldByFills({ _platform, data }: HistoryDataItem, filledOrders: ReadonlySet<number>): boolean {
  if (_platform !== 'hyperliquid' || data.kind !== 'order') return false;
  const { status, oid } = data.order;
  return status === 'filled' && oid !== null && filledOrders.has(oid);
}

/**
 * Lets the sale or payout that closed a position tell its result. The venue names only the second in which both
 * happened, so with several sales or several results in it nothing is certain.
 */
function linkResults(entries: readonly HistoryEntry[]): void {
  const closings = groupByTime(
    entries.filter(({ action }) => action === 'Sold' || action === 'Payout received'),
  );
  const results = groupByTime(entries.filter(({ kind }) => kind === 'result'));
  for (const [time, [result, ...otherResults]] of results) {
    const [closing, ...otherClosings] = closings.get(time) ?? [];
    if (!time || !result || !closing || otherResults.length > 0 || otherClosings.length > 0) continue;
    if (!isSamePosition(closing, result)) continue;
    closing.positionPnl = result.pnl;
    closing.linkedResult = result;
    result.hiddenInTimeline = true;
  }
}

function groupByTime(entries: readonly HistoryEntry[]): Map<number, HistoryEntry[]> {
  const groups = new Map<number, HistoryEntry[]>();
  for (const entry of entries) {
    const group = groups.get(entry.timestamp);
    if (group) group.push(entry);
    else groups.set(entry.timestamp, [entry]);
  }
  return groups;
}

function isSamePosition({ source: one }: HistoryEntry, { source: other }: HistoryEntry): boolean {
  if (one._polymarketType !== 'markets' || other._polymarketType !== 'markets') return false;
  const [market, otherMarket] = [one, other].map(({ data }) => data.conditionId?.toLowerCase());
  // A payout names the market only: it redeems both of its outcomes.
  const isSameOutcome = !one.data.asset || !other.data.asset || one.data.asset === other.data.asset;
  return market !== undefined && market === otherMarket && isSameOutcome;
}
