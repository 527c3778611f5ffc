import type { ChainOperation } from '@/core/sdk/chainPlatform/ChainPlatformService';
import { serverNow } from '@/core/serverClock';
import { randomUUID } from '@/platform/crypto';

/** One thing that a person wants done once, however often it is tried. */
interface WriteAttempt {
  idempotencyKey: string;
  touchedAt: number;
  expiresAtMs?: number;
  /** The operation that is being signed, or may be with the chain, and by how many. Until it ends the keys stay. */
  held?: { operationId: string; by: number };
}

interface WriteAttemptKeys {
  idempotencyKey: string;
  submitIdempotencyKey: string;
}

const MOST_ATTEMPTS = 256;
const attempts = new Map<string, WriteAttempt>();

const keysOf = ({ idempotencyKey }: WriteAttempt): WriteAttemptKeys => ({
  idempotencyKey,
  submitIdempotencyKey: `${idempotencyKey}:submit`,
});

/**
 * The keys under which a write is prepared and submitted. `scope` names everything that makes two writes the
 * same; until it is released, trying again finds the same operation and never makes a second one.
 */
export function getOrCreateChainWriteAttempt(scope: string, prefix: string): WriteAttemptKeys {
  const now = serverNow();
  prune(now);
  const present = attempts.get(scope);
  if (present) {
    present.touchedAt = now;
    return keysOf(present);
  }
  const created = { idempotencyKey: `${prefix}:${randomUUID()}`, touchedAt: now };
  attempts.set(scope, created);
  return keysOf(created);
}

/** After its expiry the prepared operation can no longer be submitted, and a new attempt gets new keys. */
export function rememberChainWriteExpiry(
  scope: string,
  expiresAt: string,
  submitIdempotencyKey?: string,
): void {
  const attempt = attemptWith(scope, submitIdempotencyKey);
  const expiresAtMs = Date.parse(expiresAt);
  if (!attempt || Number.isNaN(expiresAtMs)) return;
  attempt.expiresAtMs = expiresAtMs;
  attempt.touchedAt = serverNow();
}

/** Whoever releases has seen their own write end: keys that are held by now belong to a later one like it. */
export function releaseChainWriteAttempt(scope: string, submitIdempotencyKey?: string): void {
  const attempt = attemptWith(scope, submitIdempotencyKey);
  if (attempt && !attempt.held) attempts.delete(scope);
}

/** The present attempt, unless it has other keys than the caller's write: then it is a later one like it. */
function attemptWith(scope: string, submitIdempotencyKey: string | undefined): WriteAttempt | undefined {
  const present = attempts.get(scope);
  if (!present || !submitIdempotencyKey) return present;
  return keysOf(present).submitIdempotencyKey === submitIdempotencyKey ? present : undefined;
}

/**
 * Keeps an attempt, whatever expires meanwhile, until its operation has ended. Whoever has submitted nothing after all
 * calls the returned function, which says whether nobody else has the operation in hand.
 */
export function holdChainWriteAttempt(submitIdempotencyKey: string, operationId: string): () => boolean {
  const attempt = [...attempts.values()].find(
    (one) => keysOf(one).submitIdempotencyKey === submitIdempotencyKey,
  );
  if (!attempt) return () => true;
  attempt.held ??= { operationId, by: 0 };
  const { held } = attempt;
  held.by += 1;
  return () => {
    held.by -= 1;
    if (held.by > 0) return false;
    if (attempt.held === held) delete attempt.held;
    return true;
  };
}

/**
 * Ends the hold of an operation that has ended. Its keys stay until they expire or their caller releases them: the
 * person may not know yet that it has ended, and their next press must find it instead of paying again.
 */
export function endChainWriteAttempt({
  operationId,
  state,
}: Pick<ChainOperation, 'operationId' | 'state'>): void {
  if (!['CONFIRMED', 'FINALIZED', 'FAILED', 'EXPIRED'].includes(state)) return;
  for (const attempt of attempts.values()) {
    if (attempt.held?.operationId === operationId) delete attempt.held;
  }
}

function prune(now: number): void {
  for (const [scope, { expiresAtMs, held }] of attempts) {
    if (!held && expiresAtMs !== undefined && expiresAtMs <= now) attempts.delete(scope);
  }
  if (attempts.size <= MOST_ATTEMPTS) return;
  const droppable = [...attempts].filter(([, { held }]) => !held);
  droppable.sort(([, a], [, b]) => a.touchedAt - b.touchedAt);
  for (const [scope] of droppable.slice(0, attempts.size - MOST_ATTEMPTS)) attempts.delete(scope);
}
