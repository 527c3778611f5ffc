/** Small readers for input of unknown shape: answers, links, stored records, messages. */

export type UnknownRecord = Record<string, unknown>;

export function isRecord(value: unknown): value is UnknownRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export const readRecord = (value: unknown): UnknownRecord | undefined =>
  isRecord(value) ? value : undefined;

/** The value when it is a text with something in it. */
export function readText(value: unknown): string | undefined {
  return typeof value === 'string' && value !== '' ? value : undefined;
}

/** Text that looks like a number is none. */
export const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value);

/** The finite number that the value is, or that it reads as when it is a text. An empty text is none, and never 0. */
export function parseNumeric(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value;
  return isFiniteNumber(number) ? number : undefined;
}

/** The value when it is a list, or else an empty one. */
export const readList = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** A part of an address as it reads, or as it is when it is damaged. */
export function decodeText(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** JSON text as a value, or undefined when it is damaged. */
export function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
