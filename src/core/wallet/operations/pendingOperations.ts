import * as v from 'valibot';
import { useAuthStore } from '@/core/auth/authStore';
import { queryClient } from '@/core/query';
import { isRecord, readText } from '@/core/records';
import { formatAccountScope, type ScopedAccount } from '@/core/sdk/caches/accountScope';
import type { ChainOperation, ChainOperationState } from '@/core/sdk/chainPlatform/ChainPlatformService';
import { noteOwner } from '@/core/session/owner';
import { createPendingMoneyStore } from '@/core/stores/pendingMoney';
import { endChainWriteAttempt } from './writeAttempts';

/** A write that may be on its way to a chain, remembered across restarts. */
export interface PendingChainOperation {
  accountScope: string;
  operationId: string;
  chain?: string;
  clientQuoteFingerprint?: string;
  expiresAt: string;
  lastState: ChainOperationState;
  safeToRetry?: boolean;
  updatedAt: string;
}

const STORAGE_KEY = '@nuvra/chain-platform/pending-operations-v2';
const MOST_RECORDS = 100;

const stored = createPendingMoneyStore({
  name: 'pending chain operations',
  key: (scope: string) => pendingChainOperationStorageKey(scope),
  schema: v.array(v.unknown()),
  // Nothing would ever repair a damaged list, and no transfer could be made again.
  whenDamaged: [],
});

export const createPendingChainOperationScope = (account: ScopedAccount): string =>
  formatAccountScope(account);

/** Names the signed-in person and their wallets. */
export function getCurrentPendingChainOperationScope(): string {
  const { user } = useAuthStore.getState();
  return formatAccountScope({
    userId: user?.id,
    username: user?.userName,
    solanaAddress: user?.solWallet,
    evmAddress: user?.bnbWallet,
  });
}

export const pendingChainOperationStorageKey = (scope = getCurrentPendingChainOperationScope()): string =>
  `${STORAGE_KEY}:${encodeURIComponent(scope)}`;

export async function loadPendingChainOperations(
  scope = getCurrentPendingChainOperationScope(),
): Promise<PendingChainOperation[]> {
  return validRecords(await stored.read(scope), scope);
}

const validRecords = (list: unknown[] | undefined, scope: string): PendingChainOperation[] =>
  (list ?? []).filter((record) => isPendingOperation(record, scope)).slice(-MOST_RECORDS);

export async function findPendingChainOperation({
  accountScope,
  chain,
}: {
  accountScope: string;
  chain: string;
}): Promise<PendingChainOperation | undefined> {
  return (await loadPendingChainOperations(accountScope)).find((record) => record.chain === chain);
}

export function rememberPendingChainOperation(
  {
    state,
    ...operation
  }: Omit<PendingChainOperation, 'accountScope' | 'lastState' | 'updatedAt'> & {
    state: ChainOperationState;
  },
  scope = getCurrentPendingChainOperationScope(),
): Promise<void> {
  return change(scope, (records) => [
    ...records.filter(({ operationId }) => operationId !== operation.operationId),
    { ...operation, accountScope: scope, lastState: state, updatedAt: new Date().toISOString() },
  ]);
}

export function forgetPendingChainOperation(
  operationId: string,
  scope = getCurrentPendingChainOperationScope(),
): Promise<void> {
  return change(scope, (records) => records.filter((record) => record.operationId !== operationId));
}

/** Asks the chain platform what became of every remembered write, and forgets those that have ended. */
export async function reconcilePendingChainOperations(
  reader: { getOperation(operationId: string): Promise<ChainOperation> },
  scope = getCurrentPendingChainOperationScope(),
): Promise<void> {
  const owner = noteOwner();
  const snapshot = await loadPendingChainOperations(scope);
  /** What became of each record; null when its operation has ended. */
  const outcome = new Map<string, PendingChainOperation | null>();
  for (const record of snapshot) {
    if (!owner.isCurrent()) return;
    const operation = await reader.getOperation(record.operationId).catch(() => undefined);
    // The next run finds everything as it was.
    if (!owner.isCurrent()) return;
    // An answer that was cut off names no operation and says nothing about it.
    if (!operation?.operationId) continue;
    const { state } = operation;
    // biome-ignore lint/plugin/ownerAfterWait: asked after this operation was read
    queryClient.setQueryData(['chain-platform', 'operations', record.operationId], operation);
    endChainWriteAttempt(operation);
    if (state !== record.lastState && isVerified(state)) await refreshChainOperationEffects();
    const hasEnded = state === 'FINALIZED' || state === 'FAILED' || state === 'EXPIRED';
    const updated = {
      ...record,
      lastState: state,
      safeToRetry: operation.safeToRetry === true,
      updatedAt: new Date().toISOString(),
    };
    outcome.set(record.operationId, hasEnded ? null : updated);
  }
  if (outcome.size === 0) return;
  // Records that were written meanwhile stay; those that were forgotten meanwhile do not come back.
  await change(scope, (records) =>
    records
      .map((record) => {
        const result = outcome.get(record.operationId);
        return result === undefined ? record : result;
      })
      .filter((record) => record !== null),
  );
}

export const isVerified = (state: ChainOperationState): boolean =>
  state === 'CONFIRMED' || state === 'FINALIZED';

/** A verified write changes what the person has and what they did: both are read anew. */
export async function refreshChainOperationEffects(): Promise<void> {
  const families = [['portfolio'], ['chain-platform', 'portfolio'], ['chain-platform', 'activity']] as const;
  await Promise.all(families.map((queryKey) => queryClient.invalidateQueries({ queryKey })));
}

/** Fails, and changes nothing, when the present records cannot be read: they may be readable again later. */
function change(
  scope: string,
  apply: (records: PendingChainOperation[]) => PendingChainOperation[],
): Promise<void> {
  return stored.update(scope, (list) => apply(validRecords(list, scope)).slice(-MOST_RECORDS));
}

const isTime = (value: unknown) => typeof value === 'string' && !Number.isNaN(Date.parse(value));
const isAbsentOr = (type: 'string' | 'boolean', value: unknown) =>
  value === undefined || typeof value === type;

function isPendingOperation(record: unknown, scope: string): record is PendingChainOperation {
  return (
    isRecord(record) &&
    readText(record.operationId) !== undefined &&
    record.accountScope === scope &&
    isTime(record.expiresAt) &&
    isTime(record.updatedAt) &&
    isAbsentOr('string', record.chain) &&
    isAbsentOr('string', record.clientQuoteFingerprint) &&
    isAbsentOr('boolean', record.safeToRetry)
  );
}
