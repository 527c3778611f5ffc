import type { RampService } from '@/core/sdk/funding/RampService';
import { NuvraError } from '@/core/sdk/NuvraError';

/**
 * Opens a checkout. A Cash deposit has one at a time: another that was left for this way to pay makes room. The backend
 * refuses to give up what has been paid.
 */
export async function replaceOpenCheckout<Session>(
  ramp: RampService,
  fundingIntentId: string | undefined,
  open: () => Promise<Session>,
): Promise<Session> {
  try {
    return await open();
  } catch (failure) {
    const isInTheWay = failure instanceof NuvraError && failure.status === 409;
    if (!fundingIntentId || !isInTheWay) throw failure;
    const other = await ramp.getFundingIntentCheckout(fundingIntentId).catch(() => undefined);
    if (!other?.fundingAttempt) throw failure;
    await ramp.abandonFundingIntentCheckout(fundingIntentId, other.fundingAttempt.attemptId);
    return await open();
  }
}
