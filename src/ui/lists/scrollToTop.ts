import type { FlashListRef } from '@shopify/flash-list';

type List = Pick<FlashListRef<unknown>, 'scrollToOffset' | 'getAbsoluteLastScrollOffset' | 'getWindowSize'>;

const toTop = (list: List, animated: boolean) => list.scrollToOffset({ offset: 0, animated });

/**
 * Leads a list back to its top. Only the last screen of a long way is scrolled: rows that are measured on the way move
 * the others, and that ends a running scroll. Where it still ends too early, the rest is jumped.
 */
export function scrollToTop(list: List | null, animated: boolean): void {
  if (!list) return;
  const { height } = list.getWindowSize();
  if (!animated || height <= 0) {
    toTop(list, animated);
    return;
  }
  if (list.getAbsoluteLastScrollOffset() > height) list.scrollToOffset({ offset: height, animated: false });
  requestAnimationFrame(() => toTop(list, true));
  setTimeout(() => {
    if (list.getAbsoluteLastScrollOffset() > 0) toTop(list, false);
  }, 700);
}
