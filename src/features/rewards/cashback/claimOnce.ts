import { findRefused } from '@/core/refusals';
import { isRefusal } from '@/core/sdk/NuvraError';
import { noteOwner, OwnerChangedError } from '@/core/session/owner';
import { t } from '@/ui/language';

/** A claim left the device, and nothing tells whether it arrived. */
export class UnknownClaimError extends Error {
  override name = 'UnknownClaimError';
  constructor() {
    super(t('rewards.claim.unknown', 'No answer came. Your reward is safe: look again in a moment.'));
  }
}

/** By then every list names what was claimed. */
const LAG_MS = 4000;

/**
 * Sends a claim once. Whatever goes wrong, `findClaimed` looks first whether the reward is claimed by now: the answer
 * may have been lost after the work was done, and a claim made before is refused, for whatever reason.
 */
export async function claimOnce<Claimed>(
  claim: () => Promise<Claimed>,
  findClaimed: () => Promise<Claimed | undefined>,
  describeUnknown: (failure: unknown) => unknown = () => new UnknownClaimError(),
): Promise<Claimed> {
  const owner = noteOwner();
  try {
    return await owner.settle(claim());
  } catch (error) {
    if (error instanceof OwnerChangedError) throw error;
    const trace = await owner.settle(findRefused(findClaimed, LAG_MS));
    if (trace.kind === 'there') return trace.found;
    throw isRefusal(error) && trace.kind === 'not there' ? error : describeUnknown(error);
  }
}
