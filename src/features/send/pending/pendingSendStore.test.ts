import { asyncStorage } from '@/platform/asyncStorage';
import {
  armPendingSendOperationForBroadcast as arm,
  buildPendingSendFingerprint,
  buildPendingSendRequestCorrelation,
  claimPendingSendOperation,
  clearPendingSendOperationForClaim,
  clearPendingSendOperationIfCurrent,
  getPendingSendOperationClaim,
  loadPendingSendOperation,
  loadPendingSendOperations,
  type PendingSendClaim,
  PendingSendClaimOwnershipError,
  pendingSendOperationStorageKey,
  putSendAway,
  releaseAbandonedPendingSendClaim,
  reopenPendingSendClaimAfterProvenPreBroadcastFailure as reopen,
  updatePendingSendOperationForClaim as update,
} from './pendingSendStore';

const SCOPE = 'user:42|solana:-|eip155:0xabc';
const LEASE_END = 300_000;

beforeEach(() => asyncStorage.removeItem(pendingSendOperationStorageKey(SCOPE)));
afterEach(() => jest.restoreAllMocks());

/** Claims at the time 0. */
async function claimed(fingerprint = 'send', kind: 'direct' | 'relay' = 'direct') {
  const claiming = await claimPendingSendOperation({ fingerprint, kind }, SCOPE, 0);
  if (!claiming.claimed) throw new Error('This one is taken');
  return claiming;
}
const records = () => loadPendingSendOperations(SCOPE);

const TERMS = {
  chain: 'base',
  tokenAddress: ' 0xToken',
  senderAddress: '0xSender',
  recipientAddress: '0xRecipient ',
  amountRaw: '25',
  destinationBehavior: 'direct',
} as const;

test('two sends are the same when chain, token, people and amount are', () => {
  expect(buildPendingSendFingerprint(TERMS)).toBe(
    'send:v1:["base","0xtoken","0xsender","0xrecipient","25","direct"]',
  );
  expect(buildPendingSendFingerprint({ ...TERMS, chain: 'solana' })).toContain('"0xToken","0xSender"');
  for (const amountRaw of ['0', '01', '1.5', '']) {
    expect(() => buildPendingSendFingerprint({ ...TERMS, amountRaw })).toThrow('invalid amount');
  }
  expect(() => buildPendingSendFingerprint({ ...TERMS, recipientAddress: ' ' })).toThrow(
    'Cannot build a send fingerprint without a recipient address.',
  );
  const claim = { accountScope: SCOPE, fingerprint: 'send', attemptNonce: 'n' };
  expect(buildPendingSendRequestCorrelation(claim)).toBe(
    `pending-send-request:v1:${JSON.stringify([SCOPE, 'send', 'n'])}`,
  );
  expect(() => buildPendingSendRequestCorrelation({ ...claim, attemptNonce: '' })).toThrow(
    'Cannot correlate a pending Send without an attempt nonce.',
  );
  expect(pendingSendOperationStorageKey(SCOPE)).toBe(
    '@nuvra/send/pending-operations-v1:user%3A42%7Csolana%3A-%7Ceip155%3A0xabc',
  );
});

test('of several presses at once only one gets the claim, in whatever state the first one is', async () => {
  const claimings = await Promise.all(
    [1, 2, 3].map(() => claimPendingSendOperation({ fingerprint: 'send', kind: 'direct' }, SCOPE, 0)),
  );
  expect(claimings.map(({ claimed }) => claimed)).toEqual([true, false, false]);
  const [record] = await records();
  expect(record).toMatchObject({ state: 'PREPARING', attemptNonce: expect.stringMatching(/^[\da-f]{32}$/) });
  const claim = record && getPendingSendOperationClaim(record);
  await arm(claim as PendingSendClaim, {}, 1);
  const late = await claimPendingSendOperation({ fingerprint: 'send', kind: 'direct' }, SCOPE);
  expect(late).toMatchObject({ claimed: false, existing: { state: 'UNKNOWN' } });
  expect(await loadPendingSendOperations('user:7|solana:-|eip155:-')).toEqual([]);
});

test('an attempt can arm once, in time, and only while the claim is its own', async () => {
  const { claim, record } = await claimed();
  await expect(arm(claim, {}, LEASE_END)).rejects.toThrow('expired before broadcast');
  await expect(update(claim, { state: 'UNKNOWN' })).rejects.toThrow(PendingSendClaimOwnershipError);

  expect(await releaseAbandonedPendingSendClaim(record, SCOPE, LEASE_END - 1)).toBe(false);
  expect(await releaseAbandonedPendingSendClaim(record, SCOPE, LEASE_END)).toBe(true);
  const next = await claimed();
  await expect(arm(claim, {}, 1)).rejects.toThrow('no longer owns the durable claim');
  expect(await update(claim, { txHash: 'x' })).toBeUndefined();
  expect(await clearPendingSendOperationForClaim(claim)).toBe(false);

  expect(await arm(next.claim, { operationId: 'op', state: 'SUBMITTED' }, 1)).toMatchObject({
    state: 'UNKNOWN',
    operationId: 'op',
  });
  await expect(arm(next.claim, {}, 2)).rejects.toThrow('already crossed the broadcast boundary');
  // It may have sent, so no time frees it.
  expect(await releaseAbandonedPendingSendClaim(next.record, SCOPE, LEASE_END)).toBe(false);
});

test('what is learnt is added, null takes it away, and a hash forbids to reopen', async () => {
  const { claim } = await claimed('send', 'relay');
  await arm(claim, { relayRequestId: 'request' }, 1);
  expect(await reopen(claim, 5)).toMatchObject({
    state: 'PREPARING',
    relayRequestId: undefined,
    attemptNonce: claim.attemptNonce,
    preparingExpiresAt: 5 + LEASE_END,
  });
  await arm(claim, { relayRequestId: 'request' }, 6);
  await update(claim, { state: 'SUBMITTED', txHash: 'first' }, 7);
  expect(await update(claim, { txHash: 'second' }, 8)).toMatchObject({
    state: 'SUBMITTED',
    relayRequestId: 'request',
    txHash: 'second',
    updatedAt: 8,
  });
  await update(claim, { state: 'UNKNOWN' });
  expect(await reopen(claim)).toBeUndefined();
  expect(await update(claim, { relayRequestId: null })).not.toHaveProperty('relayRequestId', 'request');
  await expect(update(claim, { txHash: '' })).rejects.toThrow('Cannot persist an invalid');
  expect(await records()).toMatchObject([{ txHash: 'second' }]);
});

test('a proven end removes the record that was read, and nothing newer', async () => {
  const { claim } = await claimed();
  const read = await arm(claim, {}, 1);
  await update(claim, { state: 'SUBMITTED', txHash: 'x' });
  const announce = jest.fn();
  expect(await clearPendingSendOperationIfCurrent(read, SCOPE, announce)).toBe(false);
  expect(announce).not.toHaveBeenCalled();

  const present = await loadPendingSendOperation('send', SCOPE);
  if (!present) throw new Error('It is gone');
  announce.mockRejectedValueOnce(new Error('Nobody listened'));
  await expect(clearPendingSendOperationIfCurrent(present, SCOPE, announce)).rejects.toThrow('Nobody');
  // Whoever is told reads the records again, and sees it gone.
  let seen: Promise<unknown> | undefined;
  announce.mockImplementation(() => {
    seen = loadPendingSendOperation('send', SCOPE);
  });
  expect(await clearPendingSendOperationIfCurrent(present, SCOPE, announce)).toBe(true);
  expect(await seen).toBeUndefined();
  expect(await asyncStorage.getItem(pendingSendOperationStorageKey(SCOPE))).toBeNull();
});

test('money that has come back holds nothing up, and is kept until the person puts it away', async () => {
  const stored = async () =>
    JSON.parse((await asyncStorage.getItem(pendingSendOperationStorageKey(SCOPE))) ?? '[]');
  const { claim } = await claimed();
  await arm(claim, { relayRequestId: 'request' }, 1);
  expect(await clearPendingSendOperationForClaim(claim, true)).toBe(true);
  expect([await records(), await update(claim, { txHash: 'x' })]).toEqual([[], undefined]);
  const next = await claimed();
  const [returned, ...others] = await stored();
  expect(returned).toMatchObject({ relayRequestId: 'request', hasReturned: true });
  expect(others).toEqual([next.record]);
  await putSendAway(returned);
  expect(await stored()).toEqual([next.record]);
});

test('a damaged list locks everything, and is left as it is', async () => {
  await claimed();
  const key = pendingSendOperationStorageKey(SCOPE);
  const good = JSON.parse((await asyncStorage.getItem(key)) ?? '')[0];
  const lists = [
    '{',
    [{ ...good, accountScope: 'user:7' }],
    [{ ...good, safeToRetry: true }],
    [good, { ...good, attemptNonce: undefined }],
    {},
  ].map((list) => (typeof list === 'string' ? list : JSON.stringify(list)));
  for (const text of lists) {
    await asyncStorage.setItem(key, text);
    const message = `Pending send operation storage is ${text === '{' ? 'corrupted' : 'invalid'}.`;
    await expect(records()).rejects.toThrow(message);
    await expect(claimed('other')).rejects.toThrow(message);
    expect(await asyncStorage.getItem(key)).toBe(text);
  }
  // Records of before there were claims are fine.
  const { attemptNonce: _, preparingExpiresAt: __, ...old } = good;
  await asyncStorage.setItem(key, JSON.stringify([old]));
  const [record] = await records();
  expect(record && getPendingSendOperationClaim(record)).toBeUndefined();
  expect(record && (await clearPendingSendOperationIfCurrent(record))).toBe(true);
});

test('a device that can save nothing fails the claim, and the next one works again', async () => {
  const save = jest.spyOn(asyncStorage, 'setItem').mockRejectedValueOnce(new Error('The disk is full'));
  const [failed, next] = await Promise.allSettled([claimed(), claimed()]);
  expect([failed.status, next.status]).toEqual(['rejected', 'fulfilled']);
  save.mockRestore();
  expect(await records()).toHaveLength(1);
});
