import type { ChartSeries } from '../chartData';
import { FONT, PLOT, seriesOf } from '../plot.fixture';
import { crosshairFade, NO_VALUE, readScrubSignature, scrubSignature } from './crosshair';
import { delayedPanTouchDown, delayedPanTouchMove, NO_HOLD, shouldStartDelayedPan } from './holdGuard';
import { TOOLTIP_DEFAULTS, type TooltipConfig } from './tooltipConfig';
import { computePerSeriesTooltipLayout, HIDDEN_TOOLTIP, type TooltipScene } from './tooltipLayout';
import { scrollView } from './useTimeTravel';

/** Pills are 20 high; the time pill is 18, so the stack begins at 22. */
function layOut(
  series: ChartSeries[],
  scene: Partial<TooltipScene> = {},
  config: Partial<TooltipConfig> = {},
) {
  return computePerSeriesTooltipLayout(
    {
      scrubActive: true,
      scrubX: 150,
      scrubTime: 50,
      maxTime: 100,
      series,
      displayValues: [],
      plot: PLOT,
      ...scene,
    },
    {
      colors: ['red'],
      formatValue: String,
      formatTime: (time) => `${time}s`,
      font: FONT,
      config: { ...TOOLTIP_DEFAULTS, ...config },
    },
  );
}
const level = (value: number, id = 'a') => seriesOf(id, value, value);
const pillsOf = (...args: Parameters<typeof layOut>) => layOut(...args).perSeries?.pills ?? [];

describe('the pills at the crosshair', () => {
  it('stand right of it, centred on their value, under the time', () => {
    const { perSeries, x, y } = layOut([seriesOf('Yes', 40, 60)], {}, { bucketSeconds: 0 });
    expect(perSeries?.pills).toEqual([
      {
        id: 'Yes',
        color: 'red',
        anchorX: 150,
        anchorY: 100,
        x: 160,
        y: 90,
        w: 64,
        h: 20,
        dotX: 171,
        dotY: 100,
        label: 'Yes',
        labelX: 180,
        value: '50',
        valueX: 204,
        baselineY: 103,
      },
    ]);
    expect(perSeries?.timePill).toEqual({ x, y, w: 34, h: 18, text: '50s', textX: 141, baselineY: 12 });
  });

  it.each<[string, number[], number, number[]]>([
    ['equal values follow each other down', [50, 50, 50], 200, [90, 114, 138]],
    ['the higher value stays above, whatever the order', [49, 50], 200, [114, 90]],
    ['none covers the time', [100, 99], 200, [22, 46]],
    ['at the bottom they give way upwards', [0, 0, 0], 200, [132, 156, 180]],
    ['the gap shrinks first', [50, 50, 50], 84, [22, 43, 64]],
    ['what does not fit piles up at the top', [50, 50, 50, 50], 70, [22, 22, 30, 50]],
  ])('stack: %s', (_what, values, bottom, tops) => {
    const pills = pillsOf(
      values.map((value) => level(value)),
      { plot: { ...PLOT, bottom } },
    );
    expect(pills.map(({ y }) => y)).toEqual(tops);
  });

  it('flip one by one near the right edge, and never leave the plot', () => {
    const [narrow, wide] = pillsOf([level(20), level(80, 'a longer name')], { scrubX: 220 });
    expect([narrow?.x, (wide?.x ?? 0) + (wide?.w ?? 0)]).toEqual([230, 210]);
    expect(pillsOf([level(20, 'a longer name')], { plot: { ...PLOT, right: 80 } })).toMatchObject([
      { x: 2, w: 76 },
    ]);
  });

  it('are pinned at the live edge with the shown values, until somebody scrubs', () => {
    const resting = { scrubActive: false, scrubTime: -1, displayValues: [100] };
    expect(layOut([level(50)], resting)).toBe(HIDDEN_TOOLTIP);
    expect(layOut([level(50)], resting, { alwaysShow: true }).perSeries).toMatchObject({
      pinned: true,
      timePill: undefined,
      pills: [{ anchorX: 300, value: '100', y: 0, x: 232 }],
    });
    expect(layOut([level(50)], {}, { alwaysShow: true }).perSeries?.pinned).toBe(false);
  });

  it('leave out series that are hidden, empty or without a number', () => {
    const left = [{ ...level(1), visible: false }, { ...level(1), data: [] }, level(Number.NaN)];
    expect(layOut(left)).toBe(HIDDEN_TOOLTIP);
    expect(pillsOf([...left, level(5, 'kept')])).toMatchObject([{ id: 'kept', color: '#ffffff' }]);
  });

  it.each([
    ['abcd', 4, 'abcd', 70],
    ['abcde', 4, 'abc…', 70],
    ['abcde', 1, 'a…', 58],
    ['', 4, '', 40],
  ])('write %j within %d letters as %j', (label, maxLabelChars, shown, w) => {
    expect(pillsOf([{ ...level(50), label }], {}, { maxLabelChars })).toMatchObject([{ label: shown, w }]);
  });

  it.each<[number, Partial<TooltipConfig>, string]>([
    [50, { bucketSeconds: 10 }, '50s – 60s'],
    [50, {}, '50s – 100s'],
    [120, {}, '100s – 100s'],
    [50, { bucketSeconds: 5, formatTimeRange: (from, to) => `${from}+${to - from}` }, '50+5'],
  ])('name the time %d with %j as %j', (scrubTime, config, text) => {
    expect(layOut([level(50)], { scrubTime }, config).perSeries?.timePill?.text).toBe(text);
  });
});

it('samples the first visible series, nothing when all are hidden, and null after the finger has gone', () => {
  const hidden = { ...level(1), visible: false };
  expect(readScrubSignature(scrubSignature(true, 150, [hidden, seriesOf('b', 0, 50)], PLOT))).toEqual({
    time: 50,
    value: 25,
    x: 150,
    y: 150,
    seriesValues: [{ id: 'b', label: 'b', value: 25 }],
  });
  expect(scrubSignature(true, 150, [hidden], PLOT)).toBe(NO_VALUE);
  expect(readScrubSignature(scrubSignature(false, 150, [level(1)], PLOT))).toBeNull();
  expect([100, 298, 300].map((x) => crosshairFade(true, x, PLOT, 4))).toEqual([1, 0.5, 0]);
});

it('lets a held finger scrub only after it has rested, and never during a scroll', () => {
  const down = delayedPanTouchDown(10, 10, 1000);
  const wandered = delayedPanTouchMove(delayedPanTouchMove(down, 60, 10), 10, 10);
  expect(shouldStartDelayedPan(300, delayedPanTouchMove(down, 13, 12), 1300, false)).toBe(true);
  expect(shouldStartDelayedPan(300, down, 1100, false)).toBe(false);
  expect(shouldStartDelayedPan(300, wandered, 1300, false)).toBe(false);
  expect(shouldStartDelayedPan(300, down, 1300, true)).toBe(false);
  expect(shouldStartDelayedPan(300, NO_HOLD, 1300, false)).toBe(false);
  expect(shouldStartDelayedPan(0, NO_HOLD, 0, false)).toBe(true);
});

it.each([
  [1000, -50, 0, { viewEnd: 950, isAtStart: false }],
  [150, -500, 0, { viewEnd: 100, isAtStart: true }],
  [990, 50, 0, { viewEnd: null, isAtStart: false }],
  [1000, -50, 950, { viewEnd: null, isAtStart: true }],
])('a view that ends at %d, moved by %d with history from %d', (end, seconds, earliest, moved) => {
  expect(scrollView(end, seconds, 100, earliest, 1000)).toEqual(moved);
});
