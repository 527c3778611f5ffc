import { render, screen } from '@testing-library/react';
import { SvgSparkline } from './SvgSparkline';
import { buildSvgSparklinePaths } from './svgSparkline';

const pointsOf = (path: string) => path.split(/[ML]/).length - 1;

test('a series becomes a line and the region under it', () => {
  expect(buildSvgSparklinePaths({ series: [1, Number.NaN, 2, null, 3] })).toEqual({
    linePath: 'M 0.00 72.00 L 74.00 38.00 L 148.00 4.00',
    fillPath: 'M 0.00 72.00 L 74.00 38.00 L 148.00 4.00 L 148.00 72.00 L 0.00 72.00 Z',
    lastPoint: { x: 148, y: 4 },
  });
  expect(buildSvgSparklinePaths({ series: [5] }).linePath).toBe('M 0.00 72.00 L 148.00 72.00');
  for (const series of [undefined, [], [Number.NaN, Number.POSITIVE_INFINITY]]) {
    expect(buildSvgSparklinePaths({ series })).toEqual({ linePath: '', fillPath: '', lastPoint: null });
  }
  const narrow = { width: 5, padding: { top: 0, right: 10, bottom: 0, left: 10 } };
  expect(buildSvgSparklinePaths({ series: [1, 2], ...narrow }).lastPoint?.x).toBe(11);
});

test('a long series is thinned out to its budget, ends included', () => {
  const series = Array.from({ length: 100 }, (_, index) => index);
  const { linePath } = buildSvgSparklinePaths({ series, height: 107 });
  // 99 units high: each value is its own distance from the bottom.
  const values = linePath
    .split(/[ML] /)
    .slice(1)
    .map((point) => 103 - Number(point.trim().split(' ')[1]));
  expect(values).toHaveLength(64);
  expect([values[0], values[1], values[2], values[63]]).toEqual([0, 2, 3, 99]);
  expect(pointsOf(buildSvgSparklinePaths({ series, maxPoints: 0 }).linePath)).toBe(2);
});

test('neighbours on one page have gradients of their own', () => {
  const { container } = render(
    <>
      <SvgSparkline series={[1, 2]} color="#0f0" accessibilityLabel="Ada" showDot />
      <SvgSparkline series={[2, 1]} color="#f00" />
      <SvgSparkline series={[]} color="#f00" />
    </>,
  );
  expect(container.querySelectorAll('svg')).toHaveLength(2);
  expect(screen.getByRole('img', { name: 'Ada' }).querySelectorAll('circle')).toHaveLength(2);
  const ids = [...container.querySelectorAll('linearGradient')].map(({ id }) => id);
  expect(new Set(ids).size).toBe(2);
  const fills = [...container.querySelectorAll('path')].map((path) => path.getAttribute('fill'));
  expect(fills).toEqual([`url(#${ids[0]})`, 'none', `url(#${ids[1]})`, 'none']);
});
