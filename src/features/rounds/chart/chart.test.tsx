import { renderHook, screen } from '@testing-library/react';
import { act } from 'react';
import * as sharing from '@/features/share/shareLink';
import * as platformHaptics from '@/platform/haptics';
import { renderSettled } from '@/ui/controls/renderSettled';
import { areLevelsNear, getObservedWindow, toChartPoints } from './LivelineRealtimeChart';
import {
  areFiguresStacked,
  PriceComparisonHeader,
  type PriceComparisonHeaderProps,
} from './PriceComparisonHeader';
import { formatLiveValue, formatLiveValueWorklet, formatPrice, formatWholeDollarWorklet } from './priceTexts';
import { shareRound } from './shareRound';
import { useRoundSeconds } from './useRoundSeconds';

afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test.each([
  [Number.NaN, '--', '--'],
  [0.537, '53.7¢', '53.7¢'],
  [1, '100.0¢', '100.0¢'],
  [1.01, '$1.010', '$1.01'],
  [15.25, '$15.250', '$15.25'],
  [3412.5, '$3412.50', '$3,412.50'],
  [9999.5, '$9999.50', '$9,999.50'],
  [10000, '$10,000', '$10,000'],
  [64250.4, '$64,250', '$64,250.4'],
])('the live value %d reads %s in the chart and %s beside it', (value, drawn, written) => {
  expect([formatLiveValueWorklet(value), formatLiveValue(value)]).toEqual([drawn, written]);
});

test('prices keep their width, and dollars their sign', () => {
  expect([undefined, null, Number.NaN, 0, 0.25, 2, 15.25, 100, 1000].map(formatPrice)).toEqual([
    '--',
    '--',
    '--',
    '0.000000',
    '0.25000',
    '2.0000',
    '15.250',
    '100.00',
    '1,000.00',
  ]);
  expect([-1234.4, 999, 1234567].map(formatWholeDollarWorklet)).toEqual(['-$1,234', '$999', '$1,234,567']);
});

test('the chart draws prices that are some, over the time that was watched', () => {
  const points = [
    { price: 100, timestamp: 1_000_000 },
    { price: 0, timestamp: 1_001_000 },
    { price: 101, timestamp: Number.NaN },
    { price: 102, timestamp: 1_090_000 },
  ];
  const drawn = toChartPoints(points);
  expect(drawn).toEqual([
    { time: 1000, value: 100 },
    { time: 1090, value: 102 },
  ]);
  expect([getObservedWindow([], 3600), getObservedWindow(drawn, 3600), getObservedWindow(drawn, 90)]).toEqual(
    [60, 120, 90],
  );
  expect(getObservedWindow([{ time: 0, value: 1 }, ...drawn], 3600)).toBe(1800);
});

test.each([
  [[], true],
  [[{ value: 100.4 }], true],
  [[{ value: 100.4 }, { value: 110 }], false],
  [[{ valueFrom: 90, valueTo: 100 }], false],
])('at a price of 100, the levels %j are near: %s', (levels, near) => {
  expect(areLevelsNear(levels, 100, 0.005)).toBe(near);
});

describe('a target beside a price', () => {
  const figures: PriceComparisonHeaderProps = {
    targetLabel: 'Price to beat',
    target: '$100.00',
    currentLabel: 'Now',
    current: '$101.00',
    delta: '',
    color: 'rgb(1, 2, 3)',
    timeLabel: 'Ends in',
    time: '01:05',
  };
  const draw = (props: Partial<PriceComparisonHeaderProps> = {}) =>
    renderSettled(<PriceComparisonHeader {...figures} {...props} />);

  test.each([
    [360, 1, '$100.00', false],
    [360, 1.1, '$100.00', true],
    [400, 1, 'Between 3,800 and 4,0', true],
  ])('on a screen of %d at text size %d, "%s" needs a line of its own: %s', (width, scale, target, needs) => {
    expect(areFiguresStacked(width, scale, target)).toBe(needs);
  });

  test('comes first, and the time last', async () => {
    const { container } = await draw();
    expect(container.textContent).toBe('Price to beat$100.00Now$101.00Ends in01:05');
    expect(screen.getByText('$101.00')).toHaveStyle({ color: figures.color });
  });

  test('shares its colour when balanced, and says how far it is', async () => {
    await draw({ balanced: true, delta: '+$1.00' });
    expect(screen.getByText('$101.00')).not.toHaveStyle({ color: figures.color });
    expect(screen.getByText('+$1.00')).toHaveStyle({ color: figures.color });
  });
});

test('a round’s clock stops with the round, and with the card that leaves the screen', () => {
  jest.useFakeTimers({ now: 10_400 });
  const { result, rerender } = renderHook(({ isActive }) => useRoundSeconds(13, isActive), {
    initialProps: { isActive: true },
  });
  const pass = (seconds: number) => act(() => jest.advanceTimersByTime(seconds * 1000));
  pass(1);
  expect(result.current).toBe(11);
  rerender({ isActive: false });
  pass(1);
  expect([result.current, jest.getTimerCount()]).toEqual([11, 0]);
  rerender({ isActive: true });
  expect(result.current).toBe(12);
  pass(5);
  expect([result.current, jest.getTimerCount()]).toEqual([13, 0]);
});

test('a round is shared by its link, and a closed share sheet is no failure', async () => {
  const share = jest.spyOn(sharing, 'shareLink').mockRejectedValue(new Error('closed'));
  const tap = jest.spyOn(platformHaptics, 'impact');
  await shareRound(undefined);
  expect(tap).not.toHaveBeenCalled();
  await shareRound({ slug: 'btc-5m', asset: 'BTC', candleInterval: '5m' });
  expect(share).toHaveBeenCalledWith('BTC up or down · 5m', { type: 'upOrDown', slug: 'btc-5m' });
  expect(tap).toHaveBeenCalledTimes(1);
});
