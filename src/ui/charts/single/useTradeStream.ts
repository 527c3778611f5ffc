import { useDerivedValue } from 'react-native-reanimated';
import type { ChartTrade, Live } from '../chartData';
import type { ChartFormatter } from '../chartProps';
import type { Plot } from '../engine/plot';
import type { PlacedText } from '../layers/TextSlots';
import type { ChartPalette } from '../palette';

export const TRADE_ROWS = 4;
const ROW_HEIGHT = 15;
const INSET = 8;

function placeTrades(
  trades: readonly ChartTrade[],
  plot: Plot,
  format: ChartFormatter,
  palette: ChartPalette,
) {
  'worklet';
  return trades
    .filter(({ time }) => time >= plot.start && time <= plot.end)
    .sort((one, other) => other.time - one.time)
    .slice(0, TRADE_ROWS)
    .map(
      ({ side, size, symbol, price }, row): PlacedText => ({
        text: `${side === 'buy' ? '+' : '−'}${size}${symbol ? ` ${symbol}` : ''} @ ${format(price)}`,
        x: plot.left + INSET,
        y: plot.bottom - INSET - row * ROW_HEIGHT,
        color: side === 'buy' ? palette.up : palette.down,
        opacity: 1 - row / TRADE_ROWS,
      }),
    );
}

/** The window's latest trades as rows in its lower left corner: the newest at the bottom, older ones fainter. */
export function useTradeStream(
  trades: Live<readonly ChartTrade[]>,
  plot: Live<Plot>,
  formatValue: ChartFormatter,
  palette: ChartPalette,
) {
  return useDerivedValue(() => {
    'worklet';
    return placeTrades(trades.get(), plot.get(), formatValue, palette);
  });
}
