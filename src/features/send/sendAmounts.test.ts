import {
  clampDecimalInput,
  decimalAmountToRawOrNull,
  formatSendAmountForDisplay,
  isAmountWithinQuantity,
  legacyNumberToDecimal,
  percentageOfQuantity,
  subtractFeeWithBuffer,
} from './sendAmounts';

test.each([
  ['1,5', 6, '1.5'],
  ['1.1234567', 6, '1.123456'],
  ['12.', 2, '12.'],
  ['12.5', 0, '12.'],
  ['', 6, ''],
])('typed %j with %i decimals becomes %j', (text, decimals, clamped) => {
  expect(clampDecimalInput(text, decimals)).toBe(clamped);
});

test.each([
  ['1.5', 6, 1_500_000n],
  [' 2 ', 0, 2n],
  ['0.000', 6, 0n],
  ['90071992547409.93', 2, 9_007_199_254_740_993n],
  ['1.1234567', 6, null],
  ['.5', 6, null],
  ['1.', 6, null],
  ['1e3', 6, null],
  ['-1', 6, null],
  ['1', 1.5, null],
])('%j with %d decimals is %s base units', (text, decimals, raw) => {
  expect(decimalAmountToRawOrNull(text, decimals)).toBe(raw);
});

test('an amount fits a balance to the last base unit, and only one in the same decimals', () => {
  const fits = (text: string, raw: string, decimals = 6) =>
    isAmountWithinQuantity(text, 6, { raw, decimals });
  expect(fits('10', '10000000')).toBe(true);
  expect(fits('10.000001', '10000000')).toBe(false);
  expect(fits('10', '10000000', 18)).toBe(false);
  expect(fits('0', '10000000')).toBe(false);
  expect(fits('1', '1e7')).toBe(false);
});

test('shares and what is left after a fee are rounded so that they can be paid', () => {
  expect(percentageOfQuantity({ raw: '999', decimals: 6 }, 50)).toBe('0.000499');
  const coin = { raw: String(10n ** 18n), decimals: 18 };
  expect(subtractFeeWithBuffer(coin, '0.01')).toBe('0.989');
  expect(subtractFeeWithBuffer(coin, '0.000000000000000001')).toBe('0.999999999999999998');
  expect(subtractFeeWithBuffer(coin, '0.95')).toBe('0');
  expect(subtractFeeWithBuffer(coin, 'unknown')).toBe('0');
});

test('numbers from older sources become plain decimals', () => {
  expect([0.1 + 0.2, 1e-7, 0, -1, Number.NaN].map((value) => legacyNumberToDecimal(value, 6))).toEqual([
    '0.3',
    '0',
    '0',
    '0',
    '0',
  ]);
});

test.each([
  ['0.0000001', '< 0.000001'],
  ['1.23456789', '1.234567'],
  ['0.10000000', '0.100000'],
  ['0.00000000', '0.000000'],
  ['Max', 'Max'],
])('%j is shown as %j', (text, shown) => {
  expect(formatSendAmountForDisplay(text)).toBe(shown);
});
