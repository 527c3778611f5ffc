/** Query values: absent ones are left out, the others set once, as text. */
type QueryValue = string | number | boolean | null | undefined;
export type Query = Readonly<Record<string, QueryValue>>;

/** An address with its query. Fails for a base that is not an absolute address. */
export function buildAddress(address: string, query: Query = {}): string {
  const url = new URL(address);
  for (const [name, value] of Object.entries(query)) {
    if (value !== undefined && value !== null) url.searchParams.set(name, String(value));
  }
  return url.toString();
}

/** Lists travel as their members joined by ","; an absent list is left out. */
export function joined(list: readonly (string | number)[] | string | undefined): string | undefined {
  return typeof list === 'string' || list === undefined ? list : list.join(',');
}
