import { formatPriceText, setDollarFormatter } from './priceText';

beforeAll(() => setDollarFormatter((value) => `<${value}>`));

it.each([
  [0, {}, '<0>'],
  [-2, {}, '<-2>'],
  [0.0001, {}, '<0.0001>'],
  [0.0000999, {}, '$0.0³999'],
  [0.000012345, {}, '$0.0³123'],
  [0.00000098, {}, '$0.0⁵980'],
  [0.000000000015, {}, '$0.0⁹15'],
  [0.00009999999999999, {}, '$0.0²100'],
  [0.0000000000001, {}, '$0.0¹¹'],
  [0.4567, { percent: true, decimals: 0 }, '46%'],
  [0.5, { percent: true }, '50.00%'],
  [3.125, { showDollarSign: false }, '3.125'],
  [3.1, { showDollarSign: false, decimals: 2 }, '3.10'],
])('writes %p with %j as %s', (value, format, text) => {
  expect(formatPriceText(value, format)).toBe(text);
});
