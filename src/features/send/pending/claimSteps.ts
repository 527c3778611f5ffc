import type { SendTrace } from '@/core/chains/sendTrace';
import { t } from '@/ui/language';
import {
  armPendingSendOperationForBroadcast,
  type PendingSendClaim,
  PendingSendClaimOwnershipError,
  type PendingSendOperation,
  type PendingSendUpdate,
  updatePendingSendOperationForClaim,
} from './pendingSendStore';
import { SendConfirmationPendingError, SendNotBroadcastError } from './sendFailures';

/** Must have worked before anything that can move money is called. */
export async function armClaim(claim: PendingSendClaim, update: PendingSendUpdate): Promise<void> {
  try {
    await armPendingSendOperationForBroadcast(claim, update);
  } catch (error) {
    throw error instanceof PendingSendClaimOwnershipError
      ? error
      : new SendNotBroadcastError(describeUnsaved());
  }
}

export const describeUnsaved = () =>
  t('send.notSaved', 'Your device could not save this transfer, so nothing was sent.');

/** By this a later run of the app finds out how the send has ended. Nothing may leave when it fails. */
export async function noteTraceOnClaim(claim: PendingSendClaim, trace: SendTrace): Promise<void> {
  const latest = { sponsorshipIntentId: null, txHash: null, ...trace };
  const noted = await updatePendingSendOperationForClaim(claim, latest).catch(() => {
    throw new SendNotBroadcastError(describeUnsaved());
  });
  // Somebody has found that the try before this one came to nothing, and has told the person so.
  if (!noted) throw new PendingSendClaimOwnershipError('This transfer attempt has ended already.');
}

/** Notes at once what is known of money that may have left. Undefined when its outcome is already proven. */
export async function recordOnClaim(
  claim: PendingSendClaim,
  update: PendingSendUpdate,
  whenNotSaved: string,
): Promise<PendingSendOperation | undefined> {
  try {
    return await updatePendingSendOperationForClaim(claim, update);
  } catch {
    throw new SendConfirmationPendingError(whenNotSaved, {
      transactionHash: update.txHash ?? undefined,
      relayRequestId: update.relayRequestId ?? undefined,
    });
  }
}
