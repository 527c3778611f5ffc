import { PLOT } from '../plot.fixture';
import { candlePaths, withLiveCandle } from './candleShapes';
import { padGradientStops, segmentGradientStopCount, segmentLineGradient } from './segmentGradient';

describe('a line coloured by time', () => {
  const segments = [
    { from: 80, mutedColor: 'after' },
    { to: 20, mutedColor: 'before' },
    { from: 20, to: 80, mutedColor: 'never', recolorLine: false },
  ];

  it('has hard edges at its segments, as shares of the canvas, within its count of stops', () => {
    const stops = segmentLineGradient(segments, PLOT, 'base', false, 0);
    expect(stops).toEqual({
      colors: ['base', 'base', 'before', 'before', 'base', 'base', 'after', 'after', 'base', 'base'],
      positions: [0, 0, 0, 0.15, 0.15, 0.6, 0.6, 0.75, 0.75, 1],
    });
    expect(segmentGradientStopCount(segments.slice(0, 2))).toBe(10);
    expect(padGradientStops([0, 1], 4)).toEqual([0, 1, 1, 1]);
  });

  it('lights up under the finger, and has no stops without a segment in view or a canvas', () => {
    expect(segmentLineGradient(segments, PLOT, 'base', true, 30)?.colors).not.toContain('before');
    expect(segmentLineGradient([{ to: -5, mutedColor: 'past' }], PLOT, 'base', false, 0)).toBeNull();
    expect(segmentLineGradient(segments, { ...PLOT, canvasWidth: 0 }, 'base', false, 0)).toBeNull();
  });
});

it('draws the forming candle in place of its bucket, and none from outside the window', () => {
  const rising = { time: 50, open: 40, high: 70, low: 30, close: 60 };
  const candles = withLiveCandle([{ ...rising, time: -20 }, rising], { ...rising, close: 35 });
  const { up, down } = candlePaths(candles, 10, PLOT, null);
  expect([up, down].map((path) => path.split('Z').length - 1)).toEqual([0, 2]);
});
