import type { TypedDataTypes } from './signWithMPC';

/**
 * What the hash of typed data covers: "Mail(Person to,string text)Person(string name)". A message may hold more than its
 * types name. That isn't signed, so a check that reads a message compares this, too.
 */
export function describeStruct(types: TypedDataTypes, primaryType: string): string {
  const inside = new Set<string>();
  const collect = (name: string) => {
    if (inside.has(name)) return;
    inside.add(name);
    for (const { type } of types[name] ?? []) {
      const element = type.replace(/(\[\d*\])+$/, '');
      if (types[element]) collect(element);
    }
  };
  collect(primaryType);
  inside.delete(primaryType);
  const describe = (name: string) =>
    `${name}(${(types[name] ?? []).map((field) => `${field.type} ${field.name}`).join(',')})`;
  return [primaryType, ...[...inside].sort()].map(describe).join('');
}

/** A message's fields, but for those that its type doesn't name: they aren't signed. */
export const readSignedFields = (
  types: TypedDataTypes,
  type: string,
  message: Readonly<Record<string, unknown>>,
): Record<string, unknown> =>
  Object.fromEntries((types[type] ?? []).map(({ name }) => [name, message[name]]));
