import { formatWorth } from '@/core/assets/prices/useWorth';
import type { PredictionOrder } from '@/core/markets/account/openOrders';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { getListState, getReadState, type Read } from '@/core/query/readState';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { MOST_RECENT_DEPOSITS } from '@/features/deposit/data/depositReceipts';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import { getHistoryErrorSurface } from '@/features/positions/history/historyOptions';
import {
  groupScoreboardPositions,
  type ScoreboardGroup,
  type ScoreboardOptions,
} from '@/features/positions/scoreboard/positionGroups';
import type {
  ConvertBlockedReason,
  ConvertibleAsset,
  ConvertibleAssets,
} from '@/features/transfers/convert/convertibleAssets';
import type { Translate } from '@/ui/language';
import { groupActivityByDay } from '../activity/activityDays';
import { areAllValued, type ListedAsset } from '../assets/assetRowProps';

/** What stands in place of rows, or over those that are there. */
export type PortfolioState =
  | 'positions-loading'
  | 'positions-error'
  | 'positions-partial'
  | 'positions-empty'
  | 'activity-loading'
  | 'activity-error'
  | 'activity-partial'
  | 'activity-no-match'
  | 'activity-empty'
  | 'assets-error'
  | 'assets-partial';

type PlainRow =
  'tabs' | 'activity-filters' | 'all-deposits' | 'month' | 'asset-footer' | 'asset-empty' | 'performance';

/** One row of the portfolio below its figures. A thing has the same key for as long as it is listed. */
export type PortfolioListRow = { key: string } & (
  | { type: PlainRow }
  | { type: 'state'; key: PortfolioState }
  | { type: 'group'; group: ScoreboardGroup['key']; count: number }
  | { type: 'position'; group: ScoreboardGroup['key']; position: PredictionPosition }
  | { type: 'order'; order: PredictionOrder }
  | { type: 'deposit'; receipt: DepositIntent }
  | { type: 'day'; title: string }
  | { type: 'entry'; entry: HistoryEntry }
  | { type: 'asset-group'; label: string; count: number; detail?: string }
  | { type: 'asset'; asset: ConvertibleAsset; reason?: undefined }
  | { type: 'asset'; asset: ListedAsset; reason: ConvertBlockedReason }
);

const plainRow = (type: PlainRow): PortfolioListRow => ({ type, key: type });
const stateRow = (key: PortfolioState): PortfolioListRow => ({ type: 'state', key });

/** They stand over every list. */
export const TABS = plainRow('tabs');

interface HeldRowsInput extends ScoreboardOptions {
  positions: readonly PredictionPosition[];
  /** The open orders for outcomes of which nothing is held. */
  unlinkedOrders: readonly PredictionOrder[];
}

/** Everything that is held and ordered, in its groups. */
export function buildHeldRows({ positions, unlinkedOrders, ...options }: HeldRowsInput): PortfolioListRow[] {
  const groups = groupScoreboardPositions(positions, options);
  // Orders belong to what runs, also where nothing else does.
  if (unlinkedOrders.length > 0 && groups[0]?.key !== 'live') groups.unshift({ key: 'live', positions: [] });
  return groups.flatMap(({ key: group, positions: grouped }): PortfolioListRow[] => {
    const orders = group === 'live' ? unlinkedOrders : [];
    return [
      { type: 'group', key: `group-${group}`, group, count: grouped.length + orders.length },
      ...grouped.map((position) => ({
        type: 'position' as const,
        key: `position-${position.id}`,
        group,
        position,
      })),
      ...orders.map((order) => ({ type: 'order' as const, key: `order-${order.id}`, order })),
    ];
  });
}

const NO_POSITIONS = {
  loading: 'positions-loading',
  failed: 'positions-error',
  nothing: 'positions-empty',
} as const;

/** What is known shows, whatever became of the other venues. Once all is, the list is `held` itself. */
export function buildPositionRows(
  held: readonly PortfolioListRow[],
  reads: readonly Read[],
): readonly PortfolioListRow[] {
  const state = getListState(held.length, reads);
  if (state !== 'rows') return [stateRow(NO_POSITIONS[state])];
  const others = getReadState(reads);
  if (others === 'failed') return [stateRow('positions-partial'), ...held];
  return others === 'loading' ? [...held, stateRow('positions-loading')] : held;
}

interface ActivityRowsInput {
  /** Narrowed already. */
  entries: readonly HistoryEntry[];
  /** There is nothing to show, and a source has yet to answer. */
  isPending: boolean;
  hasFailed: boolean;
  /** A filter or a search leaves things out. */
  isNarrowed: boolean;
  deposits: readonly DepositIntent[];
  hasMonth: boolean;
  now?: number;
}

export function buildActivityRows(
  { entries, isPending, hasFailed, isNarrowed, deposits, hasMonth, now }: ActivityRowsInput,
  t: Translate,
): PortfolioListRow[] {
  const rows = [plainRow('activity-filters')];
  const recent = isNarrowed ? [] : deposits.slice(0, MOST_RECENT_DEPOSITS);
  if (recent.length > 0) {
    const label = t('portfolio.deposits.recent', 'Recent deposits');
    rows.push({ type: 'asset-group', key: 'deposit-group', label, count: deposits.length });
    for (const receipt of recent) rows.push({ type: 'deposit', key: `deposit-${receipt.id}`, receipt });
    if (recent.length < deposits.length) rows.push(plainRow('all-deposits'));
  }
  if (hasMonth) rows.push(plainRow('month'));
  if (isPending) return [...rows, stateRow('activity-loading')];
  const surface = getHistoryErrorSurface(hasFailed, entries.length);
  if (surface === 'empty') return [...rows, stateRow('activity-error')];
  if (surface === 'banner') rows.push(stateRow('activity-partial'));
  if (entries.length === 0) return [...rows, stateRow(isNarrowed ? 'activity-no-match' : 'activity-empty')];
  // A row that is held in its place may have got another time. No day may stand in the list twice.
  const latestFirst = [...entries].sort((one, other) => other.timestamp - one.timestamp);
  for (const { key, title, entries: happened } of groupActivityByDay(latestFirst, now, t)) {
    rows.push({ type: 'day', key: `day-${key}`, title });
    for (const entry of happened) rows.push({ type: 'entry', key: entry.id, entry });
  }
  return rows;
}

interface AssetRowsInput extends Pick<ConvertibleAssets, 'ready' | 'readyTotalUsd'> {
  blocked: readonly { asset: ListedAsset; reason: ConvertBlockedReason }[];
  isLoading: boolean;
  /** The whole wallet has been read. */
  isReady: boolean;
  /** A part of it could not be read. */
  hasFailed: boolean;
  isBalanceHidden: boolean;
}

export function buildAssetRows(
  { ready, blocked, readyTotalUsd, isLoading, isReady, hasFailed, isBalanceHidden }: AssetRowsInput,
  t: Translate,
): PortfolioListRow[] {
  // A part of the wallet would look like a small one.
  if (isLoading || !(isReady || hasFailed)) return [stateRow('positions-loading')];
  if (ready.length + blocked.length === 0)
    return [isReady ? plainRow('asset-empty') : stateRow('assets-error')];
  const rows = isReady ? [] : [stateRow('assets-partial')];
  if (ready.length > 0) {
    rows.push({
      type: 'asset-group',
      key: 'asset-group-ready',
      label: t('portfolio.assets.ready', 'Ready to convert'),
      count: ready.length,
      detail:
        isReady && !isBalanceHidden
          ? t('portfolio.assets.total', '{{amount}} total', {
              amount: formatWorth({ usd: readyTotalUsd, isWhole: areAllValued(ready) }),
            })
          : undefined,
    });
    for (const asset of ready) rows.push({ type: 'asset', key: `asset-${asset.assetKey}`, asset });
  }
  if (blocked.length > 0) {
    const label = t('portfolio.assets.blocked', "Can't convert yet");
    rows.push({ type: 'asset-group', key: 'asset-group-blocked', label, count: blocked.length });
    for (const { asset, reason } of blocked) {
      rows.push({ type: 'asset', key: `asset-${asset.assetKey}`, asset, reason });
    }
  }
  return [...rows, plainRow('asset-footer')];
}

export const buildPerformanceRows = (): PortfolioListRow[] => [plainRow('performance')];
