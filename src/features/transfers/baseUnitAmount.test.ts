import { formatAmount } from './baseUnitAmount';

test.each([
  ['1.5', 6, '1500000'],
  [' 2.5 ', 8, '250000000'],
  ['.5', 2, '50'],
  ['5.', 0, '5'],
  ['007', 1, '70'],
  // Cut off, never rounded: more than was typed must not leave.
  ['1.2345679', 6, '1234567'],
  ['0.0000009', 6, '0'],
  ['12345678901234567890.123456789012345678', 18, '12345678901234567890123456789012345678'],
  ['0.000', 6, null],
  ['', 6, null],
  ['-1', 6, null],
  ['1e-7', 6, null],
  ['1,000', 6, null],
])('%p with %i decimals is %p', (amount, decimals, units) => {
  expect(formatAmount(amount, decimals)).toBe(units);
});
