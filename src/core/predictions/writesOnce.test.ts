/*
 * Runs client calls against a sandbox that refuses their token, and counts how often each reaches
 * `fetch`. Calls that change something must go out once, while plain reads may go out a second
 * time.
 */
import { connectSandbox } from '../../../jest/sandbox';
import { NuvraPredictionsClient } from './NuvraPredictionsClient';

type Call = (client: NuvraPredictionsClient) => Promise<unknown>;

const purchase = {
  purchaseId: 'purchase-0001',
  marketId: '1',
  platform: 'polymarket',
  amountUsd: '5',
} as const;
const welcome = { purchaseId: 'purchase-0001', marketId: '1', accountId: 'managed:0x1', outcomeIndex: 0 };
const execution = { purchaseId: 'purchase-0001', preparationId: 'preparation-1', authorizations: [] };
const cashOut = { cashOutId: 'cash-out-0001', amount: '5', source: 'cash', fiatCurrency: 'USD' } as const;
const signed = { kind: 'hip4_send_asset', authorizationId: 'a', signature: '0x1' } as const;

// Each row holds a label, the call and the number of sends expected of it.
test.each<[string, Call, number]>([
  ['preparing a purchase', (client) => client.preparePredictionPurchase(purchase), 1],
  ['preparing the first one', (client) => client.prepareWelcomePredictionPurchase(welcome), 1],
  ['executing a purchase', (client) => client.executePredictionPurchase(execution), 1],
  ['creating a cash-out', (client) => client.createCashOut(cashOut), 1],
  ['authorizing it', (client) => client.submitCashOutAuthorization(cashOut.cashOutId, signed), 1],
  ['reporting its payout', (client) => client.reportCashOutPayout(cashOut.cashOutId), 1],
  ['reporting its deposit', (client) => client.reportCashOutDeposit(cashOut.cashOutId, { txHash: '0x1' }), 1],
  ['abandoning it', (client) => client.abandonCashOut(cashOut.cashOutId), 1],
  ['reading the active purchase', (client) => client.getActivePredictionPurchase(), 2],
  ['reading the active cash-out', (client) => client.getActiveCashOut(), 2],
])('with a refused token %s is tried as often as is safe', async (_, call, times) => {
  const sandbox = connectSandbox();
  // Two refusals cover a first try and one repeat, so a repeated read fails as well and both kinds
  // of call end in the same 401.
  sandbox.faults.add({ kind: 'refuse-token', path: '/api/v1', times: 2 });
  const send = jest.spyOn(globalThis, 'fetch');
  const client = new NuvraPredictionsClient({
    baseUrl: 'http://localhost:8787',
    timeout: 5000,
    // A renewed token is on offer to every call, so a single send shows that the call was not
    // repeated, not that there was no token to repeat it with.
    getAccessToken: async () => 'refused',
    onTokenRefresh: async () => 'renewed',
  });
  await expect(call(client)).rejects.toMatchObject({ status: 401, responseObserved: true });
  // The error alone can't tell one send from two; this count does.
  expect(send).toHaveBeenCalledTimes(times);
  send.mockRestore();
  sandbox.disconnect();
});
