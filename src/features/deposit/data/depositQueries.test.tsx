/*
 * Runs the deposit hooks together against the sandbox backend, as a deposit screen would, and then
 * tests the plain helpers for receipts and the last route. A typical case creates an intent, hands
 * it to the status hook by a new render, pays into its address in the sandbox and refetches the
 * status. Faults and mishaps are set just before the request they should hit, since the requests
 * before it must succeed.
 */
import { deposits, payInto, steerDeposits } from '@sandbox/world/money/depositIntents.ts';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { asyncStorage } from '@/platform/asyncStorage';
import { fundingDepositKeys } from '../fundingDepositKeys';
import { receiptOf } from './deposit.fixture';
import {
  type CreateDepositIntentRequest,
  useCreateDepositIntent,
  useDepositActivity,
  useDepositIntentStatus,
  useDepositOptions,
} from './depositQueries';
import {
  depositActivityRefetchInterval,
  hasPendingDeposit,
  mergeReceipts,
  needsSupport,
} from './depositReceipts';
import { findExactPredictFiatRoute } from './depositRoutes';
import { getFundingFacade } from './fundingFacade';
import { readLastDepositRoute, saveLastDepositRoute } from './lastDepositRoute';

const usdcOnSolana: CreateDepositIntentRequest = {
  destination: 'polymarket',
  assetKind: 'cash',
  purpose: 'onchain_transfer',
  assetSymbol: 'USDC',
  networkKey: 'solana-usdc',
};

/** A deposit screen without its view. */
async function openDeposit(request = usdcOnSolana) {
  // The first render has no intent, so the status hook gets no id until a test renders again with
  // one.
  const view = await renderAppHook(
    ({ intent, isWatching = true }: { intent?: DepositIntent; isWatching?: boolean }) => ({
      options: useDepositOptions(),
      creation: useCreateDepositIntent(),
      // Spread, so that every change of a query draws anew, as on a screen that reads it.
      status: { ...useDepositIntentStatus(intent?.id, isWatching, intent) },
      activity: { ...useDepositActivity() },
    }),
    { initialProps: {} },
  );
  const { result } = view;
  // Waits for the first activity answer, so that a test starts from a loaded list and not from
  // undefined.
  await waitFor(() => expect(result.current.activity.isSuccess).toBe(true));
  // The key is the same on each call, which lets the backend recognise a repeated request as the
  // same deposit.
  const create = () =>
    act(() => result.current.creation.mutateAsync({ ...request, idempotencyKey: 'funding-deposit:1' }));
  return Object.assign(view, {
    create,
    /** Shows an address, and waits for its first status. */
    async show() {
      const intent = await create();
      // The intent must exist before this render, because the hook takes both the id and the first
      // known details from it.
      view.rerender({ intent });
      await waitFor(() => expect(result.current.status.isSuccess).toBe(true));
      return intent;
    },
  });
}

test('the options hold the one route that a card may pay into', async () => {
  const { result } = await openDeposit();
  // `openDeposit` waits for the activity only, so the options need a wait of their own.
  await waitFor(() => expect(result.current.options.isSuccess).toBe(true));
  const { options } = result.current.options.data ?? { options: [] };
  expect(findExactPredictFiatRoute(options)?.network.key).toBe('solana-usdc');
  expect(new Set(options.map(({ destination, kind }) => `${destination} ${kind}`))).toEqual(
    new Set(['polymarket cash', 'crypto cash', 'crypto position']),
  );
});

test('a lost answer and its retry make one intent', async () => {
  const { sandbox, create } = await openDeposit();
  sandbox.faults.add({ kind: 'lose-answer', path: /deposit-intents$/, method: 'POST' });
  const intent = await create();
  // Nothing left to take means the fault was used up. Without this line the test would also pass
  // if no answer had been lost.
  expect(sandbox.faults.take('POST', '/deposit-intents')).toBeUndefined();
  expect([...deposits(sandbox).intents.keys()]).toEqual([intent.id]);
});

test('what arrives at the address on screen is in the activity at once', async () => {
  const { sandbox, result, show } = await openDeposit();
  expect(result.current.activity.data).toEqual([]);
  const { depositAddress } = await show();
  payInto(sandbox, depositAddress, '25');
  // Only the status is refetched by the test; the receipt has to reach the activity from there.
  await act(() => result.current.status.refetch());
  await waitFor(() => expect(result.current.activity.data).toHaveLength(1));
  expect(result.current.activity.data).toMatchObject([{ status: 'detected', amountFormatted: '25' }]);
});

test.each([
  ['delayed', { monitoring: 'delayed', unattributedCount: 0 }],
  ['unattributed', { monitoring: 'watching', unattributedCount: 1 }],
] as const)('money can lie at the address for a while: %s', async (mishap, route) => {
  const { sandbox, result, show } = await openDeposit();
  const { depositAddress } = await show();
  steerDeposits(sandbox, mishap);
  payInto(sandbox, depositAddress, '25');
  await act(() => result.current.status.refetch());
  await waitFor(() => expect(result.current.status.data).toMatchObject({ route, transfers: [] }));
  // Called without a mishap, this ends the disturbance, and the next read finds the transfer that
  // was missing before.
  steerDeposits(sandbox);
  await act(() => result.current.status.refetch());
  await waitFor(() => expect(result.current.status.data?.transfers).toHaveLength(1));
});

test('a deposit into the own wallet stays out of the activity of Cash', async () => {
  const request = {
    ...usdcOnSolana,
    destination: 'crypto',
    assetSymbol: 'USDT',
    networkKey: 'tron-usdt',
  } as const;
  const { sandbox, result, show } = await openDeposit(request);
  const { depositAddress } = await show();
  payInto(sandbox, depositAddress, '25');
  await act(() => result.current.status.refetch());
  await waitFor(() => expect(result.current.status.data?.transfers).toHaveLength(1));
  // Asks again after the payment, so that the empty list is a fresh answer and not the one from
  // before.
  await act(() => result.current.activity.refetch());
  expect(result.current.activity.data).toEqual([]);
});

// The first message comes from `validateDepositUpdate`. The cases compare only a part of the text,
// and then check that the failed read left the earlier data in place.
test.each([
  ['changed-address', 'The deposit details changed unexpectedly.'],
  ['other-person', 'Deposit account changed'],
] as const)('a status with this mishap fails, and the first address stays: %s', async (mishap, message) => {
  const { sandbox, result, show } = await openDeposit();
  const { depositAddress } = await show();
  steerDeposits(sandbox, mishap);
  await act(() => result.current.status.refetch());
  await waitFor(() => expect(result.current.status.error?.message).toContain(message));
  expect(result.current.status.data?.intent.depositAddress).toBe(depositAddress);
});

test('a status is read once, and only while somebody watches', async () => {
  const { sandbox, result, create, rerender } = await openDeposit();
  const intent = await create();
  const requests = jest.spyOn(sandbox, 'fetch');
  const reads = () =>
    requests.mock.calls.filter(([request]) => (request as Request).url.endsWith('/status')).length;
  // First not watching, when nothing may be sent, then watching with an error waiting. A count of
  // one at the end therefore proves two things: no read went out early, and the failed one was not
  // repeated.
  rerender({ intent, isWatching: false });
  expect(result.current.status.fetchStatus).toBe('idle');
  sandbox.faults.add({ kind: 'error', path: /status$/ });
  rerender({ intent });
  await waitFor(() => expect(result.current.status.isError).toBe(true));
  expect(reads()).toBe(1);
});

test('without a person nothing is asked', async () => {
  const { result } = await renderAppHook(
    () => [useDepositOptions(), useDepositActivity(), useDepositIntentStatus('intent-1', true)],
    { user: 'guest' },
  );
  expect(result.current.map(({ fetchStatus }) => fetchStatus)).toEqual(['idle', 'idle', 'idle']);
  // A query that never runs still gets a cache entry when its hook mounts.
  expect(queryClient.getQueryCache().find({ queryKey: fundingDepositKeys.activity() })).toBeDefined();
});

// Having one function of the funding API is not enough, and no SDK at all gives the same message.
test('an old SDK cannot add funds', () => {
  const message = 'Add Funds needs a newer Nuvra version. Update the app and try again.';
  expect(() => getFundingFacade({ funding: { getDepositOptions: async () => ({}) } })).toThrow(message);
  expect(() => getFundingFacade(null)).toThrow(message);
});

// Receipt c was created at minute 9, but its bridge time is minute 2, and that decides: it lands
// between b at 3 and a at 1. The received a replaces the known one, so its status becomes
// completed.
test('receipts are merged by id, newest first, and polled for while one is pending', () => {
  const at = (minute: number) => `2026-03-02T12:0${minute}:00.000Z`;
  const known = [receiptOf({ id: 'b', createdAt: at(3) }), receiptOf({ id: 'a', createdAt: at(1) })];
  const bridge = { createdTimeMs: Date.parse(at(2)) };
  const received = [
    receiptOf({ id: 'c', createdAt: at(9), childRefs: { bridge } }),
    receiptOf({ id: 'a', createdAt: at(1), status: 'completed' }),
  ];
  const merged = mergeReceipts(known, received);
  expect(merged.map(({ id, status }) => `${id} ${status}`)).toEqual([
    'b detected',
    'c detected',
    'a completed',
  ]);
  // The third list holds only the completed a, so nothing is pending. The last holds a receipt
  // without a status, which counts as pending.
  expect([undefined, [], merged.slice(2), merged, [{}]].map(hasPendingDeposit)).toEqual([
    false,
    false,
    false,
    true,
    true,
  ]);
  // Even with a pending receipt, polling stops when inactive.
  expect([true, false].map((isActive) => depositActivityRefetchInterval(isActive, merged))).toEqual([
    15_000,
    false,
  ]);
});

// The rows enclose the limits without fixing them: between 20 and 40 minutes for svm, between 100
// and 130 for btc.
test.each([
  ['svm', 20, false],
  ['svm', 40, true],
  ['btc', 100, false],
  ['btc', 130, true],
] as const)('a deposit from a network of the family "%s" needs support after %i minutes: %s', (...given) => {
  const [originAddressFamily, minutes, expected] = given;
  const receipt = receiptOf({ originAddressFamily });
  expect(needsSupport(receipt, Date.parse(receipt.createdAt) + minutes * 60_000)).toBe(expected);
});

test('the last route is kept for each person and destination, and a damaged one is none', async () => {
  const route = { optionId: 'polymarket-usdc', networkKey: 'solana-usdc' };
  // The cast lets an extra field past the types; it must be gone when the route is read back.
  await saveLastDepositRoute('ada', 'polymarket', { ...route, more: 1 } as typeof route);
  expect(await readLastDepositRoute('ada', 'polymarket')).toEqual(route);
  expect(await readLastDepositRoute('ada', 'crypto')).toBeNull();
  expect(await readLastDepositRoute('eve', 'polymarket')).toBeNull();
  // A wrong type, JSON that breaks off, and valid JSON that is no object.
  for (const damaged of ['{"optionId":1,"networkKey":"a"}', '{"optionId"', 'null']) {
    // Writes past the helper, over the good route saved above. If the helper's key took another
    // form, this would miss it and the read would still return the good route, failing the test.
    await asyncStorage.setItem('funding:last-deposit-route:ada:polymarket', damaged);
    expect(await readLastDepositRoute('ada', 'polymarket')).toBeNull();
  }
});
