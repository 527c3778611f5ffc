import {
  addDecimalStrings,
  compareDecimalStrings,
  decimalAmountToRaw,
  divideDecimalStrings,
  formatRawAmount,
  legacyNumberToDecimalString,
  normalizeDecimalString,
} from './decimalAmounts';
import { normalizeAmount } from './evm/EvmWalletOnlyService';
import { decimalAmountToBaseUnits } from './sponsorship/sponsoredCalls';

const outcome = (work: () => unknown): unknown => {
  try {
    return work();
  } catch (error) {
    return error instanceof Error ? error.message : error;
  }
};

const NOT_PLAIN = 'Amount must be a plain decimal string';
const NOT_POSITIVE = 'Amount must be a positive decimal string.';
const ZERO = 'Amount must be greater than zero.';
const NO_UNITS = 'Token amount must be greater than zero';

// Three readers of an entered amount, each with rules and words of its own: transfers, sponsored sends, and the
// chains on which nothing is traded.
test.each<
  [amount: string | number, decimals: number, transfer: unknown, sponsored: unknown, walletOnly: unknown]
>([
  ['1.5', 6, '1500000', 1500000n, '1.5'],
  [' 2 ', 0, '2', 2n, '2'],
  ['0.000001', 6, '1', 1n, '0.000001'],
  ['1.500000', 6, '1500000', 1500000n, '1.5'],
  ['1.50', 1, "Amount exceeds the token's 1 decimal places.", 15n, "Amount exceeds the token's 1 decimals"],
  [
    '0.0000001',
    6,
    "Amount exceeds the token's 6 decimal places.",
    'Token amount exceeds 6 decimal places',
    "Amount exceeds the token's 6 decimals",
  ],
  ['1e-3', 6, NOT_POSITIVE, 1000n, NOT_PLAIN],
  ['1e3', 6, NOT_POSITIVE, 1000000000n, NOT_PLAIN],
  ['.5', 6, NOT_POSITIVE, 500000n, NOT_PLAIN],
  ['1.', 6, NOT_POSITIVE, 1000000n, NOT_PLAIN],
  ['-1', 6, NOT_POSITIVE, NO_UNITS, NOT_PLAIN],
  ['0.000', 6, ZERO, NO_UNITS, '0'],
  ['', 6, NOT_POSITIVE, NO_UNITS, NOT_PLAIN],
  ['1,000', 6, NOT_POSITIVE, NO_UNITS, NOT_PLAIN],
  [0.1, 6, '100000', 100000n, '0.1'],
  [
    'x',
    -1,
    'Token decimals must be a non-negative integer.',
    'Token decimals must be a non-negative integer',
    NOT_PLAIN,
  ],
  [
    '1',
    1.5,
    'Token decimals must be a non-negative integer.',
    'Token decimals must be a non-negative integer',
    '1',
  ],
  [
    '0.1234567890123456789',
    24,
    '123456789012345678900000',
    123456789012345678900000n,
    "Amount exceeds the token's 18 decimals",
  ],
])('an entered %j with %d decimals', (amount, decimals, transfer, sponsored, walletOnly) => {
  expect(outcome(() => decimalAmountToRaw(String(amount), decimals))).toBe(transfer);
  expect(outcome(() => decimalAmountToBaseUnits(amount, decimals))).toBe(sponsored);
  expect(outcome(() => normalizeAmount(amount, decimals))).toBe(walletOnly);
});

test('a number is never rounded up, and brings no digits that nobody entered', () => {
  expect([0.1, 1.9999999, 0.0000001, 0.1 + 0.2].map((amount) => normalizeAmount(amount, 6))).toEqual([
    '0.1',
    '1.999999',
    '0',
    '0.3',
  ]);
  expect(normalizeAmount(0.1, 18)).toBe('0.1');
  expect(outcome(() => normalizeAmount(Number.NaN, 6))).toBe(NOT_PLAIN);
  expect(outcome(() => normalizeAmount(-1, 6))).toBe(NOT_PLAIN);
});

test('every decimal text has one canonical form', () => {
  const forms = { ' +0012.3400 ': '12.34', '-0.000': '0', '-00': '0', '-007.50': '-7.5' };
  for (const [text, form] of Object.entries(forms)) expect(normalizeDecimalString(text)).toBe(form);
  for (const text of ['.5', '5.', '1e3', '1,000', '']) expect(normalizeDecimalString(text)).toBeNull();
});

test('raw amounts and old numbers become exact text', () => {
  const raw: [string | bigint, number, string][] = [
    ['1500000', 6, '1.5'],
    ['5', 6, '0.000005'],
    [-1230n, 3, '-1.23'],
    ['0', 18, '0'],
    ['1000', 0, '1000'],
  ];
  for (const [amount, decimals, text] of raw) expect(formatRawAmount(amount, decimals)).toBe(text);
  const numbers: [number, string | null][] = [
    [1e21, '1000000000000000000000'],
    [1.5e-7, '0.00000015'],
    [-2.5, '-2.5'],
    [Number.NaN, null],
    [Number.POSITIVE_INFINITY, null],
  ];
  for (const [value, text] of numbers) expect(legacyNumberToDecimalString(value)).toBe(text);
});

test.each([
  [1e-7, 20, '0.0000001'],
  [-1.25e21, 20, '-1250000000000000000000'],
  [0.1 + 0.2, 20, '0.30000000000000004'],
  [9.995, 2, '10'],
  [-0.004, 2, '0'],
  [1e-21, 20, '0'],
])('the number %p with %p decimals is %p, whatever the phone’s Intl does', (value, decimals, text) => {
  const localized = jest.spyOn(Number.prototype, 'toLocaleString').mockReturnValue('1E-7');
  expect(legacyNumberToDecimalString(value, decimals)).toBe(text);
  localized.mockRestore();
});

test('arithmetic on decimal text is exact, and says nothing when it cannot be', () => {
  expect([
    compareDecimalStrings('2', '10'),
    compareDecimalStrings('1.0', '1'),
    compareDecimalStrings('0.2', '0.19'),
  ]).toEqual([-1, 0, 1]);
  expect(compareDecimalStrings('x', '1')).toBeNull();
  expect(addDecimalStrings(['0.1', '0.2', '-0.3'])).toBe('0');
  expect(addDecimalStrings(['1.50', '2.5'])).toBe('4');
  expect([addDecimalStrings([]), addDecimalStrings(['1', 'x'])]).toEqual(['0', null]);
  expect(divideDecimalStrings('-2', '3', 2)).toBe('-0.66');
  expect(divideDecimalStrings('1', '3')).toBe(`0.${'3'.repeat(18)}`);
  expect(divideDecimalStrings('7', '2', 0)).toBe('3');
  expect([
    divideDecimalStrings('1', '0.0'),
    divideDecimalStrings('1', '2', -1),
    divideDecimalStrings('1', '2', 0.5),
  ]).toEqual([null, null, null]);
});
