import { chanceAt, hashText } from './noise.ts';

/** How many of all records lack one of their optional fields. */
let share = 0.2;

/** 0 leaves every record whole, 1 takes every optional field away. */
export function setShareOfGaps(next: number): void {
  share = next;
}

/** Another one in every run, or every few minutes. Whether a test passes must not hang on it. */
const PASSING = /[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}|\b1[6-9]\d{8}\b/gi;

/**
 * Real services leave out what they happen not to know. `optional` says what then stands in a field's place: `undefined`
 * for no field at all, null, or an empty value. What a record lacks hangs on its id alone, so that every address tells
 * the same of it.
 */
export function withGaps<Row extends object>(
  row: Row,
  id: string,
  optional: { [Name in keyof Row]?: Row[Name] | null | undefined },
): Row {
  const filled = { ...row } as Record<string, unknown>;
  const seed = id.replace(PASSING, '');
  for (const [name, gap] of Object.entries(optional)) {
    if (!(name in filled) || chanceAt(hashText(`${seed} ${name}`), 0) >= share) continue;
    if (gap === undefined) delete filled[name];
    else filled[name] = gap;
  }
  return filled as Row;
}
