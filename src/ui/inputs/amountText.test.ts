import { backspaceVisibleNumericInput, formatNumberToMaxDecimals, sanitizeAmountInput } from './amountText';

it.each([
  ['', undefined, '0'],
  ['abc', undefined, '0'],
  ['.', undefined, '0.'],
  ['.5', undefined, '0.5'],
  ['007', undefined, '7'],
  ['000', undefined, '0'],
  ['00012.50', undefined, '12.50'],
  ['1,234.5', undefined, '1234.5'],
  ['-5', undefined, '5'],
  ['1.2.3', undefined, '1.23'],
  ['1..', undefined, '1.'],
  ['1.5.', undefined, '1.5'],
  ['0.000001234', undefined, '0.000001'],
  ['1.999', 2, '1.99'],
  ['1.5', 0, '1'],
  ['1.', 0, '1.'],
  ['1.5', -3, '1'],
])('typed "%s" with %s decimals is the amount "%s"', (typed, decimals, amount) => {
  expect(sanitizeAmountInput(typed, decimals)).toBe(amount);
});

it.each([
  ['1.23999', 2, '1.23'],
  ['-1.239', 2, '-1.23'],
  ['10.50', 6, '10.5'],
  ['100', 0, '100'],
  ['0.00', 2, '0'],
  ['0.0000009', 6, '0'],
  ['-0.001', 2, '0'],
  ['abc', 6, '0'],
  [Number.NaN, 6, '0'],
  [1.5e-7, 8, '0.00000015'],
  [-2.5e21, 2, '-2500000000000000000000'],
  ['.', 2, '0'],
  [1e21, 0, '1000000000000000000000'],
  ['90071992547409931.123456', 6, '90071992547409931.123456'],
])('%s with at most %i decimals reads %s', (value, decimals, text) => {
  expect(formatNumberToMaxDecimals(value, decimals)).toBe(text);
});

it.each([
  ['12.3456', 2, '12.3'],
  ['.123', 2, '0.1'],
  ['12.5', 0, '1'],
  ['12.34', 2, '12.3'],
  ['5', 2, ''],
  ['', 2, ''],
])('a backspace on "%s" showing %i decimals leaves "%s"', (text, decimals, left) => {
  expect(backspaceVisibleNumericInput(text, decimals)).toBe(left);
});
