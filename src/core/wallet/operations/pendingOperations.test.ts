import { useAuthStore } from '@/core/auth/authStore';
import { queryClient } from '@/core/query';
import type { ChainOperation, ChainOperationState } from '@/core/sdk/chainPlatform/ChainPlatformService';
import { asyncStorage } from '@/platform/asyncStorage';
import {
  findPendingChainOperation,
  forgetPendingChainOperation,
  getCurrentPendingChainOperationScope,
  loadPendingChainOperations,
  pendingChainOperationStorageKey,
  reconcilePendingChainOperations,
  rememberPendingChainOperation,
} from './pendingOperations';

const expiresAt = new Date().toISOString();
const remember = (operationId: string, state: ChainOperationState = 'PREPARED', scope?: string) =>
  rememberPendingChainOperation({ operationId, chain: 'solana', expiresAt, state }, scope);
const listed = async (scope?: string) =>
  (await loadPendingChainOperations(scope)).map(
    ({ operationId, lastState }) => `${operationId} ${lastState}`,
  );

/** A chain platform that reports these states. */
const platform = (states: Record<string, ChainOperationState>) => ({
  getOperation: async (operationId: string): Promise<ChainOperation> => {
    const state = states[operationId];
    if (!state) throw new Error('Unreachable');
    return { operationId, state, expiresAt, safeToRetry: false };
  },
});

beforeEach(() => localStorage.clear());
afterEach(() => jest.restoreAllMocks());

test('writes are remembered for one person and their wallets, the latest hundred', async () => {
  expect(getCurrentPendingChainOperationScope()).toBe('user:anonymous|solana:-|eip155:-');
  await Promise.all(Array.from({ length: 101 }, (_, n) => remember(`op${n}`)));
  await remember('op5', 'UNKNOWN');
  const records = await listed();
  expect(records).toHaveLength(100);
  expect(records[0]).toBe('op1 PREPARED');
  expect(records.at(-1)).toBe('op5 UNKNOWN');

  useAuthStore.getState().setProfile({ id: 7, solWallet: 'So1' }, 'ada');
  expect(getCurrentPendingChainOperationScope()).toBe('user:7|solana:So1|eip155:-');
  expect(await listed()).toEqual([]);
  useAuthStore.getState().reset();
});

test('damaged records are left out; a store that cannot be read is left alone', async () => {
  await remember('good');
  const key = pendingChainOperationStorageKey();
  const [good] = JSON.parse((await asyncStorage.getItem(key)) ?? '');
  const damaged = [
    { ...good, accountScope: 'other' },
    { ...good, expiresAt: 'soon' },
    { ...good, chain: 1 },
    null,
  ];
  await asyncStorage.setItem(key, JSON.stringify([...damaged, good]));
  expect(await listed()).toEqual(['good PREPARED']);

  const read = jest.spyOn(asyncStorage, 'getItem').mockRejectedValueOnce(new Error('The disk is busy'));
  const failed = remember('first');
  const next = remember('second');
  await expect(failed).rejects.toThrow('The disk is busy');
  await next;
  read.mockRestore();
  expect(await listed()).toEqual(['good PREPARED', 'second PREPARED']);
  expect(await findPendingChainOperation({ accountScope: good.accountScope, chain: 'bsc' })).toBeUndefined();
});

test('a write is followed until it has ended, and its effects are shown once for each step', async () => {
  const refreshed = jest.spyOn(queryClient, 'invalidateQueries').mockResolvedValue();
  for (const id of ['sent', 'failed', 'lost']) await remember(id, 'SUBMITTED');
  const states: Record<string, ChainOperationState> = { sent: 'CONFIRMED', failed: 'FAILED' };
  await reconcilePendingChainOperations(platform(states));
  expect(await listed()).toEqual(['sent CONFIRMED', 'lost SUBMITTED']);
  expect(refreshed).toHaveBeenCalledTimes(3);
  await reconcilePendingChainOperations(platform(states));
  expect(refreshed).toHaveBeenCalledTimes(3);
  await reconcilePendingChainOperations(platform({ sent: 'FINALIZED' }));
  expect(refreshed).toHaveBeenCalledTimes(6);
  expect(await listed()).toEqual(['lost SUBMITTED']);
});

test('an answer that says nothing, or something new, makes nobody forget a write', async () => {
  for (const id of ['cut off', 'new state']) await remember(id, 'SUBMITTED');
  const answers: Record<string, object> = { 'new state': { operationId: 'new state', state: 'BROADCAST' } };
  const getOperation = async (id: string) => (answers[id] ?? {}) as ChainOperation;
  await reconcilePendingChainOperations({ getOperation });
  expect(await listed()).toEqual(['cut off SUBMITTED', 'new state BROADCAST']);
});

test('what is remembered or forgotten while the platform is asked stays so', async () => {
  await remember('old', 'SUBMITTED');
  await remember('done', 'SUBMITTED');
  const asked = platform({ old: 'SUBMITTED', done: 'SUBMITTED' });
  await reconcilePendingChainOperations({
    async getOperation(id) {
      if (id === 'old') await Promise.all([remember('new'), forgetPendingChainOperation('done')]);
      return asked.getOperation(id);
    },
  });
  expect(await listed()).toEqual(['old SUBMITTED', 'new PREPARED']);
});
