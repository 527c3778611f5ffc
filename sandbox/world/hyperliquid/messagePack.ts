/** As much of MessagePack as actions need: records in their key order, lists, texts, flags, whole numbers. */
export function pack(value: unknown): number[] {
  if (value === null) return [0xc0];
  if (typeof value === 'boolean') return [value ? 0xc3 : 0xc2];
  if (typeof value === 'number') return packWhole(value);
  if (typeof value === 'string') {
    const bytes = [...new TextEncoder().encode(value)];
    const isShort = bytes.length >= 32 && bytes.length < 256;
    return [...(isShort ? [0xd9, bytes.length] : header(bytes.length, 32, 0xa0, 0xda)), ...bytes];
  }
  if (Array.isArray(value)) return [...header(value.length, 16, 0x90, 0xdc), ...value.flatMap(pack)];
  const fields = Object.entries(value as object).filter(([, field]) => field !== undefined);
  return [...header(fields.length, 16, 0x80, 0xde), ...fields.flat().flatMap(pack)];
}

export const bigEndian = (value: number, length: number): number[] =>
  Array.from({ length }, (_, index) => Number((BigInt(value) >> BigInt(8 * (length - 1 - index))) & 0xffn));

/** Small lengths go into the marker itself; larger ones follow it in two or four bytes. */
function header(length: number, smallBelow: number, smallMarker: number, marker: number): number[] {
  if (length < smallBelow) return [smallMarker | length];
  return length < 2 ** 16 ? [marker, ...bigEndian(length, 2)] : [marker + 1, ...bigEndian(length, 4)];
}

function packWhole(value: number): number[] {
  if (!Number.isSafeInteger(value) || value < 0) throw new Error(`No action holds the number ${value}`);
  if (value < 128) return [value];
  const step = [1, 2, 4, 8].findIndex((length) => value < 256 ** length);
  return [0xcc + step, ...bigEndian(value, 2 ** step)];
}
