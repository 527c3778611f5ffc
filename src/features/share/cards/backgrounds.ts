import { UnistylesRuntime } from 'react-native-unistyles';

/** Pictures behind the cards, by name. */
export type ShareCardBackground = 'predictionProfit' | 'predictionProfitLight' | 'predictionLoss';

/** Follows the theme at the moment when a card is made; the card then keeps it. */
export const getPredictionProfitShareBackground = (): ShareCardBackground =>
  UnistylesRuntime.themeName === 'light' ? 'predictionProfitLight' : 'predictionProfit';

export const getResultBackground = (isGain: boolean): ShareCardBackground =>
  isGain ? getPredictionProfitShareBackground() : 'predictionLoss';
