/*
 * Runs passes of the reconciliation over records in the app's own storage, while the bridge, the
 * chain, the operation service and the sponsor give scripted answers. A record is first written
 * through the real store, then one pass is made over the same scope, and the test looks at the
 * published event, the counts and whether the record is still there. The table covers which answer
 * leads to which end. The tests after it cover what depends on order or time: toasts, repeated
 * passes, sends still being made, records that change during a pass, and age.
 */
import { waitFor } from '@testing-library/react';
import type { ChainOperation } from '@/core/sdk/chainPlatform/ChainPlatformService';
import type { EvmSponsorshipIntent } from '@/core/sdk/chainPlatform/GaslessService';
import { clearBridge, startBridge } from '@/features/transfers/bridge/bridgeStatusStore';
import { asyncStorage } from '@/platform/asyncStorage';
import { whileSending } from './followedAttempts';
import {
  armPendingSendOperationForBroadcast,
  claimPendingSendOperation,
  loadPendingSendOperations,
  type PendingSendUpdate,
  pendingSendOperationStorageKey,
  updatePendingSendOperationForClaim,
} from './pendingSendStore';
import { reconcilePendingSendOperations } from './reconcile';

const SCOPE = 'user:42|solana:-|eip155:0xabc';
const DIRECT = 'send:v1:["base","0xt","0xs","0xr","25","direct"]';
/**
 * The fingerprint decides, not the kind: a relay record with DIRECT whose money comes back ends in
 * a safe failure and is freed, while one with this fingerprint stays locked as retry_blocked.
 */
const CONVERSION = 'send:v1:["polygon","0xt","0xs","0xr","25","conversion"]';

const forgetAll = () => asyncStorage.removeItem(pendingSendOperationStorageKey(SCOPE));
// Many cases end with their record retained. Left in storage, it would be counted in the next
// test, where `scanned` must be 1.
beforeEach(forgetAll);

/** A send that has left the device, with what is known of it. */
async function sent(kind: 'direct' | 'relay', known: PendingSendUpdate, fingerprint = DIRECT) {
  // The order is that of a real send: claim, arm for broadcast, then note what is known.
  const claiming = await claimPendingSendOperation({ fingerprint, kind }, SCOPE);
  if (!claiming.claimed) throw new Error('This one is taken');
  await armPendingSendOperationForBroadcast(claiming.claim);
  // `known` is spread last, so its own state wins: `sponsored` leaves the record UNKNOWN instead
  // of SUBMITTED.
  await updatePendingSendOperationForClaim(claiming.claim, { state: 'SUBMITTED', ...known });
  return claiming;
}

/** One pass, with witnesses who say what they are told to. */
async function reconcile({
  relay,
  isToasted = false,
  operation,
  intent,
  chain = 'unknown',
  isUnsent = false,
  whyNeverPaid,
  onAsked = async () => undefined,
}: {
  /**
   * Typed loosely so that a case can also pass a malformed answer, such as a status of 5.
   */
  relay?: object;
  isToasted?: boolean;
  operation?: Partial<ChainOperation>;
  intent?: object;
  chain?: 'confirmed' | 'failed' | 'unknown';
  isUnsent?: boolean;
  whyNeverPaid?: string;
  /**
   * Runs before each answer of the bridge, the operation service, the sponsor or the chain, so a
   * test can change the record in the middle of a pass or prove that nobody was asked. `giveUp`
   * and `whyNeverPaid` don't go through it.
   */
  onAsked?: () => Promise<unknown>;
}) {
  const publishTerminalEvent = jest.fn();
  const refreshEffects = jest.fn(async () => undefined);
  const publishBridgeStatus = jest.fn(() => isToasted);
  const answer = async <Answer>(given: Answer | undefined) => {
    await onAsked();
    // A witness without a scripted answer rejects, as an unreachable service would. The chain
    // always answers, since `chain` defaults to 'unknown'.
    if (!given) throw new Error('No answer');
    return given;
  };
  const result = await reconcilePendingSendOperations(
    {
      bridge: { getStatus: () => answer(relay as { status: string }) },
      chainPlatform: { getOperation: () => answer(operation as ChainOperation) },
      gasless: { getEvmSponsorshipIntent: () => answer(intent as EvmSponsorshipIntent) },
      confirmTransaction: jest.fn(() => answer(chain)),
      // No `now` is passed below either, so each pass takes its own default time; the tests of age
      // move it through Date.now.
      giveUp: async () => isUnsent,
      whyNeverPaid: async () => whyNeverPaid,
      publishTerminalEvent,
      publishBridgeStatus,
      refreshEffects,
    },
    SCOPE,
  );
  // Only the first event is kept, which is enough because each test holds a single record. The
  // lock is read from storage after the pass, not derived from its result.
  return {
    result,
    event: publishTerminalEvent.mock.calls[0]?.[0],
    publishBridgeStatus,
    refreshes: refreshEffects.mock.calls.length,
    isLocked: (await loadPendingSendOperations(SCOPE)).length > 0,
  };
}

const hash = { txHash: '0x1' };
const operation = { operationId: 'op' };
const request = { relayRequestId: '0xr' };
const sponsored = { state: 'UNKNOWN', sponsorshipIntentId: 'i' } as const;

// The columns are name, kind, what the record knows, what the witnesses say, and the expected
// event. Undefined means that the pass stays silent and keeps the record.
test.each<
  [string, 'direct' | 'relay', PendingSendUpdate, Parameters<typeof reconcile>[0], object | undefined]
>([
  ['a confirmed transaction', 'direct', hash, { chain: 'confirmed' }, { outcome: 'success', result: '0x1' }],
  [
    'a reverted one',
    'direct',
    hash,
    { chain: 'failed' },
    { outcome: 'safe_failure', message: 'The network confirmed that the transfer failed.' },
  ],
  ['one that waits for its block', 'direct', hash, { chain: 'unknown' }, undefined],
  [
    'a final operation',
    'direct',
    operation,
    { operation: { state: 'FINALIZED', transactionHash: 'sig' } },
    { outcome: 'success', result: 'sig' },
  ],
  [
    'an operation that failed harmlessly',
    'direct',
    operation,
    { operation: { state: 'EXPIRED', safeToRetry: true, failureReason: 'Too late' } },
    { outcome: 'safe_failure', message: 'Too late' },
  ],
  [
    'one of which nobody says that it is harmless',
    'direct',
    operation,
    { operation: { state: 'FAILED' } },
    { outcome: 'retry_blocked', metadata: { operationId: 'op', retryBlocked: true } },
  ],
  ['one under way', 'direct', operation, { operation: { state: 'SUBMITTED' } }, undefined],
  ['no answer at all', 'direct', operation, {}, undefined],
  [
    'a sponsored transfer',
    'direct',
    sponsored,
    { intent: { status: 'SIGNED', txHash: '0x2' }, chain: 'confirmed' },
    { outcome: 'success', result: '0x2' },
  ],
  [
    'one that the sponsor never sent',
    'direct',
    sponsored,
    { intent: { status: 'EXPIRED' } },
    { outcome: 'safe_failure' },
  ],
  ['one that the sponsor may still send', 'direct', sponsored, { intent: { status: 'SIGNED' } }, undefined],
  ['a sponsor without an answer', 'direct', sponsored, { chain: 'confirmed' }, undefined],
  ['nothing to ask about', 'direct', { state: 'UNKNOWN' }, {}, undefined],
  [
    'a delivery',
    'relay',
    { ...request, ...hash },
    { relay: { status: 'success', txHashes: ['0xa', '0xb'] } },
    { outcome: 'success', result: '0xb' },
  ],
  [
    'a delivery without hashes',
    'relay',
    { ...request, ...hash },
    { relay: { status: 'success' } },
    { outcome: 'success', result: '0x1' },
  ],
  [
    'a delivery that was never paid for',
    'relay',
    request,
    { relay: { status: 'waiting' }, whyNeverPaid: 'Your money has not left.' },
    { outcome: 'safe_failure', message: expect.stringContaining('has not left') },
  ],
  ['a delivery under way', 'relay', request, { relay: { status: 'pending' } }, undefined],
  ['a malformed status', 'relay', request, { relay: { status: 5 } }, undefined],
  [
    "Relay's failure",
    'relay',
    request,
    { relay: { status: 'failure' } },
    { outcome: 'retry_blocked', message: expect.stringContaining('Support can look for it') },
  ],
  [
    'a payment that the network has undone, which Relay calls a failure',
    'relay',
    { ...request, ...hash },
    { relay: { status: 'failure' }, whyNeverPaid: 'Your money has not left.' },
    { outcome: 'safe_failure', message: 'Your money has not left.' },
  ],
  [
    'a refund of cash',
    'relay',
    request,
    { relay: { status: 'refund' } },
    { outcome: 'safe_failure', message: expect.stringContaining('back to your prediction account') },
  ],
])('%s', async (_, kind, known, witnesses, event) => {
  await sent(kind, known);
  const pass = await reconcile(witnesses);
  // Only the listed fields are compared, so a row may leave out the message or the metadata.
  if (event) expect(pass.event).toMatchObject(event);
  else expect(pass.event).toBeUndefined();
  // A retry_blocked end is published like the others but must not free the send: it counts as
  // retained 1, cleared 0, whereas a success or safe failure gives cleared 1, retained 0.
  const isFree = pass.event !== undefined && pass.event.outcome !== 'retry_blocked';
  expect(pass.isLocked).toBe(!isFree);
  expect(pass.result).toEqual({ scanned: 1, cleared: isFree ? 1 : 0, retained: isFree ? 0 : 1 });
  // Effects are refreshed for a confirmed send only; a harmless failure is cleared without it.
  expect(pass.refreshes).toBe(pass.event?.outcome === 'success' ? 1 : 0);
});

test('a delivery keeps its record until the toast that tells of it has gone', async () => {
  await sent('relay', { ...request, ...hash });
  startBridge({ id: request.relayRequestId, status: 'success' });
  const delivered = { relay: { status: 'success' }, isToasted: true };
  // The event goes out at once, but the removal waits for the bridge toast, so that a restart
  // before then still finds the record.
  expect(await reconcile(delivered)).toMatchObject({ event: { outcome: 'success' }, isLocked: true });
  clearBridge(request.relayRequestId);
  // The pass doesn't wait for this removal, so the record disappears some time after
  // `clearBridge`.
  await waitFor(async () => expect(await loadPendingSendOperations(SCOPE)).toEqual([]));
});

test('the refund of a conversion is told in every pass, and frees nothing', async () => {
  await sent('relay', request, CONVERSION);
  // The second pass meets a record already marked as told. That mark silences the toast, not the
  // event, so both passes must publish.
  for (let passes = 0; passes < 2; passes += 1) {
    const { event, isLocked, publishBridgeStatus } = await reconcile({ relay: { status: 'refunded' } });
    expect(event).toMatchObject({ outcome: 'retry_blocked', message: expect.stringContaining('refund') });
    expect(publishBridgeStatus).toHaveBeenCalledWith('0xr', 'refunded');
    expect(isLocked).toBe(true);
  }
});

test('a conversion that was never paid for is free, unless a transaction of it is known', async () => {
  const unpaid = { relay: { status: 'waiting' }, whyNeverPaid: 'Your money has not left.' };
  const { claim } = await sent('relay', { ...request, ...hash }, CONVERSION);
  // With a hash on record, the word that nothing was paid is not enough for a conversion.
  expect(await reconcile(unpaid)).toMatchObject({ event: undefined, isLocked: true });
  await updatePendingSendOperationForClaim(claim, { txHash: null });
  expect(await reconcile(unpaid)).toMatchObject({ event: { outcome: 'safe_failure' }, isLocked: false });
});

test('a try that has come to nothing frees no send that is still being made', async () => {
  const { claim } = await sent('direct', sponsored);
  const refused = { intent: { status: 'FAILED' } };
  // The sponsor's refusal is a safe failure, yet while the claim is being sent another try may
  // follow, so the pass stops before it publishes.
  const during = await whileSending(claim, () => reconcile(refused));
  expect(during).toMatchObject({ event: undefined, isLocked: true });
  expect(await reconcile(refused)).toMatchObject({ event: { outcome: 'safe_failure' }, isLocked: false });
});

test('a send that learns more while the chain is asked is left for the next pass', async () => {
  const { claim } = await sent('direct', hash);
  // The pass has read '0x1' and the store then holds '0x2'. Its verdict belongs to the outdated
  // record, so neither event nor removal may follow.
  const learn = () => updatePendingSendOperationForClaim(claim, { txHash: '0x2' });
  expect(await reconcile({ chain: 'confirmed', onAsked: learn })).toMatchObject({
    event: undefined,
    isLocked: true,
  });
  expect(await reconcile({ chain: 'confirmed' })).toMatchObject({
    event: { result: '0x2' },
    isLocked: false,
  });
});

test('a transaction that the chain has no trace of frees its send only after a while', async () => {
  await sent('direct', hash);
  expect(await reconcile({ isUnsent: true })).toMatchObject({ isLocked: true });
  const later = Date.now() + 15 * 60_000;
  const clock = jest.spyOn(Date, 'now').mockReturnValue(later);
  // Age alone frees nothing: 15 minutes later `giveUp` still answers false here, and only both
  // together end the send.
  expect(await reconcile({})).toMatchObject({ isLocked: true });
  expect(await reconcile({ isUnsent: true })).toMatchObject({
    event: { outcome: 'safe_failure' },
    isLocked: false,
  });
  clock.mockRestore();
});

test.each(['PREPARING', 'UNKNOWN'] as const)(
  'what was left %s, without a trace, has not left: after a while it is freed without asking anybody, and told',
  async (state) => {
    const onAsked = jest.fn();
    const start = Date.now();
    const claiming = await claimPendingSendOperation({ fingerprint: DIRECT, kind: 'direct' }, SCOPE, start);
    if (!claiming.claimed) throw new Error('This one is taken');
    // Arming moves the record on from PREPARING without giving it a hash or an id to ask about.
    // Both steps use `start`, so the age is exact.
    if (state === 'UNKNOWN') await armPendingSendOperationForBroadcast(claiming.claim, {}, start);
    // One millisecond short of five minutes the record is kept; at exactly 300,000 it may go.
    const clock = jest.spyOn(Date, 'now').mockReturnValue(start + 299_999);
    expect(await reconcile({ onAsked })).toMatchObject({ event: undefined, isLocked: true });
    clock.mockReturnValue(start + 300_000);
    // Old enough, but still being sent: that outweighs the age.
    const during = await whileSending(claiming.claim, () => reconcile({ onAsked }));
    expect(during).toMatchObject({ event: undefined, isLocked: true });
    expect(await reconcile({ onAsked })).toMatchObject({
      event: { outcome: 'safe_failure' },
      isLocked: false,
      refreshes: 0,
    });
    expect(onAsked).not.toHaveBeenCalled();
    clock.mockRestore();
  },
);
