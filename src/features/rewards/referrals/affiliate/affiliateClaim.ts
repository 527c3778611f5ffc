import { useMutation, useQueryClient } from '@tanstack/react-query';
import * as v from 'valibot';
import { isRefusal } from '@/core/chains/venue/venueBackend';
import { moneyMutation } from '@/core/query';
import { isRecord, readText } from '@/core/records';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import type { AffiliateService } from '@/core/sdk/rewards/AffiliateService';
import { noteOwner, OwnerChangedError } from '@/core/session/owner';
import { AFFILIATE_QUERY_KEYS, ensureAffiliateService } from './affiliateKeys';
import { type AffiliatePayout, AffiliatePayouts } from './affiliateRecords';

export const MOST_PAYOUTS = 50;

/** The claim left the device, and nothing tells whether it arrived. */
export class ClaimOutcomeUnknownError extends Error {
  override name = 'ClaimOutcomeUnknownError';
  constructor() {
    super('No answer came. Look at your payouts before you try again.');
  }
}

type Claims = Pick<AffiliateService, 'claim' | 'getPayouts'>;

const readPayouts = async (affiliate: Claims): Promise<readonly AffiliatePayout[]> =>
  v.parse(AffiliatePayouts, await affiliate.getPayouts({ limit: MOST_PAYOUTS })).payouts;

/** Claims once. When the answer is lost, a payout that was not there before says that the claim was made. */
export async function claimCommissions(affiliate: Claims): Promise<unknown> {
  const owner = noteOwner();
  const earlier = await owner.settle(
    readPayouts(affiliate).catch((cause: unknown) => {
      throw new Error('Your payouts could not be checked, so nothing was claimed. Try again.', { cause });
    }),
  );
  let answer: unknown;
  try {
    answer = await owner.settle(affiliate.claim());
  } catch (error) {
    if (error instanceof OwnerChangedError || isRefusal(error)) throw error;
    const payouts = await owner.settle(readPayouts(affiliate).catch(() => []));
    const payout = payouts.find(({ id }) => earlier.every((one) => one.id !== id));
    if (!payout) throw new ClaimOutcomeUnknownError();
    return { success: true, payout };
  }
  if (isRecord(answer) && answer.success === false) {
    throw new Error(readText(answer.message) ?? 'Your commission could not be claimed.');
  }
  return answer;
}

/** Claims all commission that is available. */
export function useAffiliateClaim() {
  const { sdk } = useNuvraSDK();
  const queryClient = useQueryClient();
  return useMutation({
    ...moneyMutation,
    mutationFn: () => claimCommissions(ensureAffiliateService(sdk)),
    // After a refusal too: what it was about has changed.
    onSettled: () => void queryClient.invalidateQueries({ queryKey: AFFILIATE_QUERY_KEYS.all }),
  });
}
