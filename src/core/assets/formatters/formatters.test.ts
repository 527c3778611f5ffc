/*
 * Pins the exact text of the formatters for addresses, amounts, prices and times, together with
 * the address check and the day's gain. Most cases are rows of input and expected text, chosen at
 * the limits where a formatter changes its decimals, unit or wording.
 */
import { formatAddress, formatChain, isAddressValid, truncateAddress } from './addresses';
import { formatDateTime, formatLongTimeAgo } from './times';
import {
  calculate24hPnL,
  formatBalance,
  formatLargeNumber,
  formatPriceChange,
  formatTokenAmount,
  formatTokenPrice,
  formatUsdValue,
  formatVolume,
  USDollarFormatter,
} from './values';

/**
 * The mixed case of the letters is a checksum, which a test below breaks by changing one digit.
 */
const EVM = '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913';

afterEach(() => jest.useRealTimers());

// The formatters run while this table is built, so one that throws stops the file from loading
// instead of failing a single row.
test.each([
  [formatBalance(1234567.891), '1,234,567.89'],
  [formatBalance(1234567.891, true), '1,234,567.8910'],
  [formatBalance(undefined), undefined],
  [formatLargeNumber(999.999), '$1,000'],
  [formatLargeNumber(1500, true), '1.50K'],
  [formatLargeNumber(-2500000), '$-2,500,000'],
  [formatLargeNumber(Number.NaN), '0'],
  [formatVolume(-2500000), '$-2.50M'],
  [formatVolume(3e9), '$3.00B'],
  [formatUsdValue(0), '$0.00'],
  [formatUsdValue(1234.5), '$1,235'],
  [formatUsdValue(0.12345), '$0.1235'],
  [formatUsdValue(0.000123456), '$0.000123'],
  [formatUsdValue(5, true), '••••'],
  [formatTokenPrice(0.005), '$0.005000'],
  [formatTokenPrice(0.5), '$0.5000'],
  [formatTokenPrice(4120), '$4,120.00'],
  [formatTokenAmount(0), ''],
  [formatTokenAmount(0.00005), '<0.0001'],
  [formatTokenAmount(0.02), '0.0200'],
  [formatTokenAmount(12.3), '12.30'],
  [formatTokenAmount(1200000), '1,200,000'],
  [formatPriceChange(0), '+0.00%'],
  [formatPriceChange(-1.234), '-1.23%'],
  [formatPriceChange(-0.001), '-0.00%'],
  [USDollarFormatter.format(-1200), '-$1,200.00'],
  [formatAddress(EVM), '0x83358...dA02913'],
  [formatAddress(EVM, 'strong'), '0x83...2913'],
  [truncateAddress(EVM), '0x83…2913'],
  [truncateAddress(undefined, 'None'), 'None'],
  [formatChain('solana'), 'Sol'],
  [formatChain('arbitrum', { uppercase: true }), 'ARBITRUM'],
])('%p reads %p', (text, expected) => {
  expect(text).toBe(expected);
});

test('the gain of a day counts priced holdings only', () => {
  const holdings = [
    { address: EVM, uiAmount: 10 },
    { address: 'unpriced', uiAmount: 99 },
  ];
  // The key is in lower case while the holding keeps its mixed case, so this also covers the
  // lookup.
  const prices = { [EVM.toLowerCase()]: { value: 2, priceChange24h: 5 } };
  // Ten at $2 are worth $20, and 5% of that is $1. The 99 unpriced units change neither figure.
  expect(calculate24hPnL(holdings, prices)).toEqual({ totalPnL: 1, percentageChange: 5 });
  expect(calculate24hPnL(holdings, {})).toEqual({ totalPnL: 0, percentageChange: 0 });
});

// Thirty zeros are long enough and no EVM address, so they reach the Solana check and fail there,
// as base58 has no zero; the chain is still reported. Nineteen characters are turned away before
// any chain is considered.
test.each([
  [` ${EVM} `, true, 'bsc'],
  [EVM.toLowerCase(), true, 'bsc'],
  [EVM.replace('fCD6', 'fCD7'), false, null],
  ['EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v', true, 'solana'],
  ['0'.repeat(30), false, 'solana'],
  ['1'.repeat(19), false, null],
])('the address %p: valid %p, on %p', async (text, valid, chain) => {
  expect(await isAddressValid(text)).toEqual({ valid, chain });
});

test.each<[Date, string]>([
  [new Date(2026, 2, 2, 12, 5), '0 minute ago'],
  [new Date(2026, 2, 2, 11, 59), '1 minute ago'],
  [new Date(2026, 2, 2, 9), '3 hours ago'],
  [new Date(2026, 2, 1, 10), '1 day ago'],
  [new Date(2025, 11, 25, 12), '2m 5d ago'],
  // A month after the 31st of January is the 3rd of March, which has not come yet.
  [new Date(2026, 0, 31, 11), '1m 0d ago'],
])('at noon on the 2nd of March, %p was %s', (then, text) => {
  // The clock must be set before the call, and the rows' dates are local times like this one.
  jest.useFakeTimers({ now: new Date(2026, 2, 2, 12) });
  expect(formatLongTimeAgo(then.getTime() / 1000)).toBe(text);
});

// A reference of 0 lies in 1970, far more than a day back, so the timeframe decides. With `now` as
// reference the chart covers less than a day and shows the clock alone. Five past midnight checks
// that hour 0 is written as 12.
test('a chart shows the clock, the date or both', () => {
  const time = new Date(2026, 0, 3, 0, 5).getTime();
  const now = Date.now() / 1000;
  expect(formatDateTime(time, '5m', 0)).toBe('12:05 AM');
  expect(formatDateTime(time, '1W', now)).toBe('12:05 AM');
  expect(formatDateTime(time, '1W', 0)).toBe('03/01/2026');
  expect(formatDateTime(time, '4H', 0)).toBe('03/01/2026, 12:05 AM');
});
