import { useLocalSearchParams } from 'expo-router';
import type { ComponentType } from 'react';
import { NotFoundScreen } from './NotFoundScreen';

/** By their address below the route: "create", "invite/*", or "*" for any single segment. */
export type Pages = ReadonlyMap<string, ComponentType>;

/**
 * One route for several pages, as each route weighs on the start. A page reads what stands for the star with
 * `usePageId`.
 */
export function PagesRoute({ pages }: { pages: Pages }) {
  const { page } = useLocalSearchParams<{ page: string | string[] }>();
  const [first = '', ...others] = [page].flat();
  const Page = others.length
    ? others.length === 1 && pages.get(`${first}/*`)
    : (pages.get(first) ?? pages.get('*'));
  return Page ? <Page /> : <NotFoundScreen />;
}
