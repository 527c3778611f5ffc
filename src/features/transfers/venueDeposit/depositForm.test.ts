import {
  type DepositForm,
  deleteDepositKey,
  getMaxInput,
  getSpendable,
  normalizeDepositForm,
  startDepositForm,
  typeDepositKey,
} from './depositForm';
import { summarizeDepositQuote } from './depositQuote';
import { type DepositToken, getAmountBucket, toRelayCurrency } from './depositSource';
import type { DepositSource } from './useDepositSources';

const source: DepositSource = {
  id: 'base:eth',
  chainID: 'base',
  address: 'base:native',
  symbol: 'ETH',
  decimals: 18,
  name: 'Ether',
  label: 'ETH',
  network: 'Base',
  quantityRaw: '1234567890000000000',
};
const type = (keys: string, decimals = 6) =>
  [...keys].reduce((amount, key) => typeDepositKey(amount, key, decimals), '');

test('keys that can’t follow change nothing', () => {
  expect([type('1..5'), type('.'), type('1.2345678'), type('7.5', 0)]).toEqual([
    '1.5',
    '.',
    '1.234567',
    '7.',
  ]);
  expect([deleteDepositKey('1.234567', false), deleteDepositKey('1.234567', true)]).toEqual([
    '1.23456',
    '1.2',
  ]);
});

test('all of a token is what the fee leaves of it, cut toward zero', () => {
  expect(getMaxInput(getSpendable(source, 0) ?? '', 6)).toBe('1.234567');
  expect(getSpendable(source, 0.0002)).toBe('1.234367889999999999');
  expect(getMaxInput(getSpendable(source, 2) ?? '', 6)).toBe('');
  expect(getSpendable({ ...source, quantityRaw: undefined }, 0)).toBeUndefined();
});

test('a form for another venue begins anew, and takes the first token that is known', () => {
  const entered: DepositForm = { ...startDepositForm('polymarket', undefined), amountInput: '5' };
  expect(normalizeDepositForm(entered, 'polymarket', source)).toEqual({ ...entered, selectedToken: source });
  expect(normalizeDepositForm(entered, 'hyperliquid', source)).toEqual(
    startDepositForm('hyperliquid', source),
  );
});

test.each([
  ['0.004', '<$0.01'],
  ['0', '$0.00'],
  ['1.239', '$1.24'],
  ['much', undefined],
  [undefined, undefined],
])('a fee of %s reads %s', (amountUsd, fee) => {
  const details = { currencyIn: {}, currencyOut: { amountFormatted: '24.9512' }, timeEstimate: 30 };
  const summary = summarizeDepositQuote({ details, fees: { relayer: { amountUsd } } });
  expect(summary).toEqual({ receive: '24.95', fee, feeOnTopUsd: 0, time: '~30s' });
});

test('reports know amounts only by their size', () => {
  const amounts = ['', 'x', '0', '9.99', '10', '50', '100', '500'];
  expect(amounts.map(getAmountBucket)).toEqual([
    'none',
    'none',
    'none',
    'lt_10',
    '10_49',
    '50_99',
    '100_499',
    'gte_500',
  ]);
});

test.each<[Partial<DepositToken>, string]>([
  [{ chainID: 'solana', address: 'solana:native', isNative: true }, '1'.repeat(32)],
  [{ chainID: 'base', address: 'base:native', isNative: true }, `0x${'0'.repeat(40)}`],
  [{ chainID: 'base', address: '0xAb' }, '0xAb'],
  [{ chainID: 'hyperliquid', address: '' }, `0x${'0'.repeat(32)}`],
])('the bridge knows %j as %s', (token, currency) => {
  expect(toRelayCurrency({ ...source, ...token })).toBe(currency);
});
