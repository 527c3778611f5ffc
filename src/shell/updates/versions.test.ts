import { compareVersions } from './versions';

it.each([
  ['1.10.0', '1.9.9', 1],
  ['2', '1.99', 1],
  ['1.9.9', '2.0', -1],
  ['1.2', '1.2.0', 0],
  ['1..1', '1.0.1', 0],
  ['1.x.1', '1.5.2', -1],
])('%s against %s is %i', (a, b, order) => {
  expect(compareVersions(a, b)).toBe(order);
});
