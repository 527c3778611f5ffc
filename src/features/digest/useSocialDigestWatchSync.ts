import { useEffect } from 'react';
import { useAuthStore } from '@/core/auth/authStore';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { useSession } from '@/core/session';
import { getSocialAccessToken, socialApi } from '@/core/social/socialClient';
import { buildSocialDigestWatchSet } from './watchSet';

/** People save several markets in a row; only the last list is sent. */
const QUIET_MS = 500;

/** Lets the digest watch the markets that are saved on this device. An empty list ends the watching. */
export function useSocialDigestWatchSync(enabled: boolean): void {
  const { isSignedIn } = useSession();
  const userId = useAuthStore(({ user }) => user?.id);
  const bookmarks = useBookmarksStore((state) => state.bookmarks);
  useEffect(() => {
    if (!enabled || !isSignedIn || userId === undefined) return;
    const watches = buildSocialDigestWatchSet(bookmarks);
    const timer = setTimeout(async () => {
      try {
        await socialApi.replaceDigestWatches(await getSocialAccessToken(), watches);
      } catch {
        // The next change sends the whole list again.
      }
    }, QUIET_MS);
    return () => clearTimeout(timer);
  }, [enabled, isSignedIn, userId, bookmarks]);
}
