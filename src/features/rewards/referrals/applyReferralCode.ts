/*
 * Applies a typed referral code in a fixed order: local checks, a status check at the backend, the
 * local checks again, then the write. Refusals decided here carry a `reason`; a refusal by the
 * backend is a plain error with its message.
 */
import { readText } from '@/core/records';
import type { AffiliateService } from '@/core/sdk/rewards/AffiliateService';
import { t } from '@/ui/language';
import { getPendingReferralCode } from './pendingReferral';

/**
 * Functions, so that each text is translated when the error is made and not when the module loads.
 */
const MESSAGES = {
  'empty-code': () => t('referrals.entry.emptyCode', 'Enter a referral code.'),
  'stale-session': () => t('referrals.entry.staleSession', 'Your account changed. Try again.'),
  'pending-invite': () =>
    t('referrals.entry.pendingInvite', 'Your invite link is still being applied. Try again shortly.'),
  unavailable: () => t('referrals.entry.statusUnavailable', 'Referral status is unavailable. Try again.'),
  'already-referred': () => t('referrals.entry.alreadyReferred', 'You are already referred.'),
} as const;

type ReferralCodeEntryReason = keyof typeof MESSAGES;

/** Why a typed code was not applied, before the backend had a say. */
export class ReferralCodeEntryError extends Error {
  override name = 'ReferralCodeEntryError';
  readonly reason: ReferralCodeEntryReason;

  constructor(reason: ReferralCodeEntryReason) {
    super(MESSAGES[reason]());
    this.reason = reason;
  }
}

/** Names who brought somebody, by a code that they have typed. `isCurrentAccount` says whether it is still them. */
export async function applyReferralCode(
  affiliate: Pick<AffiliateService, 'checkAttribution' | 'addRetroactiveReferral'>,
  typed: string,
  isCurrentAccount: () => boolean,
) {
  const code = typed.trim();
  // Called on both sides of the status request, because the account can change or an invite link
  // can arrive while it is awaited.
  const assertReady = () => {
    if (!isCurrentAccount()) throw new ReferralCodeEntryError('stale-session');
    if (getPendingReferralCode()) throw new ReferralCodeEntryError('pending-invite');
  };
  if (!code) throw new ReferralCodeEntryError('empty-code');
  assertReady();
  const { success, isReferred } = await affiliate.checkAttribution();
  assertReady();
  if (!success) throw new ReferralCodeEntryError('unavailable');
  if (isReferred) throw new ReferralCodeEntryError('already-referred');
  const answer = await affiliate.addRetroactiveReferral(code);
  // The code has been sent by now; this only keeps its result from being reported to another
  // account.
  if (!isCurrentAccount()) throw new ReferralCodeEntryError('stale-session');
  // An answer that does not say how it went is no refusal.
  const isApplied = answer.success ?? (await affiliate.checkAttribution()).isReferred;
  // `success: false` ends here at once. If `success` is absent, the second status check decides:
  // `isReferred` true counts as applied.
  if (!isApplied) {
    throw new Error(
      readText(answer.message) ?? t('referrals.entry.notApplied', 'Referral could not be applied'),
    );
  }
  return answer;
}
