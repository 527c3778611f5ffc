import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useRef } from 'react';
import * as v from 'valibot';
import { provesNothingMoved } from '@/core/refusals';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { readAccepted } from '@/core/sdk/readAnswer';
import type { AffiliateService } from '@/core/sdk/rewards/AffiliateService';
import { noteOwner } from '@/core/session/owner';
import { t } from '@/ui/language';
import { claimOnce } from '../../cashback/claimOnce';
import { AFFILIATE_QUERY_KEYS, ensureAffiliateService } from './affiliateKeys';
import { type AffiliatePayout, AffiliatePayouts } from './affiliateRecords';

export const MOST_PAYOUTS = 50;

/** The claim left the device, and nothing tells whether it arrived. */
export class ClaimOutcomeUnknownError extends Error {
  override name = 'ClaimOutcomeUnknownError';
  /** The payouts before it, if they could be read. One that is not among them tells that the claim arrived. */
  readonly earlier: readonly AffiliatePayout[] | undefined;

  constructor(earlier: readonly AffiliatePayout[] | undefined) {
    super(t('referrals.claim.unknown', 'No answer came. Look at your payouts before you try again.'));
    this.earlier = earlier;
  }
}

type Claims = Pick<AffiliateService, 'claim' | 'getPayouts'>;

const readPayouts = async (affiliate: Claims): Promise<readonly AffiliatePayout[]> =>
  v.parse(AffiliatePayouts, await affiliate.getPayouts({ limit: MOST_PAYOUTS })).payouts;

/**
 * Claims once. When the answer is lost, a payout that was not there before says that the claim was made. `lastFailure`
 * is that of the claim before: if its outcome is unknown, this one may be refused because the money is on its way.
 * Without a list of payouts it is claimed, too: a claim takes all that is available, and a second one finds nothing.
 */
export async function claimCommissions(affiliate: Claims, lastFailure?: unknown): Promise<unknown> {
  const owner = noteOwner();
  const present = await owner.settle(readPayouts(affiliate).catch(() => undefined));
  const earlier = lastFailure instanceof ClaimOutcomeUnknownError ? lastFailure.earlier : present;
  return claimOnce<unknown>(
    async () => readAccepted(await affiliate.claim()),
    async () => {
      if (!earlier) throw new Error('Nobody knows which payout is new');
      const payout = (await readPayouts(affiliate)).find(({ id }) => earlier.every((one) => one.id !== id));
      return payout && { success: true, payout };
    },
    (failure) => (!earlier && provesNothingMoved(failure) ? failure : new ClaimOutcomeUnknownError(earlier)),
  );
}

/** Claims all commission that is available. */
export function useAffiliateClaim() {
  const { sdk } = useNuvraSDK();
  const queryClient = useQueryClient();
  const lastFailure = useRef<unknown>(undefined);
  return useMutation({
    mutationFn: () => claimCommissions(ensureAffiliateService(sdk), lastFailure.current),
    onSettled(_answer, error) {
      lastFailure.current = error;
      // After a refusal too: what it was about has changed.
      void queryClient.invalidateQueries({ queryKey: AFFILIATE_QUERY_KEYS.all });
    },
  });
}
