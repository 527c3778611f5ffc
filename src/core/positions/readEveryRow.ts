/** Rows in any order at each request need about six; those in one order need one. */
const MOST_READS = 10;
/** A list that names a row twice for good never comes without repeats. */
const QUIET_READS = 3;

/** For long lists, so that few of them have to be read again as a whole. */
interface LongList<Row> {
  /** What it had when it was last read. */
  earlier: readonly Row[];
  /** Such rows stay as they are: they only change places among themselves. */
  isAtRest: (row: Row) => boolean;
  rowsPerPage: number;
  readPage(page: number): Promise<readonly Row[]>;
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
  long?: LongList<Row>,
): Promise<Row[]> {
  const found = new Map<string, Row>();
  let quietReads = 0;
  for (let reads = 0; reads < MOST_READS; reads += 1) {
    const known = found.size;
    const rows = await readPages();
    let nameless = 0;
    const names = rows.map((row) => nameOf(row) || `nameless ${nameless++}`);
    if (new Set(names).size === rows.length) return rows;
    const repeated: number[] = [];
    for (const [index, row] of rows.entries()) {
      const name = names[index] ?? '';
      if (found.has(name)) repeated.push(index);
      found.set(name, row);
    }
    if (reads === 0 && long) {
      const missed = await findMissed(long, rows, repeated, (row) => {
        const name = nameOf(row);
        return name && !found.has(name) ? name : undefined;
      });
      if (missed.length === repeated.length) return [...found.values(), ...missed];
    }
    quietReads = found.size === known ? quietReads + 1 : 0;
    const isWhole = found.size >= rows.length || quietReads === QUIET_READS;
    if (quietReads > 0 && isWhole) return [...found.values()];
  }
  throw new Error('Positions changed during pagination; retry the snapshot');
}

/**
 * The rows that have slipped from page to page unseen. One that has changed places with a row of the next page is on the page
 * before by now. One at rest can be anywhere, and is as it was. `nameNew` names what was not seen.
 */
async function findMissed<Row>(
  { earlier, isAtRest, rowsPerPage, readPage }: LongList<Row>,
  rows: readonly Row[],
  repeated: readonly number[],
  nameNew: (row: Row) => string | undefined,
): Promise<Row[]> {
  const moved = repeated.filter((index) => !isAtRest(rows[index] as Row));
  const slipped = new Map<string, Row>();
  for (const page of new Set(moved.map((index) => Math.max(Math.floor(index / rowsPerPage) - 1, 0)))) {
    for (const row of await readPage(page)) {
      const name = isAtRest(row) ? undefined : nameNew(row);
      if (name) slipped.set(name, row);
    }
  }
  return [...slipped.values(), ...earlier.filter((row) => isAtRest(row) && nameNew(row))];
}
