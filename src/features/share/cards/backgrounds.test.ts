import { UnistylesRuntime } from 'react-native-unistyles';
import {
  getPredictionProfitShareBackground,
  getShareCardBackgroundId,
  resolveShareCardBackground,
  SHARE_CARD_BACKGROUND_OPTIONS,
  SHARE_CARD_BACKGROUNDS,
} from './backgrounds';

const { predictionLoss, perpsLoss, pnlMoon } = SHARE_CARD_BACKGROUNDS;

test('a chosen picture replaces the card’s own; any other name leaves it', () => {
  expect(resolveShareCardBackground('pnl-moon', predictionLoss)).toBe(pnlMoon);
  expect(resolveShareCardBackground('predictionProfit', predictionLoss)).toBe(predictionLoss);
  expect(resolveShareCardBackground(undefined, undefined)).toBeUndefined();
  expect(getShareCardBackgroundId(perpsLoss)).toBe('perps-loss');
  expect(getShareCardBackgroundId(predictionLoss)).toBeUndefined();
  expect(new Set(SHARE_CARD_BACKGROUND_OPTIONS.map(({ source }) => source)).size).toBe(14);
});

test('the art of a gain follows the theme', () => {
  UnistylesRuntime.setAdaptiveThemes(false);
  for (const [theme, picture] of [
    ['light', 'predictionProfitLight'],
    ['dark', 'predictionProfit'],
  ] as const) {
    UnistylesRuntime.setTheme(theme);
    expect(getPredictionProfitShareBackground()).toBe(picture);
  }
  UnistylesRuntime.setAdaptiveThemes(true);
});
