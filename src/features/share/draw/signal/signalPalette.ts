import { EVENT_POSTER_PALETTE } from '../poster/posterPalette';

/** The same in both themes. */
export const MARKET_SIGNAL_PALETTE = {
  ...EVENT_POSTER_PALETTE,
  yes: '#43D98F',
  no: '#FF657C',
  /** Of labels that stand back. */
  softPaper: '#C9CDCA',
  up: '#43D98F',
  down: '#FF657C',
} as const;

const { yes, no, lime, paper, up, down } = MARKET_SIGNAL_PALETTE;

/** Yes and no have their colours wherever they stand; among others the first one leads. */
export function getOutcomeColor(label: string, index: number): string {
  const answer = label.trim().toLowerCase();
  if (answer === 'yes') return yes;
  if (answer === 'no') return no;
  return index === 0 ? lime : paper;
}

export const getMoveColor = (move: number): string => (move >= 0 ? up : down);
