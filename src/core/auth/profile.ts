import { isRecord, parseJson } from '@/core/records';
import { API_TIMEOUT, SERVER_URL } from '@/core/sdk/environment';
import { noteSender, sendToBackend } from '@/core/sdk/sendToBackend';
import { getAccessToken, onUnauthorized, signOut } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { readUserProfile, type UserProfile, useAuthStore } from './authStore';

export class ProfileUnauthorizedError extends Error {
  override name = 'ProfileUnauthorizedError';
  constructor() {
    super('The session is no longer accepted by Nuvra');
  }
}

const RETRY_DELAYS_MS = [800, 2000];

/** Asks the backend for the signed-in person's profile. */
export async function fetchProfile(): Promise<{ user: UserProfile; isNewUser: boolean }> {
  let isRenewed = false;
  const sender = await noteSender({
    getAccessToken,
    async onUnauthorized(refused) {
      const renewed = await onUnauthorized(refused);
      isRenewed = renewed !== null;
      return renewed;
    },
  });
  if (!sender.token) throw new ProfileUnauthorizedError();
  const request = { sender, timeoutMs: API_TIMEOUT };
  return await sendToBackend(`${SERVER_URL}/auth/me`, request, async (response) => {
    // A token may only be out of date: by a clock that was changed, or because nobody can renew it now. What ends the
    // session is the refusal of a new one.
    if (response.status === 401 && isRenewed) throw new ProfileUnauthorizedError();
    if (!response.ok) throw new Error(`Profile request failed (${response.status})`);
    const body = parseJson(await response.text());
    const user = isRecord(body) && body.success === true ? readUserProfile(body.user) : null;
    if (!isRecord(body) || !user) throw new Error('Invalid profile response');
    return { user, isNewUser: Boolean(body.isNewUser) };
  });
}

let newestLoad = 0;
/** The load whose answer is in the store. */
let shownLoad = 0;

/**
 * Loads the profile into the store, in up to three tries. Of overlapping loads the first answer is shown, and only a
 * newer load's replaces it; a failure counts when no newer load is under way. A sign-out ends them all.
 */
export async function loadProfile(subject: string): Promise<void> {
  const { setProfileLoading, setProfile, setProfileError } = useAuthStore.getState();
  setProfileLoading();
  newestLoad += 1;
  const load = newestLoad;
  const owner = noteOwner();
  const isCurrent = () => {
    const { profileStatus } = useAuthStore.getState();
    // Shown already, or still waited for: any other state means that the loading was given up.
    const isWanted = profileStatus === 'loading' || profileStatus === 'ready';
    return owner.isCurrent() && isWanted && load > shownLoad;
  };
  const isNewest = () => isCurrent() && load === newestLoad;
  for (let attempt = 0; ; attempt += 1) {
    try {
      const { user } = await fetchProfile();
      if (!isCurrent()) return;
      shownLoad = load;
      setProfile(user, subject);
      return;
    } catch (error) {
      if (!isNewest()) return;
      if (error instanceof ProfileUnauthorizedError) {
        void signOut('session_revoked');
        return;
      }
      const delay = RETRY_DELAYS_MS[attempt];
      if (delay === undefined) {
        setProfileError((error instanceof Error && error.message) || 'Could not load your profile');
        return;
      }
      await new Promise((resolve) => setTimeout(resolve, delay));
      if (!isNewest()) return;
    }
  }
}
