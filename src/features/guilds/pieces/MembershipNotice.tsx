import { getReadState } from '@/core/query/readState';
import { useIsOnline } from '@/ui/feedback/useIsOnline';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import type { useGuildMe } from '../useGuilds';

/** Says that nobody knows whether the viewer has a clan. Without a network the page below says enough. */
export function MembershipNotice({ me }: { me: ReturnType<typeof useGuildMe> }) {
  const isOnline = useIsOnline();
  if (!isOnline || getReadState([me]) !== 'failed') return null;
  return (
    <RetryNotice
      message="Your own clan and your invitations didn’t load."
      onRetry={() => void me.refetch()}
      testID="guild.membership.failed"
    />
  );
}
