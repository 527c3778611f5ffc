import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useRef } from 'react';
import * as v from 'valibot';
import { isRecord, readText } from '@/core/records';
import { isRefusal } from '@/core/sdk/NuvraError';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import type { AffiliateService } from '@/core/sdk/rewards/AffiliateService';
import { noteOwner, OwnerChangedError } from '@/core/session/owner';
import { t } from '@/ui/language';
import { AFFILIATE_QUERY_KEYS, ensureAffiliateService } from './affiliateKeys';
import { type AffiliatePayout, AffiliatePayouts } from './affiliateRecords';

export const MOST_PAYOUTS = 50;

/** The claim left the device, and nothing tells whether it arrived. */
export class ClaimOutcomeUnknownError extends Error {
  override name = 'ClaimOutcomeUnknownError';
  /** The payouts before it. One that is not among them tells that the claim arrived. */
  readonly earlier: readonly AffiliatePayout[];

  constructor(earlier: readonly AffiliatePayout[]) {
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
 */
export async function claimCommissions(affiliate: Claims, lastFailure?: unknown): Promise<unknown> {
  const owner = noteOwner();
  const isUnsettled = lastFailure instanceof ClaimOutcomeUnknownError;
  const present = await owner.settle(
    readPayouts(affiliate).catch((cause: unknown) => {
      if (isUnsettled) throw lastFailure;
      throw new Error(
        t(
          'referrals.claim.notChecked',
          'Your payouts could not be checked, so nothing was claimed. Try again.',
        ),
        { cause },
      );
    }),
  );
  const earlier = isUnsettled ? lastFailure.earlier : present;
  let answer: unknown;
  try {
    answer = await owner.settle(affiliate.claim());
  } catch (error) {
    if (error instanceof OwnerChangedError || (isRefusal(error) && !isUnsettled)) throw error;
    const payouts = await owner.settle(readPayouts(affiliate).catch(() => present));
    const payout = payouts.find(({ id }) => earlier.every((one) => one.id !== id));
    if (payout) return { success: true, payout };
    throw isRefusal(error) ? error : new ClaimOutcomeUnknownError(earlier);
  }
  if (isRecord(answer) && answer.success === false) {
    throw new Error(
      readText(answer.message) ?? t('referrals.claim.refused', 'Your commission could not be claimed.'),
    );
  }
  return answer;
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
