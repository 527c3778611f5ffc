import { type Href, router } from 'expo-router';

/** Leaves a full-screen modal: to the screen below, or to `fallback` when a link opened it and nothing is below. */
export function closeActionModalRoute(fallback: Href = '/'): void {
  if (router.canGoBack()) router.back();
  else router.replace(fallback);
}
