import { findRefused } from '@/core/refusals';
import type { EvmSponsorshipIntent } from '@/core/sdk/chainPlatform/GaslessService';
import type { WorkOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { waitAtMost } from '@/platform/timeLimit';
import { delay } from '../delay';
import { needEffect } from './askChain';
import { codeOf, GaslessExecutionError, StaleGaslessIntentError } from './gaslessErrors';
import {
  getEvmSponsorshipIntent,
  rethrowLastWord,
  type SignedIntent,
  type SponsorshipSdk,
  submitEvmSponsorshipIntent,
} from './intents';

const REFRESHES = 80;
const REFRESH_EVERY = 750;
/** A person waits for this: however slowly the backend answers, they hear by then that nobody knows yet. */
const MOST_TIME = REFRESHES * REFRESH_EVERY;
const RESUBMIT_EVERY = 4;
const READ_BACKS = 3;

/** Refusals after which the backend has not sent anything, unless it has had the same submission before. */
const REFUSED_BEFORE_BROADCAST = new Set<string | undefined>([
  'INVALID_REQUEST',
  'EVM_SPONSORSHIP_DISABLED',
  'WALLET_NOT_BOUND',
  'USER_NOT_ELIGIBLE',
  'CHAIN_NOT_SUPPORTED',
  'POLICY_REJECTED',
  'INTENT_EXPIRED',
  'SIGNATURE_INVALID',
  'AUTHORIZATION_INVALID',
]);

/** In these the backend may not have taken the submission yet. */
const MAY_WAIT_FOR_SUBMISSION = new Set(['PREPARED', 'SIGNING', 'SIGNED', 'SUBMISSION_UNKNOWN']);

type KnownState = EvmSponsorshipIntent | undefined;

/** Hands over the signatures and follows the intent to its end; gives the hash of the confirmed transaction. */
export async function submitAndConfirm(
  sdk: SponsorshipSdk,
  signed: SignedIntent,
  owner: WorkOwner,
): Promise<string> {
  const { intentId, innerSignature, authorization } = signed;
  const submit = () => submitEvmSponsorshipIntent(sdk, intentId, innerSignature, authorization);
  const read = async () => {
    owner.assertCurrent();
    return getEvmSponsorshipIntent(sdk, intentId);
  };

  const endsAt = Date.now() + MOST_TIME;
  const timeLeft = () => endsAt - Date.now();
  const inTime = (answer: Promise<KnownState>) => owner.settle(waitAtMost(timeLeft(), answer));

  owner.assertCurrent();
  let state: KnownState = await inTime(submit().catch((error) => stateAfterFailure(error, signed, read)));
  for (let refresh = 1; refresh <= REFRESHES && timeLeft() > 0; refresh += 1) {
    const hash = evaluateIntentState(state, intentId);
    if (hash) {
      await owner.settle(needEffect(signed, hash));
      return hash;
    }
    await owner.settle(delay(REFRESH_EVERY));
    const isDue = refresh % RESUBMIT_EVERY === 0 && state && MAY_WAIT_FOR_SUBMISSION.has(state.status);
    const answer = (isDue ? submit() : read()).catch((error) => {
      rethrowLastWord(error);
      // An earlier submission may have been taken: only the intent itself can say that nothing was sent.
      return codeOf(error) === 'STALE_INTENT' ? read().catch(() => undefined) : undefined;
    });
    const next = await inTime(answer);
    // A transaction that was once named may land, whether later answers name it or not.
    if (next) state = { ...next, txHash: next.txHash ?? state?.txHash };
  }
  throw new GaslessExecutionError(
    state?.txHash
      ? translate('wallet.sponsored.confirming', 'The sponsored transaction is still confirming.')
      : translate('wallet.sponsored.unknown', 'The sponsorship submission result is still being reconciled.'),
    {
      code: state?.errorCode ?? undefined,
      safeToFallback: false,
      intentId,
      txHash: state?.txHash ?? undefined,
    },
  );
}

/** By then an intent tells that its submission was taken. */
const LAG_MS = 2000;

/**
 * What a failed submission means. A refusal ends the work only once the intent itself still waits for one: it may be for a
 * copy that the network has made of the request. Anything else leaves open whether it was taken.
 */
async function stateAfterFailure(
  error: unknown,
  { intentId }: SignedIntent,
  read: () => Promise<EvmSponsorshipIntent>,
): Promise<KnownState> {
  rethrowLastWord(error);
  const code = codeOf(error);
  const isRefused = code === 'STALE_INTENT' || REFUSED_BEFORE_BROADCAST.has(code);
  if (!isRefused) return readBack(read);
  const look = async () => {
    const state = await read();
    return state.status === 'PREPARED' ? undefined : state;
  };
  const trace = await findRefused(look, LAG_MS);
  if (trace.kind !== 'not there') return trace.kind === 'there' ? trace.found : undefined;
  if (code === 'STALE_INTENT') throw new StaleGaslessIntentError();
  const message = error instanceof Error && error.message;
  throw new GaslessExecutionError(message || 'The sponsorship request was rejected.', {
    code,
    safeToFallback: true,
    intentId,
    cause: error,
  });
}

async function readBack(read: () => Promise<EvmSponsorshipIntent>): Promise<KnownState> {
  for (let attempt = 1; attempt <= READ_BACKS; attempt += 1) {
    try {
      return await read();
    } catch (error) {
      rethrowLastWord(error);
      await delay(350 * attempt);
    }
  }
  return undefined;
}

/** The hash of a confirmed transaction; nothing while it is under way; throws when the intent has ended otherwise. */
function evaluateIntentState(state: KnownState, intentId: string): string | undefined {
  if (!state) return undefined;
  const { status, errorCode, failureReason } = state;
  const txHash = state.txHash ?? undefined;
  const end = (message: string, code: string | undefined, safeToFallback: boolean) =>
    new GaslessExecutionError(message, { code, safeToFallback, intentId, txHash });
  if (status === 'CONFIRMED') {
    if (txHash) return txHash;
    throw end('The backend confirmed sponsorship without a transaction hash.', 'INTENT_DATA_INVALID', false);
  }
  if (status === 'EXPIRED') {
    throw end('The sponsorship request expired before it was submitted.', 'INTENT_EXPIRED', !txHash);
  }
  if (status === 'FAILED') {
    if (errorCode === 'STALE_INTENT' && !txHash) throw new StaleGaslessIntentError();
    const reason = failureReason || translate('wallet.sponsored.failed', 'The sponsored transaction failed.');
    throw end(reason, errorCode ?? undefined, !txHash);
  }
  return undefined;
}
