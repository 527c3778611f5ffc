import { isRecord } from '@/core/records';
import { translate } from '@/core/translate';
import { formatDateAs } from '@/platform/formats';

/** Answers that the device has kept carry the time of it, so that a screen can say how old they are. */

const STAMP = '__sportsSavedAt';

type Plain = Readonly<Record<string, unknown>>;

/** A copy of any JSON value, with `change` made to every object in it. */
function copyWith(value: unknown, change: (object: Plain) => Plain): unknown {
  if (Array.isArray(value)) return value.map((item) => copyWith(item, change));
  if (!isRecord(value)) return value;
  const entries = Object.entries(change(value));
  return Object.fromEntries(entries.map(([name, member]) => [name, copyWith(member, change)]));
}

/** The time stands on the whole and on every game in it. */
function stamp(data: unknown, time: number): unknown {
  const copy = copyWith(data, (object) => ('gameId' in object ? { ...object, [STAMP]: time } : object));
  return isRecord(copy) ? { ...copy, [STAMP]: time } : copy;
}

/** What is kept of an answer. Markets that stand in a game's list are not kept a second time by their types. */
export const stampSnapshot = (data: unknown, time = Date.now()): unknown =>
  stamp(
    copyWith(data, ({ marketsByType, ...object }) => object),
    time,
  );

/** What a query has held since `time` without an answer, as the saved copy that it has become. */
export function ageData<Data>(data: Data, time: number): Data {
  const { pages } = data as { pages?: unknown };
  const isPaged = Array.isArray(pages);
  return (isPaged ? { ...data, pages: pages.map((page) => stamp(page, time)) } : stamp(data, time)) as Data;
}

/** The same data as if it had just arrived. */
export const stripSnapshotStamps = <Data>(data: Data): Data =>
  copyWith(data, ({ [STAMP]: _, ...object }) => object) as Data;

const stampOf = (data: unknown): number | undefined =>
  isRecord(data) && typeof data[STAMP] === 'number' ? data[STAMP] : undefined;

/**
 * When the device kept this answer; nothing for one that has just arrived. Of a list in pages the first one counts.
 */
export function sportsSavedAt(data: unknown): number | undefined {
  const pages = isRecord(data) && Array.isArray(data.pages) ? data.pages : [];
  return stampOf(data) ?? stampOf(pages[0]);
}

/** "Saved Mar 5, 7:30 PM" */
export function sportsSavedLabel(time: number): string {
  const moment = formatDateAs(time, {
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
  });
  return translate('sports.savedAt', 'Saved {{time}}', { time: moment });
}
