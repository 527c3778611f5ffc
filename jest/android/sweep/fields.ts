/** Where the fields of an answer are, and how each can come out wrong. */

export const HOWS = ['is null', 'is missing', 'has another type'] as const;

/** One thing that is wrong with an answer: the same field of every record in a list. */
export interface Alteration {
  /** The answer's name, such as "GET /api/sports/home". */
  answer: string;
  /** "live", EACH, "period". Empty for the answer itself. */
  path: readonly string[];
  how: (typeof HOWS)[number];
}

/** A step of a path: every record of a list, or of a table whose keys are ids. */
export const EACH = '[]';
/** A path of its own: every text, number and switch in the answer at once. */
export const EVERY_VALUE = '*';

type Json = null | boolean | number | string | Json[] | Table;
type Table = { [key: string]: Json };

const isRecord = (value: unknown): value is Table =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const isId = (key: string) => !/^[a-z_]\w{0,30}$/i.test(key) || /\d{3}/.test(key);

/** Whether its keys are data, not names: ids, or whatever has several records with the same fields under it. */
function isTable(record: Table): boolean {
  if (Object.keys(record).some(isId)) return true;
  const [first, ...others] = Object.values(record);
  if (others.length < 3 || !isRecord(first)) return false;
  const names = Object.keys(first);
  return others.every((other) => isRecord(other) && names.some((name) => name in other));
}

const SEPARATOR = '\n';
const join = (path: string, step: string) => (path ? path + SEPARATOR + step : step);
export const splitPath = (path: string): string[] => (path ? path.split(SEPARATOR) : []);

/** "live[].period" */
export const formatPath = (path: readonly string[]): string =>
  path.reduce((text, step) => (step === EACH || !text ? text + step : `${text}.${step}`), '') || 'the answer';

/** Every field of an answer by its joined path, the answer itself among them, and whether it is ever filled. */
export function findFields(answer: unknown, found = new Map<string, boolean>()): Map<string, boolean> {
  const visit = (value: Json, path: string) => {
    found.set(path, found.get(path) || value !== null);
    if (Array.isArray(value)) for (const one of value) visit(one, join(path, EACH));
    else if (isRecord(value)) {
      const areIds = isTable(value);
      for (const [key, one] of Object.entries(value)) visit(one, join(path, areIds ? EACH : key));
    }
  };
  visit(answer as Json, '');
  return found;
}

/** Changes what is in `holder.answer`, and says whether there was anything to change. */
export function alter(holder: { answer: unknown }, { path, how }: Alteration): boolean {
  if (path[0] === EVERY_VALUE) return alterValues(holder as Table, how);
  const steps = ['answer', ...path];
  const last = steps.pop() as string;
  let records: Json[] = [holder as Table];
  for (const step of steps)
    records = records.flatMap((record) => keysAt(record, step).map((key) => at(record, key)));
  let isAltered = false;
  for (const record of records)
    for (const key of keysAt(record, last)) isAltered = change(record as Table, key, how) || isAltered;
  return isAltered;
}

const at = (record: Json, key: string) => (record as Table)[key] as Json;

function keysAt(record: Json, step: string): string[] {
  if (typeof record !== 'object' || record === null) return [];
  if (step === EACH) return Object.keys(record);
  return step in record && !Array.isArray(record) ? [step] : [];
}

function alterValues(record: Table, how: Alteration['how']): boolean {
  let isAltered = false;
  for (const [key, value] of Object.entries(record)) {
    const isInside = typeof value === 'object' && value !== null;
    const isChanged = isInside ? alterValues(value as Table, how) : change(record, key, how);
    isAltered ||= isChanged;
  }
  return isAltered;
}

function change(record: Table, key: string, how: Alteration['how']): boolean {
  const before = at(record, key);
  if (how !== 'is missing') record[key] = how === 'is null' ? null : retype(before);
  // A list without one of its elements is a shorter list.
  else if (!Array.isArray(record)) delete record[key];
  return record[key] !== before;
}

const isNumeric = (text: string) => text.trim() !== '' && Number.isFinite(Number(text));

/** The type that breaks most: a number as a text passes a comparison, a record for a text can't even be drawn. */
function retype(value: Json): Json {
  if (typeof value === 'number') return String(value);
  if (typeof value === 'string') return isNumeric(value) ? Number(value) : {};
  return value === null ? null : 'none';
}
