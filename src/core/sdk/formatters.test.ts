import { formatters } from './formatters';

const { formatPrice, formatUsd } = formatters;

test.each([
  [1234.5, false, '$1,234.50'],
  [-3, false, '−$3.00'],
  [-0.001, false, '$0.00'],
  [1234567, true, '$1.23M'],
  [999999, true, '$1.00M'],
  [995000, true, '$995K'],
  [999.5, true, '$999.50'],
  [100000, true, '$100K'],
  [12, true, '$12.00'],
  [Number.NaN, false, '—'],
])('%p dollars (compact: %p) show as %s', (value, compact, text) => {
  expect(formatUsd(value, { compact })).toBe(text);
});

test.each([
  [64321.987, '$64,321.99'],
  [1, '$1.00'],
  [0, '$0.00'],
  [0.5, '$0.50'],
  [0.12345, '$0.1235'],
  [0.000012346, '$0.00001235'],
  [0.00000000012, '$0.00000000012'],
])('a price of %p shows as %s', (value, text) => {
  expect(formatPrice(value, { includeSymbol: true })).toBe(text);
});
