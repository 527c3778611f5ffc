import type { RampWidgetRequest } from '@/core/sdk/funding/RampService';
import { NuvraError } from '@/core/sdk/NuvraError';
import { isAmbiguousSubmitTransportError } from '@/core/trading/orders/errorReading';
import type { RampWidgetSession } from '../../catalog/rampTypes';
import type { Checkout } from './createCheckout';

/**
 * The provider's page for a purchase. A deposit has one checkout at a time, so it can tell what a lost answer was. One
 * that stands in the way is for a purchase that was given up before its page opened.
 */
export async function createHostedSession(
  { ramp, details, settle, isWanted }: Checkout,
  request: RampWidgetRequest,
): Promise<RampWidgetSession> {
  const { fundingIntentId } = request;
  try {
    return await settle(ramp.createWidgetUrl(request));
  } catch (failure) {
    const isInTheWay = failure instanceof NuvraError && failure.status === 409;
    const isLost = !isInTheWay && isAmbiguousSubmitTransportError(failure);
    if (!fundingIntentId || !isWanted() || !(isLost || isInTheWay)) throw failure;
    const open = await settle(ramp.getFundingIntentCheckout(fundingIntentId).catch(() => undefined));
    // Where the network has repeated the request, the refusal was for its second copy.
    if (open?.partnerOrderId === details.partnerOrderId) return open;
    if (!open?.fundingAttempt || isLost) throw failure;
    // The backend refuses to give up what has been paid.
    await settle(ramp.abandonFundingIntentCheckout(fundingIntentId, open.fundingAttempt.attemptId));
    return await settle(ramp.createWidgetUrl(request));
  }
}
