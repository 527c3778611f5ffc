import type { ChainOperation } from '@/core/sdk/chainPlatform/ChainPlatformService';
import { isVerified } from './pendingOperations';
import {
  endChainWriteAttempt,
  getOrCreateChainWriteAttempt,
  releaseChainWriteAttempt,
  rememberChainWriteExpiry,
} from './writeAttempts';

interface PreparedWrite<Operation> {
  prepared: Operation;
  submitIdempotencyKey: string;
}

/**
 * Has the backend prepare a write, always the same one for the same `scope`, so that it can't be made twice. One that has
 * ended is no new one: its keys are released, and another is prepared.
 */
export async function prepareChainWrite<Operation extends ChainOperation>({
  scope,
  prefix,
  prepare,
  isNew = true,
}: {
  /** Names everything that makes two writes the same. */
  scope: string;
  /** Of the keys. */
  prefix: string;
  prepare(idempotencyKey: string): Promise<Operation>;
  /** False for callers who keep no record of what is on its way: to them, one like it that has arrived is theirs. */
  isNew?: boolean;
}): Promise<PreparedWrite<Operation>> {
  const prepareOne = async () => {
    const { idempotencyKey, submitIdempotencyKey } = getOrCreateChainWriteAttempt(scope, prefix);
    const prepared = await prepare(idempotencyKey);
    rememberChainWriteExpiry(scope, prepared.expiresAt, submitIdempotencyKey);
    return { prepared, submitIdempotencyKey };
  };
  const first = await prepareOne();
  const { state, safeToRetry } = first.prepared;
  const hasComeToNothing = (state === 'EXPIRED' || state === 'FAILED') && safeToRetry === true;
  if (!hasComeToNothing && !(isNew && isVerified(state))) return first;
  endChainWriteAttempt(first.prepared);
  releaseChainWriteAttempt(scope, first.submitIdempotencyKey);
  return prepareOne();
}
