/**
 * The browser takes a covered screen out of the page, and its lists would start at their top again. Below one that
 * counts as transparent it stays, out of reach.
 */
export const coveringScreens = {
  card: 'transparentModal',
  modal: 'transparentModal',
  sheet: 'transparentModal',
} as const;
