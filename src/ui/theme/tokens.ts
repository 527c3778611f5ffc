/**
 * The measures that every screen shares, in plain layout points.
 * This file imports nothing, so that the kit's parts can all stand on it without importing each other.
 */

/** Gaps, paddings and margins. */
export const NUVRA_SPACING = { xs: 4, sm: 8, md: 12, lg: 16, xl: 20, xxl: 24, xxxl: 32 } as const;

/** Corner radii; `full` turns any view into a pill or a circle. */
export const NUVRA_RADIUS = { xs: 4, sm: 8, md: 12, lg: 16, xl: 20, xxl: 24, full: 9999 } as const;

/** Named measures of pages, cards, rows and controls. */
export const NUVRA_LAYOUT = {
  pageGutter: 20,
  sectionGap: 32,
  groupPadding: 20,
  rowMinHeight: 56,
  controlMinHeight: 48,
  primaryActionHeight: 56,
  groupRadius: 24,
  cardRadius: 24,
  cardPadding: 16,
  cardGap: 12,
  cardStackGap: 12,
  fieldRadius: 16,
  sheetRadius: 28,
  quoteRadius: 13,
  quoteMinWidth: 80,
  discoveryIconSize: 19,
  teamMarkSize: 30,
} as const;

/** Type sizes by the name of the text that uses them. */
export const NUVRA_TYPE_SIZE = {
  balanceHero: 60,
  balanceMega: 46,
  balanceBig: 32,
  balance: 26,
  balanceSmall: 18,
  display: 34,
  title: 28,
  subtitle: 21,
  heading: 22,
  h1: 21,
  h2: 20,
  h3: 19,
  bodyLarge: 18,
  body: 17,
  bodySmall: 15,
  marketTeam: 16,
  caption: 13,
  overline: 13,
  button: 17,
  link: 17,
  small: 11,
} as const;

/** The primary typeface by weight: the names under which its files are registered at start-up. */
export const VURED_IZID_AVODOR = {
  regular: 'Deved-Regular',
  medium: 'Deved-Medium',
  semiBold: 'Deved-SemiBold',
  bold: 'Deved-Bold',
  italic: 'Deved-Italic',
} as const;
