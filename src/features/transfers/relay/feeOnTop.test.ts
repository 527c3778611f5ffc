import { getFeeOnTop, getFeeWithin } from './feeOnTop';

test.each([
  ['a fee beside the amount', '30000000', { amount: '30090000', amountUsd: '30.0900' }, 0.09, 0.09],
  ['a fee out of the amount', '30000000', { amount: '30000000', amountUsd: '30' }, 0, 0.18],
  ['what only rounding adds', '30000001', { amount: '30001000', amountUsd: '30.001' }, 0, 0.18],
  ['an amount that is rounded down', '30000001', { amount: '30000000', amountUsd: '30' }, 0, 0.18],
  ['a fee in coins', '50000000000000000', { amount: '50150000000000000', amountUsd: 48.92 }, 0.15, 0.03],
  ['what nobody says', '30000000', {}, 0, 0.18],
])('%s', (_, asked, currencyIn, onTop, within) => {
  const fee = getFeeOnTop({ asked, details: { currencyIn, currencyOut: {} } });
  expect(fee).toBeCloseTo(onTop, 2);
  expect(getFeeWithin(0.1792, fee)).toBe(within);
});
