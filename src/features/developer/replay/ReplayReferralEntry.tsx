import { useMutation } from '@tanstack/react-query';
import { ReferralCodeEntryContent } from '@/features/rewards/referrals/ReferralCodeEntry';
import { createReplayAttribution } from './replayFixtures';

/** Answers as the backend would, without asking it. */
export async function applyReplayReferral(code: string): Promise<{ success: true }> {
  const name = code.trim().toUpperCase();
  if (!name || name === 'INVALID') throw new Error('Invalid referral code');
  if (name === 'SELF') throw new Error('Self-referral not allowed');
  return { success: true };
}

/** The real form for a friend's code. Whatever is entered stays here. */
export function ReplayReferralEntry({ alreadyReferred }: { alreadyReferred: boolean }) {
  const data = createReplayAttribution(alreadyReferred);
  // These failures are wanted, and reported to nobody.
  const mutation = useMutation({
    mutationFn: applyReplayReferral,
    onError: () => undefined,
  });
  const attribution = { data, isFetching: false, isError: false, refetch: async () => ({ data }) };
  return <ReferralCodeEntryContent controller={{ pendingInvite: '', attribution, mutation }} />;
}
