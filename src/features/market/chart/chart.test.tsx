import { findEvent } from '@sandbox/world/markets/world.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { MultiOutcomePriceChart } from './MultiOutcomePriceChart';
import { buildOutcomeSeries, formatChartTime } from './outcomeSeries';

const history = [
  { t: 200, p: 0.996 },
  { t: 100, p: 0.3 },
];

test.each([
  [
    'no history is a flat line',
    1.2,
    [],
    undefined,
    [
      [3200, 1],
      [5000, 1],
    ],
    '100%',
  ],
  [
    'so is one point, without a chance',
    Number.NaN,
    history.slice(1),
    undefined,
    [
      [3200, 0],
      [5000, 0],
    ],
    '0%',
  ],
  [
    'a history ends in its last point',
    0.5,
    history,
    undefined,
    [
      [100, 0.3],
      [200, 0.996],
    ],
    '100%',
  ],
  [
    'or in the live price',
    0.5,
    history,
    0.42,
    [
      [100, 0.3],
      [200, 0.996],
      [5000, 0.42],
    ],
    '42%',
  ],
])('%s', (_, probability, history, livePrice, points, valueLabel) => {
  const line = buildOutcomeSeries({
    outcome: { id: 'a', label: 'A', probability },
    history,
    livePrice,
    now: 5000,
  });
  expect(line.data.map(({ time, value }) => [time, value])).toEqual(points);
  expect(line.valueLabel).toBe(valueLabel);
});

test("times are written in the device's zone", () => {
  expect(formatChartTime(new Date(2026, 6, 4, 9, 7).getTime() / 1000)).toBe('2026-07-04 09:07');
  expect(formatChartTime(Number.NaN)).toBe('--');
});

test('a press on the legend brings an outcome into the chart, a second undoes it; a pill loads its interval', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const markets = findEvent(sandbox, 'who-will-be-the-next-mayor-of-port-halden')?.markets.slice(0, 2) ?? [];
  const outcomes = markets.map(({ tokenIds: [id] }, index) => ({
    id,
    label: 'AB'.charAt(index),
    probability: index ? 0.004 : 0.996,
  }));
  const livePrices = new Map(outcomes.map(({ id, probability }) => [id, probability]));
  await renderApp(
    <MultiOutcomePriceChart outcomes={outcomes} livePrices={livePrices} maxChartedOutcomes={1} />,
  );
  const drawn = (lines: string) => screen.findByLabelText(`Chances over time: ${lines}`);
  await drawn('A 100%');

  fireEvent.click(screen.getByLabelText('B, 0.4 percent'));
  await drawn('B 0%');
  expect(screen.getByText('Tap again to show all outcomes')).toBeVisible();
  fireEvent.click(screen.getByLabelText('B, 0.4 percent'));
  await drawn('A 100%');

  fireEvent.click(screen.getByLabelText('Maximum price history'));
  await waitFor(() =>
    expect(
      queryClient.getQueryData(['prediction-market', 'batch-price-history', outcomes[0]?.id, 'max']),
    ).toBeDefined(),
  );
});
