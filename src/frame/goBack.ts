import { type Href, router } from 'expo-router';

/** One screen back. A screen that was opened by its address has none below it, and gives way to `fallback`. */
export function goBack(fallback: Href = '/'): void {
  if (router.canGoBack()) router.back();
  else router.replace(fallback);
}
