import { useDerivedValue } from 'react-native-reanimated';
import type { Live } from './chartData';
import { type Plot, shownX, shownY } from './engine/plot';

/** What `renderOverlay` gets, to pin its views to prices and times. */
export interface ChartOverlayContext {
  plot: Live<Plot>;
}

/** The canvas y of a price; negative while the plot does not show it. */
export function usePriceY({ plot }: ChartOverlayContext, price: number) {
  return useDerivedValue(() => {
    'worklet';
    return shownY(plot.get(), price);
  });
}

/** The canvas x of a time; negative while the plot does not show it. */
export function useTimeX({ plot }: ChartOverlayContext, time: number) {
  return useDerivedValue(() => {
    'worklet';
    return shownX(plot.get(), time);
  });
}
