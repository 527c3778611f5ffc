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

/**
 * Sends a claim once. Whatever goes wrong, `findClaimed` looks first whether the reward is claimed by now: the answer
 * may have been lost after the work was done, and a claim made before is refused.
 */
export async function claimOnce<Claimed>(
  claim: () => Promise<Claimed>,
  findClaimed: () => Promise<Claimed | undefined>,
): Promise<Claimed> {
  const owner = noteOwner();
  try {
    return await owner.settle(claim());
  } catch (error) {
    if (error instanceof OwnerChangedError) throw error;
    const claimed = await owner.settle(findClaimed().catch(() => undefined));
    if (claimed !== undefined) return claimed;
    throw isRefusal(error) ? error : new UnknownClaimError();
  }
}
