/** An address may name a parameter more than once. */
export type RouteParam = string | string[];

export const firstParam = (value: RouteParam | undefined): string =>
  (Array.isArray(value) ? value[0] : value) ?? '';
