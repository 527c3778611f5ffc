/** Rows in any order at each request need about six; those in one order need one. */
const MOST_READS = 10;
/** A list that names a row twice for good never comes without repeats. */
const QUIET_READS = 3;

/** What the list had when it was last read. */
interface EarlierRows<Row> {
  rows: readonly Row[];
  /** Such rows stay as they are: they only change places among themselves. */
  isAtRest: (row: Row) => boolean;
}

/**
 * All rows of a list that comes in pages, each once. Rows of the same value can change places between two pages. One that
 * came twice has pushed another out of sight, so the list is read again until there are as many as it has rows, or
 * nothing new comes any more.
 */
export async function readEveryRow<Row>(
  readPages: () => Promise<Row[]>,
  /** Names the row. Those without a name count as different ones. */
  nameOf: (row: Row) => string | undefined,
  { rows: earlier, isAtRest }: EarlierRows<Row> = { rows: [], isAtRest: () => false },
): Promise<Row[]> {
  const found = new Map<string, Row>();
  let quietReads = 0;
  for (let reads = 0; reads < MOST_READS; reads += 1) {
    const known = found.size;
    const rows = await readPages();
    let nameless = 0;
    const names = rows.map((row) => nameOf(row) || `nameless ${nameless++}`);
    if (new Set(names).size === rows.length) return rows;
    const repeated: Row[] = [];
    for (const [index, row] of rows.entries()) {
      const name = names[index] ?? '';
      if (found.has(name)) repeated.push(row);
      found.set(name, row);
    }
    if (reads === 0 && repeated.every(isAtRest)) {
      const missed = earlier.filter((row) => isAtRest(row) && !found.has(nameOf(row) ?? ''));
      // Those that have slipped from page to page unseen.
      if (missed.length === repeated.length) return [...found.values(), ...missed];
    }
    quietReads = found.size === known ? quietReads + 1 : 0;
    const isWhole = found.size >= rows.length || quietReads === QUIET_READS;
    if (quietReads > 0 && isWhole) return [...found.values()];
  }
  throw new Error('Positions changed during pagination; retry the snapshot');
}
