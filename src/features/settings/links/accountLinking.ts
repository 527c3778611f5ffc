import { useAuthStore } from '@/core/auth/authStore';
import { fetchProfile } from '@/core/auth/profile';
import { getCurrentUserId } from '@/core/auth/profileUpdate';
import { readRecord, readText, type UnknownRecord } from '@/core/records';
import { isRefusal } from '@/core/sdk/NuvraError';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import type { AccountLink } from '@/core/sdk/tokens/SocialService';
import { noteOwner } from '@/core/session/owner';
import { getAuthReturnAddress, openAuthSession } from '@/platform/authSession';

/** A service whose accounts can be linked on its own page. */
export interface LinkProvider {
  /** Of the profile and of the backend's answer. */
  field: 'discord' | 'x';
  /** In the texts of its errors. */
  name: string;
  /** Where its page leads: the backend's own address, which sends the person on into the app. */
  redirectUri: string;
  start(sdk: NuvraSDK, request: { redirectUri: string; appRedirectUri: string }): Promise<AccountLink>;
  finish(sdk: NuvraSDK, answer: { code: string; state: string; redirectUri: string }): Promise<UnknownRecord>;
}

/**
 * Links an account on its service's own page and keeps it in the profile. Null when the person closed that page, said
 * no there, or has signed out meanwhile.
 */
export async function linkAccount(
  sdk: NuvraSDK | null,
  { field, name, redirectUri, start, finish }: LinkProvider,
): Promise<UnknownRecord | null> {
  if (!sdk) throw new Error('SDK not initialized');
  const owner = noteOwner({ account: getCurrentUserId });
  const beginning = start(sdk, { redirectUri, appRedirectUri: getAuthReturnAddress() }).then(readRecord);
  const asking = beginning.then((begun) => {
    if (!owner.isCurrent()) return null;
    const url = readText(begun?.url);
    if (!url) throw new Error(`Failed to start ${name} authorization`);
    return url;
  });

  const session = await openAuthSession(asking);
  if (session.type === 'dismissed' || !owner.isCurrent()) return null;
  if (session.type === 'failed') throw new Error(`${name} authorization was not completed`);

  const answer = readReturn(session.url);
  const state = readText((await beginning)?.state);
  // Without the word that this link was begun with, somebody else may have made up the answer.
  const isOurs = Boolean(state) && answer.states.includes(state);
  if (isOurs && answer.error === 'access_denied') return null;
  if (!answer.code) throw new Error(`Missing authorization code from ${name}`);
  if (!state || !isOurs) throw new Error(`State mismatch during ${name} linking`);

  const readLinked = (record: unknown) => readRecord(readRecord(record)?.[field]) ?? null;
  const before = readLinked(useAuthStore.getState().user);
  const account = await finish(sdk, { code: answer.code, state, redirectUri })
    .then(readLinked, async (error: unknown) => {
      // A lost answer may have linked the account all the same.
      const mayBeLinked = !before && !isRefusal(error) && owner.isCurrent();
      const linked = mayBeLinked && readLinked((await fetchProfile().catch(() => null))?.user);
      if (!linked) throw error;
      return linked;
    })
    .finally(() => {
      // A profile that is on its way may not know of it.
      if (owner.isCurrent()) useAuthStore.getState().requestProfileRefresh();
    });
  const { user, setUser } = useAuthStore.getState();
  // The profile may have changed since the link was begun.
  if (account && user && owner.isCurrent()) setUser({ ...user, [field]: account });
  return owner.isCurrent() ? account : null;
}

/** What the service's page has sent back. Some services nest it as a query of its own inside `state`. */
function readReturn(url: string) {
  const query = new URLSearchParams(/\?([^#]*)/.exec(url)?.[1]);
  // A name that comes twice says nothing.
  const read = (from: URLSearchParams, name: string) =>
    from.getAll(name).length === 1 ? readText(from.get(name)) : undefined;
  const outerState = read(query, 'state');
  const nested = new URLSearchParams(outerState);
  return {
    code: read(query, 'code') ?? read(nested, 'code'),
    error: read(query, 'error') ?? read(nested, 'error'),
    states: [outerState, read(nested, 'state')],
  };
}
