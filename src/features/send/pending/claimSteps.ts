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
