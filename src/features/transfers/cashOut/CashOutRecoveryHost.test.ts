import { orderPayout, payDeposit } from '@sandbox/testing/payout.ts';
import { renderApp } from '@test/renderApp';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { createElement } from 'react';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { useCashOutAttemptStore } from './attemptStore';
import { CashOutRecoveryHost, cashOutObserverRefetchInterval } from './CashOutRecoveryHost';

test('a cash-out from another device is followed to its end, and once cleared does not come back', async () => {
  const { sandbox, person } = await renderAppHook(CashOutRecoveryHost, { sockets: true });
  const account = String(person.id);
  const attempt = () => useCashOutAttemptStore.getState().attempts[account];
  const client = getPredictionsClient();
  const cashOutId = 'another-device';
  await client.createCashOut({ cashOutId, amount: '50000000', source: 'wallet_usdc', fiatCurrency: 'USD' });
  sandbox.cutSockets();
  const reach = (stage: string) =>
    waitFor(() => expect(attempt()).toMatchObject({ record: { stage } }), { timeout: 10_000 });
  await reach('choose_payout');

  const sale = orderPayout(sandbox, person.id, cashOutId, '50');
  await client.reportCashOutPayout(cashOutId);
  await client.reportCashOutDeposit(cashOutId, { txHash: payDeposit(sandbox, sale) });
  await reach('settled');
  act(() => useCashOutAttemptStore.getState().clear(account, cashOutId));
  const reads = jest.spyOn(client, 'getActiveCashOut');
  sandbox.cutSockets();
  await waitFor(() => expect(reads.mock.results.length).toBeGreaterThan(1), { timeout: 10_000 });
  expect(attempt()).toBeUndefined();
}, 30_000);

test('a cash-out that was closed before the backend heard of it is forgotten after a while, and told', async () => {
  const { person } = await renderApp(createElement(CashOutRecoveryHost));
  const account = String(person.id);
  const reads = jest.spyOn(getPredictionsClient(), 'getCashOut');
  const start = (cashOutId: string, minutesAgo: number, known: object = {}) =>
    act(() => {
      const createdAt = Date.now() - minutesAgo * 60_000;
      const attempt = { cashOutId, ownerAccount: account, createdAt, ...known };
      useCashOutAttemptStore.getState().start(account, attempt);
    });
  const attempt = () => useCashOutAttemptStore.getState().attempts[account];
  // What the backend has forgotten since has been paid long ago.
  for (const known of [{ isKnown: true }, { notified: true }]) {
    start('paid', 100_000, known);
    await waitFor(() => expect(attempt()).toBeUndefined(), { timeout: 10_000 });
  }
  expect(document.body.textContent).not.toContain('could not be started');
  start('late', 4);
  await waitFor(() => expect(reads.mock.results.length).toBeGreaterThan(1), { timeout: 10_000 });
  expect(attempt()).toBeDefined();
  start('lost', 5);
  await waitFor(() => expect(attempt()).toBeUndefined(), { timeout: 10_000 });
  await waitFor(() => expect(document.body.textContent).toContain('Cash out could not be started.'));
}, 30_000);

test('polling only makes up for lost signals', () => {
  expect([
    cashOutObserverRefetchInterval({ open: true, streamConnected: true }),
    cashOutObserverRefetchInterval({ open: true, streamConnected: false }),
    cashOutObserverRefetchInterval({ open: false, streamConnected: true }),
  ]).toEqual([15_000, 3000, false]);
});
