/*
 * Checks the wording of deposit texts against exact strings, so a changed phrase, separator or
 * rounding rule shows up here. Records come from `receiptOf`, and a test overrides the fields it
 * is about. Amounts are tried first, then the title, network and date made from a record, then the
 * strip that joins them, and last the status texts for the address on screen.
 */
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { receiptOf } from './deposit.fixture';
import {
  receiptAmount,
  receiptDate,
  receiptNetwork,
  receiptOutcome,
  receiptStrip,
  receiptTitle,
  statusBannerDescription,
  statusLabel,
} from './receiptTexts';

// With a whole part above zero two decimals are kept, otherwise six; zeros at the end go. `9.995`
// carries into the whole part, `0.00000049` is too small to show but isn't zero, and null stands
// for text that isn't a plain decimal.
test.each([
  ['1234.5', '1,234.5'],
  ['1234567.891', '1,234,567.89'],
  ['1.999', '2'],
  ['9.995', '10'],
  ['1.005', '1.01'],
  ['1.10', '1.1'],
  ['000123.4', '123.4'],
  ['0.1234565', '0.123457'],
  ['0.9999999', '1'],
  ['0.0000005', '0.000001'],
  ['0.00000049', '<0.000001'],
  ['0.000', '0'],
  ['100', '100'],
  ['', null],
  ['-1', null],
  ['1e3', null],
  ['1.', null],
  ['.5', null],
  [undefined, null],
])('the amount %p reads %p', (text, amount) => {
  expect(receiptAmount(text)).toBe(amount);
});

test('a title needs a real asset, a network a real name', () => {
  expect(receiptTitle(receiptOf({ amountFormatted: '1234.5' }))).toBe('1,234.5 USDC');
  // The explicit `undefined` overrides what the fixture holds, so the title must fall back on the
  // raw amount: 1234500000 with 6 decimals is 1,234.5.
  const untold = { amountFormatted: undefined, originDecimals: 6 };
  expect(receiptTitle(receiptOf({ ...untold, amount: undefined }))).toBe('USDC');
  expect(receiptTitle(receiptOf({ ...untold, amount: '1234500000' }))).toBe('1,234.5 USDC');
  expect(receiptTitle(receiptOf({ assetSymbol: 'Token' }))).toBe('Crypto deposit');
  // 146 isn't in the table of chain names, so there the record's own name is used.
  const network = (originChainId: string, originNetworkName = 'Sonic') =>
    receiptNetwork(receiptOf({ originChainId, originNetworkName }));
  expect([network('eip155:8453'), network('1151111081099710'), network('146')]).toEqual([
    'Base',
    'Solana',
    'Sonic',
  ]);
  expect(network('98765', 'Chain 98765')).toBe('Crypto transfer');
});

test('the date is that of the transfer, with its year only when that is another', () => {
  const year = new Date().getFullYear();
  // Month 4 is May, counted from zero. Both times are built in local time, so 9:05 holds in
  // whatever time zone the test runs.
  const createdTimeMs = new Date(year - 1, 4, 17, 9, 5).getTime();
  const createdAt = new Date(year, 4, 18, 9, 5).toISOString();
  expect(receiptDate(receiptOf({ createdAt }))).toMatch(/May 18.*9:05/);
  expect(receiptDate(receiptOf({ createdAt }))).not.toContain(String(year));
  // The bridge's time differs from `createdAt` in day and year, which shows that it wins.
  const bridged = receiptOf({ createdAt, childRefs: { bridge: { createdTimeMs } } });
  expect(receiptDate(bridged)).toMatch(new RegExp(`May 17, ${year - 1}.*9:05`));
  expect(receiptDate(receiptOf({ createdAt: 'some day' }))).toBe('');
});

test('a strip says how far the deposit is and where it goes', () => {
  // An empty `createdAt` leaves the date out, so the description can be compared exactly.
  const strip = (status: 'completed' | 'failed' | 'waiting', balance?: string) =>
    receiptStrip(receiptOf({ status, createdAt: '' }), balance);
  expect(strip('completed', 'Cash')).toEqual({
    status: 'success',
    title: '25 USDC added to Cash',
    description: 'Solana',
  });
  expect(receiptStrip(receiptOf({ status: 'completed' }), 'Cash', true).title).toBe(
    '•••• USDC added to Cash',
  );
  expect(strip('failed')).toMatchObject({ status: 'attention', title: '25 USDC needs attention' });
  expect(strip('waiting')).toEqual({
    status: 'processing',
    title: '25 USDC on the way',
    description: 'Solana · adding to your wallet',
  });
});

test('only a deposit into Cash speaks of Cash', () => {
  const outcomes = (destination: 'polymarket' | 'crypto') =>
    (['completed', 'processing'] as const).map((status) => receiptOutcome({ status, destination }));
  expect(outcomes('polymarket')).toEqual(['Added to Cash', 'On its way to Cash']);
  expect(outcomes('crypto')).toEqual(['Added to your wallet', 'On its way to your wallet']);
});

test('a provider that sees no transfers is not waited for', () => {
  expect(statusLabel('waiting', 'native-wallet')).toBe('Address ready');
  // An unknown status reads like `waiting`.
  expect(statusLabel('unheard-of', 'relay-deposit-address')).toBe('Waiting for deposit');
  expect(statusLabel('waiting')).toBe('Waiting for deposit');
  const describe = (status: DepositIntent['status']) =>
    statusBannerDescription({ status, provider: 'native-wallet', destination: 'polymarket' });
  expect(describe('waiting')).toMatch(/^Use this address/);
  // Once a deposit is detected, even a passive provider gets the sentence about automatic updates.
  expect(describe('detected')).toMatch(/^This updates/);
  expect(describe('completed')).toBe('Added to Cash');
  expect(describe('failed')).toBe('Open the deposit below for its reference and support.');
});
