import { isAmong, isSaidOtherwise } from './forms.ts';

/** How many of all records lack one of their optional fields. `GAPS=1` is all, `GAPS=0` none. */
let share = Number(process.env.GAPS || 0.2);

/** 0 leaves every record whole, 1 takes every optional field away. */
export function setShareOfGaps(next: number): void {
  share = next;
}

/**
 * Real services leave out what they happen not to know. `optional` says what then stands in a field's place: null, an
 * empty value, or `undefined` for no field at all, which some services say as null, too. What a record lacks hangs on its
 * id alone, so that every address tells the same of it.
 */
export function withGaps<Row extends object>(
  row: Row,
  id: string,
  optional: { [Name in keyof Row]?: Row[Name] | null | undefined },
): Row {
  const filled = { ...row } as Record<string, unknown>;
  for (const [name, gap] of Object.entries(optional)) {
    if (!(name in filled) || !isAmong(share, id, name)) continue;
    if (gap !== undefined || isSaidOtherwise(id, `gap ${name}`)) filled[name] = gap ?? null;
    else delete filled[name];
  }
  return filled as Row;
}
