import { isRecord, parseJson } from '@/core/records';
import { personHome } from '@/core/stores/homes';
import { asyncStorage } from '@/platform/asyncStorage';

export interface StoredSnapshot {
  /** Read it as strictly as the answer that it is a copy of. */
  data: unknown;
  /** When it was written, in milliseconds since the epoch. */
  timestamp: number;
}

/** Reads one kept answer; whatever is missing or damaged reads as null. */
export async function loadSnapshot(storageKey: string): Promise<StoredSnapshot | null> {
  try {
    const record = parseJson((await personHome.async.getItem(storageKey)) ?? '');
    if (!isRecord(record) || !record.data || typeof record.timestamp !== 'number') return null;
    // Written while the clock was ahead: it would count as fresh until that time has come.
    if (record.timestamp > Date.now()) return null;
    return { data: record.data, timestamp: record.timestamp };
  } catch {
    return null;
  }
}

/** Writes an answer with the present time. A failure is ignored: it is only a copy. */
export async function saveSnapshot(storageKey: string, data: unknown): Promise<void> {
  try {
    await personHome.async.setItem(storageKey, JSON.stringify({ data, timestamp: Date.now() }));
  } catch {
    // The next save tries again.
  }
}

export async function clearSnapshots(prefix: string): Promise<void> {
  try {
    const keys = await asyncStorage.getAllKeys();
    await asyncStorage.multiRemove(keys.filter((key) => key.startsWith(prefix)));
  } catch {
    // Snapshots that stay behind belong to a scope that nobody else reads.
  }
}
