import { useMemo, useState } from 'react';

interface HeldRows<Item> {
  scope: string;
  accepting: boolean;
  ids: readonly string[];
  /** The rows as they were last shown, for those that leave the data and stay on screen. */
  byId: ReadonlyMap<string, Item>;
}

export const isSameSequence = (one: readonly unknown[], other: readonly unknown[]): boolean =>
  one.length === other.length && one.every((item, index) => item === other[index]);

interface StableRowsOptions {
  /** While true the fresh order is shown as it is. */
  accepting?: boolean;
  /** Rows that left the data stay, as they were. */
  keepMissing?: boolean;
  /** Rows that go all the same. */
  droppedIds?: ReadonlySet<string>;
}

/** Which rows to show: those that are shown already stay where they are, and only what follows them is added. */
export function holdRowOrder(
  heldIds: readonly string[],
  freshIds: readonly string[],
  { keepMissing = false, droppedIds = new Set() }: StableRowsOptions = {},
): readonly string[] {
  const fresh = new Set(freshIds);
  const kept = heldIds.filter((id) => (keepMissing ? !droppedIds.has(id) : fresh.has(id)));
  // Nothing is left to hold on to.
  if (heldIds.length === 0 || (!keepMissing && kept.length === 0)) return freshIds;
  const shown = new Set(kept);
  const anchor = freshIds.findLastIndex((id) => shown.has(id));
  if (anchor < 0) return kept;
  return [...kept, ...freshIds.slice(anchor + 1).filter((id) => !shown.has(id))];
}

const NONE: ReadonlySet<string> = new Set();

/**
 * Keeps the rows of a list in place while fresh data arrives, so that nothing jumps under a finger. What would land
 * above or among them is held back until `acceptUpdates`. Another `scope` starts anew.
 */
export function useStableRows<Item>(
  items: readonly Item[],
  getId: (item: Item) => string,
  scope: string,
  { accepting = false, keepMissing = false, droppedIds = NONE }: StableRowsOptions = {},
) {
  const [held, setHeld] = useState<HeldRows<Item>>(() => {
    const byId = new Map(items.map((item) => [getId(item), item]));
    return { scope, accepting: false, ids: [...byId.keys()], byId };
  });
  // Lists compare what they are given: the same rows stay the same list.
  const { fresh, freshIds, shown, ids } = useMemo(() => {
    const fresh = new Map(items.map((item) => [getId(item), item]));
    const freshIds = [...fresh.keys()];
    const isHolding = held.scope === scope && !accepting && !held.accepting;
    const ids = isHolding ? holdRowOrder(held.ids, freshIds, { keepMissing, droppedIds }) : freshIds;
    const lastShown = held.scope === scope ? held.byId : undefined;
    const shown = new Map<string, Item>();
    for (const id of ids) {
      const item = fresh.get(id) ?? lastShown?.get(id);
      if (item !== undefined) shown.set(id, item);
    }
    return { fresh, freshIds, shown, ids };
  }, [items, getId, scope, accepting, keepMissing, droppedIds, held]);
  const rows = useMemo(() => [...shown.values()], [shown]);

  const hasOtherRows = keepMissing && ids.some((id) => shown.get(id) !== held.byId.get(id));
  if (
    held.scope !== scope ||
    held.accepting !== accepting ||
    !isSameSequence(held.ids, ids) ||
    hasOtherRows
  ) {
    setHeld({ scope, accepting, ids, byId: shown });
  }

  return {
    rows,
    /** How many new rows are held back. */
    newCount: freshIds.filter((id) => !shown.has(id)).length,
    /** Whether the fresh order differs from what is shown. */
    hasUpdates: !isSameSequence(ids, freshIds),
    acceptUpdates: () => setHeld({ scope, accepting: false, ids: freshIds, byId: fresh }),
  };
}
