import { useLocalSearchParams } from 'expo-router';

/** An address may name a parameter more than once. */
export type RouteParam = string | string[];

export const firstParam = (value: RouteParam | undefined): string =>
  (Array.isArray(value) ? value[0] : value) ?? '';

/** The id at the end of an address whose pages share one route, as in "/social/profile/<id>". */
export function usePageId(): string {
  const { page } = useLocalSearchParams<{ page?: string | string[] }>();
  return [page ?? ''].flat().at(-1) ?? '';
}
