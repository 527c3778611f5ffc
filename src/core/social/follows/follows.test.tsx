import { socialSettingsOf } from '@sandbox/services/social/ownAccount.ts';
import { profileOf } from '@sandbox/world/people/profiles.ts';
import { followedProfileIds, followedWallets } from '@sandbox/world/social/follows.ts';
import { crowdMembers } from '@sandbox/world/social/members.ts';
import { startAppTime } from '@test/appTime';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { isAnswering, watchRequests } from '@test/watchedRequests';
import { act, waitFor } from '@testing-library/react';
import * as tracking from '@/core/analytics/track';
import { provideFreeScreen } from '@/core/freeScreen';
import { registerForPushNotificationsAsync } from '@/core/pushRegistration';
import { queryClient } from '@/core/query';
import { whenScreenIsFree } from '@/frame/freeScreen';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import * as push from '@/platform/push';
import { socialQueryKeys } from '../socialQueryKeys';
import { useSocialFeed } from '../useSocialFeed';
import { useSocialProfile } from '../useSocialProfile';
import {
  useToggleExternalPolymarketFollow,
  useToggleSocialFollow,
  useUpdateExternalPolymarketFollowPreferences,
} from './useFollowMutations';
import {
  useExternalPolymarketActivity,
  useExternalPolymarketFollows,
  useFollowingProfiles,
} from './useFollows';

jest.mock('@/core/pushRegistration', () => ({
  registerForPushNotificationsAsync: jest.fn(async () => 'phone'),
}));
const register = jest.mocked(registerForPushNotificationsAsync);

beforeEach(() => register.mockClear());
afterEach(() => jest.restoreAllMocks());

const [trader] = crowdMembers();
if (!trader) throw new Error('There is no crowd');
const { profileId, walletAddress } = trader;

test('a first follow offers trade alerts once, where they can arrive; an unfollow never does', async () => {
  const app = await startTestApp();
  const confirm = jest.spyOn(window, 'confirm').mockReturnValue(true);
  const events = jest.spyOn(tracking, 'track');
  const { result } = await renderAppHook(useToggleSocialFollow);
  const follow = (isFollowing: boolean) => act(() => result.current.mutateAsync({ profileId, isFollowing }));

  await follow(false);
  await follow(true);
  expect(confirm).not.toHaveBeenCalled();
  jest.spyOn(push, 'canReceivePush').mockReturnValue(true);
  await follow(false);
  const { sandbox, person } = app;
  expect(followedProfileIds(sandbox, person.id)).toContain(profileId);
  expect(queryClient.getQueryData(socialQueryKeys.profile(profileId, String(person.id)))).toMatchObject({
    viewerRelationship: { isFollowing: true },
  });
  expect(events).toHaveBeenCalledWith('social_follow_changed', {
    feature: 'social',
    entry: 'unknown',
    following: true,
  });
  await waitFor(() => expect(profileOf(sandbox, person)).toMatchObject({ notificationsToken: 'phone' }));
  expect(socialSettingsOf(sandbox, person.id)).toMatchObject({
    notificationPreferences: { followingTrades: true },
    notificationPromptAcknowledgements: { followingTrades: true },
  });

  await follow(true);
  await follow(false);
  expect(confirm).toHaveBeenCalledTimes(1);
});

test('the offer of alerts waits until no form or sheet is open', async () => {
  await startTestApp();
  provideFreeScreen(whenScreenIsFree);
  const confirm = jest.spyOn(window, 'confirm').mockReturnValue(false);
  jest.spyOn(push, 'canReceivePush').mockReturnValue(true);
  const { result } = await renderAppHook(useToggleSocialFollow);
  const { setAtForm, setInlineSheetVisible } = useLaunchFlowEnvironmentStore.getState();
  setAtForm(true);
  await act(() => result.current.mutateAsync({ profileId, isFollowing: false }));
  setInlineSheetVisible('sheet', true);
  setAtForm(false);
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(confirm).not.toHaveBeenCalled();
  setInlineSheetVisible('sheet', false);
  await waitFor(() => expect(confirm).toHaveBeenCalledTimes(1));
});

test('a follow shows at once, though the feed can’t be read anew', async () => {
  const { sandbox } = await startTestApp();
  const { result } = await renderAppHook(() => ({
    feed: useSocialFeed({ scope: 'trending' }),
    toggle: useToggleSocialFollow(),
  }));
  await waitFor(() => expect(result.current.feed.posts.length).toBeGreaterThan(0));
  const [author] = result.current.feed.posts.flatMap((post) => post.author);
  if (!author) throw new Error('Nobody has written anything');
  const shown = () =>
    result.current.feed.posts
      .filter((post) => post.author.id === author.id)
      .map((post) => post.author.viewerRelationship.isFollowing);
  expect(new Set(shown())).toEqual(new Set([false]));
  const feed = '/api/v1/social/public/feed';
  sandbox.faults.add({ kind: 'error', path: feed, status: 400, times: Number.POSITIVE_INFINITY });
  await act(() => result.current.toggle.mutateAsync({ profileId: author.id, isFollowing: false }));
  await waitFor(() => expect(new Set(shown())).toEqual(new Set([true])));
});

test('a follow stays shown while the backend answers out of a copy that has not heard of it', async () => {
  startAppTime(isAnswering);
  const app = await startTestApp();
  watchRequests(app);
  const drawn: unknown[] = [];
  const { result } = await renderAppHook(() => {
    const [followed, profile] = [useFollowingProfiles(), useSocialProfile(profileId)];
    drawn.push([followed.data?.length, profile.data?.viewerRelationship.isFollowing]);
    return { followed, profile, toggle: useToggleSocialFollow() };
  });
  await waitFor(() => expect(drawn.at(-1)).toEqual([0, false]));
  app.sandbox.copies.lagMs = 3000;
  // The copy has what was asked before.
  await act(() => Promise.all([result.current.followed.refetch(), result.current.profile.refetch()]));
  const followedAt = Date.now();
  await act(() => result.current.toggle.mutateAsync({ profileId, isFollowing: false }));
  const since = drawn.length - 1;
  await waitFor(() => expect(result.current.followed.dataUpdatedAt).toBeGreaterThan(followedAt + 4500));
  expect(new Set(drawn.slice(since).map(String))).toEqual(new Set(['1,true']));
  expect(result.current.followed.data).toMatchObject([{ profile: { id: profileId } }]);
});

test('what one person has begun changes nothing for the next', async () => {
  const app = await startTestApp();
  const confirm = jest.spyOn(window, 'confirm');
  const { result } = await renderAppHook(useToggleSocialFollow);
  app.sandbox.faults.add({ kind: 'late', path: '/api/v1/social/following', delayMs: 300 });
  let done: Promise<unknown> | undefined;
  await act(async () => {
    done = result.current.mutateAsync({ profileId, isFollowing: false }).catch(() => undefined);
  });
  await act(async () => {
    await app.signOut();
    await app.signIn('ben@example.com');
  });
  await act(async () => done);
  expect(confirm).not.toHaveBeenCalled();
  for (const viewer of ['guest', String(app.person.id)]) {
    expect(queryClient.getQueryData(socialQueryKeys.profile(profileId, viewer))).toBeUndefined();
  }
});

test('an outside wallet is followed, and its alerts need a device that they reach', async () => {
  const { sandbox, person } = await startTestApp();
  const { result } = await renderAppHook(() => ({
    toggle: useToggleExternalPolymarketFollow(),
    alerts: useUpdateExternalPolymarketFollowPreferences(),
    follows: useExternalPolymarketFollows(),
    activity: useExternalPolymarketActivity({ limit: 5 }),
  }));
  const alerts = () => followedWallets(sandbox, person.id).get(walletAddress);
  const typed = ` ${walletAddress.toUpperCase().replace('0X', '0x')} `;
  await act(() => result.current.toggle.mutateAsync({ walletAddress: typed, isFollowing: false }));
  await waitFor(() => expect(result.current.follows.data).toMatchObject([{ walletAddress }]));
  await waitFor(() => expect(result.current.activity.data?.activities[0]).toMatchObject({ walletAddress }));

  const change = async (alertsWanted: object) =>
    await act(() => result.current.alerts.mutateAsync({ walletAddress: typed, ...alertsWanted }));
  register.mockResolvedValue(null);
  await expect(change({ alertOnActivity: true })).rejects.toThrow('Push notifications are unavailable');
  expect(alerts()).toEqual({ activity: false, resolution: false });
  register.mockResolvedValue('phone');
  await change({ alertOnActivity: true });
  expect(alerts()).toEqual({ activity: true, resolution: false });
  expect(register).toHaveBeenLastCalledWith({ requestPermission: false });

  register.mockClear();
  await change({ alertOnActivity: false });
  expect(alerts()).toEqual({ activity: false, resolution: false });
  expect(register).not.toHaveBeenCalled();
});
