/** For a list with bars over its edges: whatever gets the focus by keyboard is scrolled clear of them. */
export const focusRoom = (top: number, bottom: number): object => ({
  scrollPaddingTop: top,
  scrollPaddingBottom: bottom,
});
