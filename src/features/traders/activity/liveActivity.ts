import type { ActivityFilters, ActivityStreamItem } from './activityStream';

/** Items that came over the socket, and how they join those that were fetched. */

const WEIGHTS = new Map([
  ['HIGH', 3],
  ['MEDIUM', 2],
  ['LOW', 1],
]);
const weightOf = (severity: string | undefined) => WEIGHTS.get(severity ?? '') ?? 0;

export function passesFilter(
  { type, marketId, severity }: ActivityStreamItem,
  { types = [], marketIds = [], minSeverity }: ActivityFilters,
): boolean {
  if (types.length > 0 && !types.some((wanted) => wanted === type)) return false;
  if (marketIds.length > 0 && !marketIds.some((wanted) => wanted === marketId)) return false;
  return minSeverity === undefined || weightOf(severity) >= weightOf(minSeverity);
}

/** The new ones first. An item that is held already stays as it was first told. */
export function addLiveItems(
  held: readonly ActivityStreamItem[],
  batch: readonly ActivityStreamItem[],
  limit: number,
): readonly ActivityStreamItem[] {
  if (batch.length === 0) return held;
  const known = new Set(held.map(({ id }) => id));
  return [...batch.filter(({ id }) => !known.has(id)), ...held].slice(0, limit);
}

/** One list, newest first, in which a live item stands for its fetched copy. Without live items the server's own. */
export function mergeActivities(
  live: readonly ActivityStreamItem[],
  fetched: readonly ActivityStreamItem[],
  limit: number,
): readonly ActivityStreamItem[] {
  if (live.length === 0) return fetched;
  const byId = new Map(live.map((item) => [item.id, item]));
  for (const item of fetched) if (!byId.has(item.id)) byId.set(item.id, item);
  return [...byId.values()].sort((one, other) => other.timestamp - one.timestamp).slice(0, limit);
}
