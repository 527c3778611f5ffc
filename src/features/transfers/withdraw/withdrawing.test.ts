import { steerBridges } from '@sandbox/services/chains/bridgeRequests.ts';
import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { act, waitFor } from '@testing-library/react';
import { startWithdrawing } from './withdrawing.fixture';
import { listWithdrawTargets, showWithdrawAmount } from './withdrawTargets';

const AMOUNT = 25_000_000n;

test('cash of Polymarket arrives on Base as the review says, however often somebody slides', async () => {
  const { now, clock, cash, received, review, confirm, reach } = await startWithdrawing();
  const [before, held] = [cash(), received()];
  const quote = await review('25');
  expect(now().target).toMatchObject({ chainId: 8453, token: { symbol: 'USDC' } });
  confirm();
  confirm();
  await reach('pending');
  clock.skip(6000);
  await reach('delivered');
  expect(before.polymarket - cash().polymarket).toBe(AMOUNT);
  expect(received() - held).toBe(BigInt(quote?.details.currencyOut.amount ?? 0));
  expect(now().flow).toMatchObject({ submissionStatus: 'success', destinationName: 'Base' });
});

test('dollars in perps are gathered before they leave the exchange', async () => {
  const exchange = { spot: '10', perps: '30' };
  const withdrawing = await startWithdrawing({ platform: 'hyperliquid' }, exchange);
  const { now, clock, cash, received, review, confirm, reach } = withdrawing;
  const [before, held] = [cash(), received()];
  const quote = await review('32.5');
  expect(quote?.details.currencyIn.amount).toBe('3250000000');
  expect(now().targets.map(({ appChain }) => appChain)).not.toContain('hyperliquid');
  confirm();
  await reach('pending');
  clock.skip(6000);
  await reach('delivered');
  expect(before.hyperliquid - cash().hyperliquid).toBe(32_500_000n);
  expect(received() - held).toBe(BigInt(quote?.details.currencyOut.amount ?? 0));
});

test('a quote is for what was asked last, and only that', async () => {
  const { sandbox, now, cash, review, confirm } = await startWithdrawing();
  const before = cash();
  await review('25');
  act(() => now().chooseTarget('solana-USDC'));
  expect(now().flow.quote).toBeUndefined();
  expect(now().isReviewing).toBe(false);
  confirm();

  // The answer for the old amount comes after the new one was entered.
  sandbox.faults.add({ kind: 'late', path: /relay\/deposit-address-quote/, delayMs: 200 });
  act(() => now().enterAmount('30'));
  act(() => void now().review());
  await waitFor(() => expect(now().flow.isFetchingQuote).toBe(true));
  act(() => now().enterAmount('3'));
  await new Promise((resolve) => setTimeout(resolve, 400));
  expect(now().flow).toMatchObject({ quote: undefined, isFetchingQuote: false, error: undefined });
  confirm();
  expect(cash()).toEqual(before);
});

test.each([
  ['the payment', /wallet-tx\/execute$/, 1],
  ['Relay', /relay\/status/, 3],
])('a lost answer of %s sends nothing twice, also after a restart', async (_, path, times) => {
  const { sandbox, person, clock, cash, now, review, confirm, reach, reopen } = await startWithdrawing();
  const before = cash();
  steerBridges(sandbox, person.id, 'pending');
  await review('25');
  sandbox.faults.add({ kind: 'lose-answer', path, times });
  confirm();
  await reach('pending');
  expect(now().flow.error).toBeUndefined();

  await reopen();
  await reach('pending');
  expect(now().flow).toMatchObject({ submittedAmount: '25', destinationName: 'Base' });
  // Somebody who asks for the same once more gets the first one.
  act(() => now().startAgain());
  await review('25');
  confirm();
  await reach('pending');
  steerBridges(sandbox, person.id);
  clock.skip(6000);
  await reach('delivered');
  expect(before.polymarket - cash().polymarket).toBe(AMOUNT);
});

test('what was refused can be tried again; what came back is said so', async () => {
  const { sandbox, person, clock, cash, now, review, confirm, reach } = await startWithdrawing();
  const before = cash();
  sandbox.faults.add({ kind: 'error', status: 422, path: /wallet-tx\/typed-data$/ });
  await review('25');
  confirm();
  await waitFor(() => expect(now().flow.error).toBeTruthy());
  expect(now()).toMatchObject({ isReviewing: false, flow: { isSubmitted: false } });

  steerBridges(sandbox, person.id, 'refunds');
  await review('25');
  expect(now().flow.error).toBeUndefined();
  confirm();
  await reach('pending');
  clock.skip(6000);
  await reach('refunded');
  // As the dollar that cash is made from, which the app offers to turn back.
  expect(before.polymarket - cash().polymarket).toBe(AMOUNT);
  const { asset } = tokenBySymbol('polygon', 'USDC.e');
  expect(balanceOf(sandbox, 'polygon', person.venue, asset)).toBe(AMOUNT);
  act(() => now().startAgain());
  expect(now().flow.submitted).toBeUndefined();
});

test('more than there is, or nothing, is not asked for', async () => {
  const { sandbox, now, review } = await startWithdrawing();
  sandbox.faults.add({ kind: 'error', status: 500, path: /relay/, times: Number.POSITIVE_INFINITY });
  for (const [amount, error] of [
    ['0', 'Enter a valid amount'],
    ['9999999', 'Insufficient balance'],
  ] as const) {
    await review(amount);
    expect(now().flow).toMatchObject({ quote: undefined, error });
  }
});

test('amounts are shown to the cent, and cash goes only where the person has a wallet', () => {
  expect(['', '2.5', '.', '1234.567'].map(showWithdrawAmount)).toEqual(['0.00', '2.50', '0.00', '1234.56']);
  const targets = listWithdrawTargets('polymarket', (chain) => (chain === 'solana' ? '' : '0x1'));
  expect(targets.map(({ id }) => id)).toEqual(['hyperliquid-USDC', 'bsc-USDC', 'bsc-USDT', 'base-USDC']);
});
