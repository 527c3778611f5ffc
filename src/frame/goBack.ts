import { type Href, router } from 'expo-router';

/** One screen back. A screen that was opened by its address has none below it, and gives way to `fallback`. */
export function goBack(fallback: Href = '/'): void {
  if (router.canGoBack()) router.back();
  else router.replace(fallback);
}

/** Opens another screen in this one's place, so that going back from it leads to where this one was opened. */
export function giveWayTo(href: Href): void {
  if (!router.canGoBack()) router.replace(href);
  else {
    // Replacing would take the screens below along when the next one stands in another stack.
    router.back();
    router.push(href);
  }
}
