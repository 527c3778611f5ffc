import {
  formatCurrencyAmount,
  formatRampAssetSymbol,
  formatRampMoney,
  getRampBuyQuickAmounts,
  getRampNetworkLabel,
} from './rampTexts';
import { getRampUsStateName, US_RAMP_STATE_OPTIONS } from './usStates';

test('money is readable in every language, and odd input stays as it came', () => {
  const symbol = { currencyDisplay: 'symbol' } as const;
  expect(formatRampMoney(12.5, ' usd', 'en-US', symbol)).toBe('$12.50');
  expect(formatRampMoney('12.5', 'USD')).toBe('USD\u00a012.50');
  const arabic = formatRampMoney(12.5, 'USD', 'ar-EG', symbol);
  expect([arabic.at(0), arabic.at(-1)]).toEqual(['\u2068', '\u2069']);
  expect(formatRampMoney(12.5, 'USD', 'ar-EG', { ...symbol, isolateForRtl: false })).toBe(
    arabic.slice(1, -1),
  );
  expect(['abc', '', 12].map((amount) => formatRampMoney(amount, 'x'))).toEqual(['X abc', 'X 0', 'X 12.00']);
  expect([25, '25.5', 'abc', '', null].map((value) => formatCurrencyAmount(value, 'USD'))).toEqual([
    '$25',
    '$25.50',
    'abc USD',
    '0 USD',
    '0 USD',
  ]);
  expect(formatCurrencyAmount(25, '??')).toBe('25.00 ??');
});

test('assets, networks and states have names for people', () => {
  expect(['usdc_base', 'USDC_BASE_ETH', 'sol'].map(formatRampAssetSymbol)).toEqual([
    'USDC',
    'USDC_BASE',
    'SOL',
  ]);
  expect(['SOL', 'arbitrum-one', 'bsc', ' '].map(getRampNetworkLabel)).toEqual([
    'Solana',
    'Arbitrum One',
    'BNB Smart Chain',
    undefined,
  ]);
  expect([getRampUsStateName('ca '), getRampUsStateName('XX')]).toEqual(['California', undefined]);
  expect(new Set(US_RAMP_STATE_OPTIONS.map(({ code }) => code)).size).toBe(56);
});

test.each([
  [20, 5000, undefined, [20, 50, 100, 200]],
  [150, 1000, undefined, [150, 200, 500, 1000]],
  [1, undefined, undefined, [1, 2, 5, 10]],
  [5, 30, undefined, [5, 10, 20]],
  [0.5, 100, undefined, []],
  [6000, 5000, undefined, []],
  [10, 100, 0, []],
])('from %p to %p, %p amounts are offered: %p', (minimum, maximum, count, amounts) => {
  expect(getRampBuyQuickAmounts(minimum, maximum, count)).toEqual(amounts);
});
