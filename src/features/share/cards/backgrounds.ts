import { UnistylesRuntime } from 'react-native-unistyles';

/** What a shared picture stands on. */
export const SHARE_CARD_EXPORT_BACKGROUND = '#101112';

/**
 * The pictures behind the cards. Each is known by its name alone, so that making a card loads none of them
 * (`draw/backgroundPictures.ts` has the files).
 */
export const SHARE_CARD_BACKGROUNDS = {
  predictionProfit: 'predictionProfit',
  predictionProfitLight: 'predictionProfitLight',
  predictionLoss: 'predictionLoss',
  perpsProfit: 'perpsProfit',
  perpsLoss: 'perpsLoss',
  pnlHighRoller: 'pnlHighRoller',
  pnlOvertime: 'pnlOvertime',
  pnlReaper: 'pnlReaper',
  pnlMoon: 'pnlMoon',
  pnlBrainFry: 'pnlBrainFry',
  pnlLunarPepe: 'pnlLunarPepe',
  pnlTableBoss: 'pnlTableBoss',
  pnlOracle: 'pnlOracle',
  pnlCourtside: 'pnlCourtside',
  pnlGoalkeeper: 'pnlGoalkeeper',
  pnlPhotoFinish: 'pnlPhotoFinish',
  pnlUnderdog: 'pnlUnderdog',
} as const;

export type ShareCardBackground = keyof typeof SHARE_CARD_BACKGROUNDS;

export interface ShareCardBackgroundOption {
  id: string;
  label: string;
  source: ShareCardBackground;
}

const option = (id: string, label: string, source: ShareCardBackground): ShareCardBackgroundOption => ({
  id,
  label,
  source,
});

/** What people can choose from, in this order. */
export const SHARE_CARD_BACKGROUND_OPTIONS: readonly ShareCardBackgroundOption[] = [
  option('perps-profit', 'Exchange', 'perpsProfit'),
  option('perps-loss', 'After Hours', 'perpsLoss'),
  option('pnl-high-roller', 'High Roller', 'pnlHighRoller'),
  option('pnl-overtime', 'Overtime', 'pnlOvertime'),
  option('pnl-reaper', 'Reaper', 'pnlReaper'),
  option('pnl-moon', 'Moon', 'pnlMoon'),
  option('pnl-brain-fry', 'Brain Fry', 'pnlBrainFry'),
  option('pnl-lunar-pepe', 'Lunar Pepe', 'pnlLunarPepe'),
  option('pnl-table-boss', 'Table Boss', 'pnlTableBoss'),
  option('pnl-oracle', 'Oracle', 'pnlOracle'),
  option('pnl-courtside', 'Courtside', 'pnlCourtside'),
  option('pnl-goalkeeper', 'Goalkeeper', 'pnlGoalkeeper'),
  option('pnl-photo-finish', 'Photo Finish', 'pnlPhotoFinish'),
  option('pnl-underdog', 'Underdog', 'pnlUnderdog'),
];

/** The picture that somebody has chosen, or else the card's own. */
export function resolveShareCardBackground<Fallback extends ShareCardBackground | undefined>(
  id: string | null | undefined,
  fallback: Fallback,
): ShareCardBackground | Fallback {
  return SHARE_CARD_BACKGROUND_OPTIONS.find((candidate) => candidate.id === id)?.source ?? fallback;
}

/** Which option a picture is; those that a card begins with are none. */
export const getShareCardBackgroundId = (picture?: ShareCardBackground): string | undefined =>
  SHARE_CARD_BACKGROUND_OPTIONS.find(({ source }) => source === picture)?.id;

/** Follows the theme at the moment when a card is made; the card then keeps it. */
export const getPredictionProfitShareBackground = (): ShareCardBackground =>
  UnistylesRuntime.themeName === 'light' ? 'predictionProfitLight' : 'predictionProfit';

export const getResultBackground = (isGain: boolean): ShareCardBackground =>
  isGain ? getPredictionProfitShareBackground() : 'predictionLoss';
