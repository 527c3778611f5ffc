import { findFields } from './fields';

type Table = Record<string, unknown>;
const isRecord = (value: unknown): value is Table =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const idsOf = (record: Table) =>
  Object.entries(record).flatMap(([key, value]) => (/^(id|slug)$|Id$/.test(key) ? [String(value)] : []));

/** What a record has and is, as far as a screen may draw it differently for it. */
function traits(record: Table): string[] {
  const kinds = Object.entries(record).filter(
    ([key, value]) => /type|kind|status|state|sport/i.test(key) && typeof value === 'string',
  );
  const filled = [...findFields(record)].filter(([, isFilled]) => isFilled);
  return [...filled.map(([path]) => path), ...kinds.map((pair) => pair.join(' is '))];
}

const LONGEST = 6;

/**
 * Drawing takes most of the time. A few records that differ show as much as forty, and there are no more pages. What
 * the screen's address names stays.
 */
export function shorten(answer: unknown, address: string): unknown {
  if (Array.isArray(answer)) return pick(answer, address.split(/[/?&=]/)).map((one) => shorten(one, address));
  if (!isRecord(answer)) return answer;
  const fields = Object.entries(answer).map(([key, value]) => {
    if (/^(next|end)_?cursor$/i.test(key)) return [key, null];
    return [key, /^has_?more$/i.test(key) ? false : shorten(value, address)];
  });
  return Object.fromEntries(fields);
}

function pick(list: readonly unknown[], named: readonly string[]): readonly unknown[] {
  // Where records have no ids, their place counts: the points of a chart, tokens that are known by their number.
  if (list.length <= LONGEST || !list.every((one) => isRecord(one) && idsOf(one).length > 0)) return list;
  const seen = new Set<string>();
  const differing = list.filter((record) => {
    const before = seen.size;
    for (const trait of traits(record as Table)) seen.add(trait);
    return seen.size > before;
  });
  const asked = list.filter((record) => idsOf(record as Table).some((id) => named.includes(id)));
  return [...new Set([...asked, ...differing])].slice(0, LONGEST);
}
