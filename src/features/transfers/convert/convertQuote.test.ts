import { POLYGON_PUSD_ADDRESS as PUSD } from '@/core/chains/polygonTokens';
import { getRelayDepositAddress, getRelayRequestId, listRelayItems } from '../relay/relayQuoteSteps';
import type { RelayQuote } from '../relay/relayRecords';
import { readRelayQuote } from '../relay/relayRecords';
import { assetOf } from './convertibleAssets.fixture';
import { classifyConvertQuoteError, rawToUi, summarizeConvertQuote, uiToRaw } from './convertQuote';
import { convertSpendable } from './convertSpendable';
import { compareQuotes } from './useConvertForm';

test.each([
  ['1.5', 2, '150'],
  ['0.005', 3, '5'],
  ['1.239', 2, '123'],
  ['.5', 2, '50'],
  ['1,000', 0, '1000'],
  ['7.', 6, '7000000'],
  ['', 6, '0'],
])('%p with %p decimals is %p', (amount, decimals, raw) => {
  expect(uiToRaw(amount, decimals)).toBe(raw);
});

test('amounts beyond what a number can hold read as nothing', () => {
  expect([rawToUi('1500000', 6), rawToUi('9'.repeat(400), 0)]).toEqual([1.5, 0]);
});

const POL = 10n ** 18n;
test.each([
  ['0.5 POL', assetOf('polygon', 'POL', POL / 2n), String((3n * POL) / 10n), 0.2],
  ['0.2 POL', assetOf('polygon', 'POL', POL / 5n), '0', 0.2],
  ['0.1 POL', assetOf('polygon', 'POL', POL / 10n), '0', 0.1],
  ['0.1 SOL', assetOf('solana', 'SOL', 100_000_000n), '97000000', 0.003],
  ['5 USDC', assetOf('base', 'USDC', 5_000_000n), '5000000', 0],
])('of %s enough stays to pay for gas', (_, asset, maxRaw, reservedUiAmount) => {
  expect(convertSpendable(asset)).toMatchObject({ maxRaw, reservedUiAmount });
});

const quoteOf = (outUsd: unknown, fees: Record<string, unknown> = {}): RelayQuote =>
  readRelayQuote({
    steps: [],
    details: { currencyIn: {}, currencyOut: { amountUsd: outUsd }, timeEstimate: 12 },
    fees: Object.fromEntries(Object.entries(fees).map(([name, amountUsd]) => [name, { amountUsd }])),
  });
const asset = { decimals: 6, uiAmount: 20 };
const OWNER = `0x${'2'.repeat(40)}`;

test.each([
  [
    'a subsidy covers the fees',
    quoteOf('9.996', { gas: '0.10', relayer: 0.05, subsidized: '0.2' }),
    10,
    0,
    1,
  ],
  [
    'what is no number counts as nothing',
    quoteOf('much', { gas: '?', relayer: '0.126' }),
    0,
    0.13,
    undefined,
  ],
])('%s', (_, quote, outUsd, feeUsd, rateUsd) => {
  expect(summarizeConvertQuote(quote, asset, '10000000')).toEqual({
    outUsd,
    outFormatted: outUsd.toFixed(2),
    feeUsd,
    feeOnTopUsd: 0,
    feeCoveredByNuvra: feeUsd === 0,
    etaSeconds: 12,
    rateUsd,
  });
});

test('the next version of quotes says the same in other words, and has no price for some dollars', () => {
  const dollars = (amount: string) => ({
    amount,
    amountUsd: null,
    currency: { chainId: 137, address: PUSD },
  });
  const quote = readRelayQuote({
    requestId: '0x01',
    steps: [
      { id: 'approve', data: { to: PUSD } },
      { id: 'authorize', data: { to: OWNER } },
    ],
    depositAddress: { address: OWNER },
    details: { currencyIn: dollars('10000000'), currencyOut: dollars('9750000') },
    originGas: { amountUsd: '0.1' },
    fees: {
      execution: { amountUsd: '0.05' },
      swap: { amountUsd: 0.02 },
      platform: { amountUsd: null, amount: '180000' },
      app: { amountUsd: null },
      sponsored: { amountUsd: '0.1' },
      currency: dollars('0').currency,
    },
  });
  expect(summarizeConvertQuote(quote, asset, '10000000')).toMatchObject({ outUsd: 9.75, feeUsd: 0.25 });
  expect(listRelayItems(quote)).toEqual([{ data: { to: PUSD } }, { data: { to: OWNER } }]);
  expect([getRelayRequestId(quote), getRelayDepositAddress(quote)]).toEqual(['0x01', OWNER]);
});

test.each([
  ['Amount TOO LOW for this route', 'below-minimum'],
  ['No swap routes found', 'unsupported-route'],
  ['insufficient liquidity', 'unsupported-route'],
  ['Internal error', 'network'],
])('"%s" is %s', (message, kind) => {
  expect(classifyConvertQuoteError(message)).toBe(kind);
});

test('only a new price for the same amount is worth telling', () => {
  const first = compareQuotes(undefined, '10', 10);
  expect(first.changeUsd).toBeUndefined();
  const more = compareQuotes(first, '10', 10.01);
  expect(more.changeUsd).toBe(0.01);
  expect(compareQuotes(more, '10', 10.01).changeUsd).toBe(0.01);
  expect(compareQuotes(more, '10', 9.98).changeUsd).toBe(-0.03);
  expect(compareQuotes(more, '20', 20).changeUsd).toBeUndefined();
});
