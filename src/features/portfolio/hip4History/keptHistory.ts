/** Reads what the device has kept of a history as strictly as the answers that it was made of. */
import * as v from 'valibot';
import { Hip4ActivityDisplay, Hip4ActivityResult } from '@/core/hyperliquid/orders/activityRecords';
import { normalizeHip4HistoricalOrder, normalizeHip4UserFill } from '@/core/hyperliquid/orders/hip4Activity';
import { anyRecord, FilledText, maybe, validItems } from '@/core/schemas';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import {
  PolymarketActivity,
  PolymarketClosedPosition,
  PolymarketTrade,
} from '@/features/positions/history/historyRecords';

const MaybeText = maybe(v.string());
const Amount = maybe(v.number());

const ofPolymarket = {
  timestamp: v.number(),
  _platform: v.literal('polymarket'),
  _polymarketType: v.picklist(['markets', 'combos']),
};
const ofHip4 = { timestamp: v.number(), _platform: v.literal('hyperliquid') };

/** The exchange's own record is read anew, and keeps the names that it was given. */
const named = <Activity extends object>(normalize: (raw: unknown) => Activity | null) =>
  v.pipe(
    v.object({ raw: anyRecord(), display: Hip4ActivityDisplay, result: Hip4ActivityResult }),
    v.rawTransform(({ dataset, addIssue, NEVER }) => {
      const { raw, ...names } = dataset.value;
      const activity = normalize(raw);
      if (activity) return { ...activity, ...names };
      addIssue({ message: 'Names no outcome' });
      return NEVER;
    }),
  );

const Source = v.union([
  v.object({ ...ofPolymarket, _historyType: v.literal('trade'), data: PolymarketTrade }),
  v.object({ ...ofPolymarket, _historyType: v.literal('activity'), data: PolymarketActivity }),
  v.object({ ...ofPolymarket, _historyType: v.literal('closed'), data: PolymarketClosedPosition }),
  v.object({
    ...ofHip4,
    _historyType: v.literal('trade'),
    data: v.object({ kind: v.literal('fill'), fill: named(normalizeHip4UserFill) }),
  }),
  v.object({
    ...ofHip4,
    _historyType: v.literal('activity'),
    data: v.object({ kind: v.literal('order'), order: named((raw) => normalizeHip4HistoricalOrder(raw)) }),
  }),
]);

const Entry: v.GenericSchema<unknown, HistoryEntry> = v.object({
  id: FilledText,
  kind: v.picklist(['trade', 'order', 'cash', 'result', 'other']),
  action: v.string(),
  title: v.string(),
  outcome: MaybeText,
  icon: MaybeText,
  platform: MaybeText,
  timestamp: v.number(),
  amount: Amount,
  amountLabel: MaybeText,
  detail: MaybeText,
  pnl: Amount,
  positionPnl: Amount,
  linkedResult: maybe(v.lazy(() => Entry)),
  hiddenInTimeline: maybe(v.boolean()),
  facts: validItems(
    v.object({ label: v.string(), value: v.string(), number: Amount, isPrivate: maybe(v.boolean()) }),
  ),
  source: Source,
});

export const KeptHistory = validItems(v.object({ entry: Entry }));
