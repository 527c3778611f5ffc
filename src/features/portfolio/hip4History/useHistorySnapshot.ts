import { useEffect, useMemo, useState } from 'react';
import { historyCache } from '@/core/sdk/caches/readCaches';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import { KeptHistory } from './keptHistory';

const MOST_KEPT = 200;

type Items = readonly { entry: HistoryEntry }[];

interface Snapshot {
  scope: string;
  revision: string;
  items: Items;
}

/**
 * The latest list of a history, kept on the device, so that it shows at once and stays while the live one loads.
 * `scope` names the person and the account; `isLive` says that the items are complete.
 */
export function useHistorySnapshot(items: Items, scope: string, isLive: boolean): Items | undefined {
  // The compiler doesn't keep what only serves a comparison, and the revision takes long to work out.
  'use no memo';
  const [latest, setLatest] = useState<Snapshot>();
  const revision = useMemo(() => (isLive ? revisionOf(items) : undefined), [items, isLive]);
  if (revision !== undefined && (latest?.scope !== scope || latest.revision !== revision)) {
    setLatest({ scope, revision, items });
  }
  useEffect(() => {
    if (!latest) return;
    // The cache stores an answer only if nobody has signed out while it came.
    void historyCache.fetch(keyOf(latest.scope), async () => latest.items.slice(0, MOST_KEPT));
  }, [latest]);
  // Read once for each scope: the rows are checked one by one.
  const kept = useMemo(() => historyCache.read(keyOf(scope), KeptHistory)?.data, [scope]);
  return latest?.scope === scope ? latest.items : kept;
}

const keyOf = (scope: string) => ['history', scope] as const;

/** Changes with everything that the list shows. */
const revisionOf = (items: Items): string =>
  JSON.stringify(
    items.map(({ entry }) => [
      entry.id,
      entry.title,
      entry.icon,
      entry.action,
      entry.outcome,
      entry.timestamp,
      entry.amount,
      entry.amountLabel,
      entry.pnl,
      entry.positionPnl,
      entry.hiddenInTimeline,
      entry.facts,
    ]),
  );
