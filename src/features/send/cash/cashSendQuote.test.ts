import { steerHabits } from '@sandbox/world/money/habits.ts';
import { cashOf } from '@sandbox/world/money/pockets.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { POLYGON_PUSD_ADDRESS, POLYGON_USDC_ADDRESS } from '@/core/chains/polygonTokens';
import type { RelayQuote } from '@/features/transfers/relay/relayRecords';
import { getDeliveryNetwork } from '../deliveryNetworks';
import { findCashAmountProblem } from './cashAmount';
import {
  buildCashSendRequest,
  summarizeCashSendFee,
  summarizeCashSendQuote,
  validateCashSendQuote,
} from './cashSendQuote';
import { useCashSendContext } from './useCashSendContext';
import { useCashSendQuote } from './useCashSendQuote';

const FRIEND = '0xAb5801a7D398351b8bE11C439e05C5B3259aeC9B';
const ACCOUNT = `0x${'ac'.repeat(20)}`;

const inputFor = (amountUsd: string, key = 'base') => ({
  amountUsd,
  recipientAddress: FRIEND,
  network: getDeliveryNetwork(key) ?? null,
  proxyAddress: ACCOUNT,
  useDepositAddress: true,
});

test.each<[string, string | undefined]>([
  ['5', '5000000'],
  ['0.000001', '1'],
  ...['', '0', '5.', 'five', '0.0000001'].map((text): [string, undefined] => [text, undefined]),
])('"%s" dollars are %s base units', (amountUsd, amount) => {
  expect(buildCashSendRequest(inputFor(amountUsd))?.amount).toBe(amount);
});

test('an account pays in the way of its kind', () => {
  const deposit = buildCashSendRequest(inputFor('5'));
  expect(deposit).toMatchObject({
    originCurrency: POLYGON_USDC_ADDRESS,
    refundTo: ACCOUNT,
    useDepositAddress: true,
  });
  const safe = buildCashSendRequest({ ...inputFor('5'), useDepositAddress: false });
  expect(safe).toMatchObject({ originCurrency: POLYGON_PUSD_ADDRESS, user: ACCOUNT, recipient: FRIEND });
  expect(safe).not.toHaveProperty('refundTo');
});

test.each([
  [{ gas: '0.123', relayer: 0.2, app: 0 }, '0.32'],
  [{ gas: 0.1, subsidized: 5 }, '0.00'],
  [{}, '0.00'],
  [{ gas: 'free', relayer: 1 }, '1.00'],
])('fees of %j come to $%s', (fees, total) => {
  const amounts = Object.entries(fees).map(([name, amountUsd]) => [name, { amountUsd }]);
  expect(summarizeCashSendFee({ fees: Object.fromEntries(amounts) })).toBe(total);
});

test('dollars on BNB Chain have 18 decimals, and a quote that says otherwise is refused', () => {
  const network = getDeliveryNetwork('bsc');
  const request = buildCashSendRequest(inputFor('5', 'bsc'));
  if (!network || !request) throw new Error('BNB Chain is missing');
  const quoteWith = (decimals: number, requestId?: string): RelayQuote => ({
    receivedAt: Date.now(),
    steps: [{ id: 'deposit', requestId, depositAddress: FRIEND, items: [] }],
    fees: {},
    details: {
      recipient: FRIEND,
      currencyIn: { amount: '5000000', currency: { chainId: 137, address: POLYGON_USDC_ADDRESS } },
      currencyOut: {
        minimumAmount: '4990000000000000000',
        currency: { chainId: 56, address: network.tokenAddress, decimals },
      },
    },
  });
  const quote = quoteWith(18, 'request');
  const check = validateCashSendQuote(quote, request, network);
  if (!check.valid) throw new Error(check.message);
  // Without an amount of its own, the least that arrives is promised.
  expect(summarizeCashSendQuote(quote, check, network)).toMatchObject({
    receiveAmount: '4.99',
    minimumReceiveAmount: '4.99',
    receiveSymbol: 'USDC',
    etaSeconds: null,
  });
  expect(validateCashSendQuote(quoteWith(6, 'request'), request, network).valid).toBe(false);
  // Nobody could ever say what became of it.
  expect(validateCashSendQuote(quoteWith(18), request, network).valid).toBe(false);
});

test('each network has its limits', () => {
  const problem = (amountUsd: string, key: string) =>
    findCashAmountProblem(amountUsd, getDeliveryNetwork(key) ?? null);
  expect([problem('2', 'base'), problem('20', 'ethereum'), problem('50000', 'base')]).toEqual(
    Array(3).fill(undefined),
  );
  expect(problem('1.99', 'base')).toContain('$2.00 on Base');
  expect(problem('19.99', 'ethereum')).toContain('$20.00 on Ethereum');
  expect(problem('50000.01', 'base')).toContain('$50,000.00');
});

test('only cash on Polymarket can be sent', async () => {
  const { sandbox, person, result } = await renderAppHook(() => useCashSendContext());
  await waitFor(() => expect(result.current.isBalanceReady).toBe(true));
  const { polymarket, hyperliquid } = cashOf(sandbox, person.id);
  expect(Number(hyperliquid.free)).toBeGreaterThan(0);
  expect(Number(result.current.balance) * 1e6).toBe(Number(polymarket.free));
  expect(result.current).toMatchObject({ proxyAddress: person.venue, useDepositAddress: true });
});

test('the answer to an earlier question is dropped, whenever it comes', async () => {
  const { sandbox, person } = await startTestApp();
  steerHabits(sandbox, []);
  const { result, rerender } = await renderAppHook(
    (amountUsd: string) =>
      useCashSendQuote({ ...inputFor(amountUsd), proxyAddress: person.venue, enabled: true }),
    { initialProps: '' },
  );
  sandbox.faults.add({ kind: 'late', path: /deposit-address-quote/, delayMs: 500 });
  rerender('10');
  rerender('20');
  await waitFor(() => expect(result.current.status).toBe('ready'));
  expect(result.current.secondsLeft).toBe(30);
  await new Promise((resolve) => setTimeout(resolve, 700));
  expect(result.current.quote?.details.currencyIn.amount).toBe('20000000');
});
