import { getScaledCandleLookbackMs } from './candleLookback';
import {
  calculatePnl,
  derivePerpsOrderProtectionType,
  derivePerpsOrderTriggerPrice,
  extractErrorMessage,
  formatTimestamp,
  normalizeNumber,
  normalizeSymbol,
  parseLiquidity,
  parseSide,
} from './values';

test('symbols have a lower-case dex and an upper-case coin', () => {
  expect(['XYZ:Gold', 'eth', 'a:b:c', ''].map(normalizeSymbol)).toEqual(['xyz:GOLD', 'ETH', 'a:B', '']);
});

test.each([
  ['long', ['Close Short', 'Open Long', 'B', 'Buy']],
  ['short', ['Close Long', 'Open Short', 'Sell', 'Ask']],
  [undefined, ['A', 1, null]],
])('the side of a trade is %s for %j', (side, values) => {
  expect(values.map(parseSide)).toEqual(values.map(() => side));
});

test('only a whole number converts', () => {
  expect(['', null, ' 12.5 ', true].map(normalizeNumber)).toEqual([0, 0, 12.5, 1]);
  for (const value of ['12abc', undefined, 'Infinity', [], {}])
    expect(normalizeNumber(value)).toBeUndefined();
});

test.each([
  [{ orderType: 'Take Profit Market' }, 'takeProfit'],
  [{ orderType: 'Stop Limit', isPositionTpsl: true, isTrigger: true }, 'stopLoss'],
  [{ tpsl: ' ', t: { trigger: { tpsl: 'SL' } } }, 'stopLoss'],
  [{ type: 'stop', trigger: { tpsl: 'tp' } }, 'takeProfit'],
  [{ orderType: 'Limit', isPositionTpsl: true, isTrigger: true }, 'takeProfit'],
  [{ orderType: 'Limit', isTrigger: true }, undefined],
])('the protection of %j is %s', (order, type) => {
  expect(derivePerpsOrderProtectionType(order)).toBe(type);
});

test('the trigger price is the first that is a number', () => {
  expect(derivePerpsOrderTriggerPrice({ triggerPx: 'n/a', t: { trigger: { triggerPx: '7.5' } } })).toBe(7.5);
  expect(derivePerpsOrderTriggerPrice({ trigger: 'soon' })).toBeUndefined();
  expect(derivePerpsOrderTriggerPrice({ triggerPx: null, trigger: { triggerPx: '7.5' } })).toBe(0);
});

test.each([
  [{ currentPrice: 110 }, { pnl: -20, pnlPercent: -40 }],
  [
    { currentPrice: 110, side: 'long' as const },
    { pnl: 20, pnlPercent: 40 },
  ],
  [
    { currentPrice: 0, unrealizedPnl: 3, returnOnEquity: 0.05 },
    { pnl: 3, pnlPercent: 5 },
  ],
  [
    { currentPrice: 0, unrealizedPnl: 5 },
    { pnl: 5, pnlPercent: 10 },
  ],
  [
    { currentPrice: 90, marginUsed: 0, unrealizedPnl: 3 },
    { pnl: 20, pnlPercent: 0 },
  ],
])('a position with %j has %j', (change, result) => {
  expect(calculatePnl({ side: 'short', sizeAbs: 2, entryPrice: 100, marginUsed: 50, ...change })).toEqual(
    result,
  );
});

test('a refusal in the result comes before a thrown error', () => {
  const thrown = new Error('thrown');
  expect(extractErrorMessage({ success: false, error: 'refused' }, true, thrown, 'other')).toBe('refused');
  expect(extractErrorMessage({ success: false }, true, thrown, 'other')).toBe('other');
  expect(extractErrorMessage(undefined, true, thrown, 'other')).toBe('thrown');
  expect(extractErrorMessage({ success: true }, false, thrown, 'other')).toBeUndefined();
});

test('times are on the 24-hour clock, on which the day begins at 00', () => {
  const time = new Date(2026, 2, 5, 0, 7, 9).getTime();
  expect(formatTimestamp(time)).toBe('00:07:09');
  expect(formatTimestamp(time, 'datetime')).toBe('Mar 5, 00:07');
  expect([formatTimestamp(0), formatTimestamp(Number.POSITIVE_INFINITY)]).toEqual(['--', '--']);
});

test('only a flag tells the liquidity', () => {
  expect([true, false, 'true'].map(parseLiquidity)).toEqual(['taker', 'maker', undefined]);
});

test('a month is not a minute, and an unknown interval looks back a week', () => {
  expect(['1m', '1M', '45m', 'constructor'].map(getScaledCandleLookbackMs)).toEqual([
    36_000_000, 31_536_000_000, 604_800_000, 604_800_000,
  ]);
});
