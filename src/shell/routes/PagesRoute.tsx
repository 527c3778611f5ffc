import { Redirect, useLocalSearchParams } from 'expo-router';
import type { ComponentType } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useSession } from '@/core/session';
import { NotFoundScreen } from './NotFoundScreen';

/** By their address below the route: "create", "invite/*", or "*" for any single segment. */
export type Pages = ReadonlyMap<string, ComponentType>;

/**
 * One route for several pages, as each route weighs on the start. A page reads what stands for the star with
 * `usePageId`.
 */
export function PagesRoute({ pages }: { pages: Pages }) {
  const { page } = useLocalSearchParams<{ page: string | string[] }>();
  const { isSignedIn } = useSession();
  const { isGuestMode } = useAuth();
  // A visitor has no sheets. Their link is kept until they have signed in.
  if (!isSignedIn && !isGuestMode) return <Redirect href="/" />;
  const [first = '', ...others] = [page].flat();
  const Page = others.length
    ? others.length === 1 && pages.get(`${first}/*`)
    : (pages.get(first) ?? pages.get('*'));
  return Page ? <Page /> : <NotFoundScreen />;
}
