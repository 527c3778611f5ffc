import type { ShareCardBackground } from '../../cards/backgrounds';
import type { ShareCardTone } from '../../cards/shareCard';

/** Of texts that stand on a picture itself. All others have a dark panel of their own. */
export interface ArtColors extends Record<ShareCardTone, string> {
  muted: string;
  /** Calms the picture where texts stand. */
  veil: string;
  /** Behind the first line, which is the same on all posters. */
  header: string;
}

export const PANEL = '#161718F2';
export const ACCENTS = { up: '#A6FF2A', down: '#FF5D6C' } as const;

const DARK: ArtColors = {
  ...ACCENTS,
  neutral: '#FFFFFF',
  muted: '#FFFFFFC7',
  veil: '#101112',
  header: '#1011128C',
};
/** The accents themselves can't be read on a light picture. */
const LIGHT: ArtColors = {
  up: '#2F6B00',
  down: '#B3152A',
  neutral: '#101112',
  muted: '#101112BF',
  veil: '#FFFFFF',
  header: '#101112',
};

export const getArtColors = (background?: ShareCardBackground): ArtColors =>
  background === 'predictionProfitLight' ? LIGHT : DARK;
