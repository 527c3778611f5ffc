import { act, render, screen } from '@testing-library/react';
import { darkTheme, lightTheme } from '@/ui/theme/theme';
import { buildOddsPath } from './buildOddsPath';
import { CountdownChip } from './CountdownChip';
import { getOddsDates, getOddsRange, readOddsPoints } from './oddsHistory';
import { getSignedColor, getWinColor } from './scoreboardColors';

const points = [
  { t: 100, p: 0.2 },
  { t: 200, p: 0.8 },
  { t: 300, p: 0.5 },
];

test.each([
  [points, 200, { min: 0.2, max: 0.8 }, 'M0.0,120.0 L100.0,0.0 L200.0,60.0'],
  [points.map(({ p }) => ({ t: 7, p })), 200, { min: 0.2, max: 0.8 }, 'M0.0,120.0 L0.0,0.0 L0.0,60.0'],
  [points.slice(0, 1), 200, { min: 0, max: 1 }, undefined],
  [points, 0, { min: 0, max: 1 }, undefined],
  [
    points.map(({ t }) => ({ t, p: 0.5 })),
    200,
    { min: 0.5, max: 0.5 },
    'M0.0,120.0 L100.0,120.0 L200.0,120.0',
  ],
])('the line through %j', (line, width, range, path) => {
  expect(buildOddsPath(line, width, 120, range)).toBe(path);
});

test('the chart shows the price that was paid, ends at the one of now, and skips what is no price', () => {
  const damaged = [...points, { t: Number.NaN, p: 1 }, { t: 400, p: null as never }];
  expect(readOddsPoints(damaged)).toEqual(points);
  expect(readOddsPoints(damaged, 0).map(({ p }) => p)).toEqual([0.2, 0.8, 0]);
  const { min, max } = getOddsRange(points, 0.95);
  expect(min).toBeLessThan(0.2);
  expect(max).toBeGreaterThan(0.95);
  const day = Date.parse('2026-03-05T12:00:00Z');
  const dated = [day, day + 86_400_000].map((t) => ({ t, p: 0.5 }));
  const inSeconds = dated.map(({ t, p }) => ({ t: t / 1000, p }));
  expect(getOddsDates(dated, '1w')).toEqual(getOddsDates(inSeconds, '1w'));
  expect(getOddsDates([], '1w')).toEqual([]);
});

test('only what is written as an amount has a colour', () => {
  const { up, down, tertiaryText, brandLime } = darkTheme.colors;
  const colors = [0.005, -0.005, 0.004, -0.004, undefined].map((amount) => getSignedColor(darkTheme, amount));
  expect(colors).toEqual([up, down, tertiaryText, tertiaryText, tertiaryText]);
  expect([getWinColor(darkTheme), getWinColor(lightTheme)]).toEqual([brandLime, lightTheme.colors.up]);
});

test.each([
  [30_000, 'Resolves in 1m'],
  [-60_000, 'Awaiting result'],
])('a market that ends in %d ms', async (left, text) => {
  await act(async () => render(<CountdownChip endTime={Date.now() + left} />));
  expect(screen.getByTestId('scoreboard.countdown-chip')).toHaveTextContent(text);
});
