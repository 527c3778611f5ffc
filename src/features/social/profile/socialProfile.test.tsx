import { givePosition } from '@sandbox/testing/givePosition.ts';
import { followedProfileIds } from '@sandbox/world/social/follows.ts';
import { allMembers, memberOf } from '@sandbox/world/social/members.ts';
import { postsOf } from '@sandbox/world/social/posts.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import * as tracking from '@/core/analytics/track';
import { SocialProfileRoute } from './SocialProfileScreen';

afterEach(() => jest.restoreAllMocks());

const open = (profileId: string, query = '') =>
  renderApp(<SocialProfileRoute />, {
    path: `/social/profile/${profileId}${query}`,
    route: 'social/[...page]',
  });
const find = (name: string) => screen.findByTestId(`social.profile${name}`);
const press = async (name: string) => fireEvent.click(await find(name));

test('a profile shows public trades, and is followed once for two quick presses', async () => {
  const { sandbox, person } = await startTestApp();
  jest.spyOn(window, 'confirm').mockReturnValue(false);
  const events = jest.spyOn(tracking, 'track');
  const sale = postsOf(sandbox).find(({ trade }) => trade?.action === 'SELL');
  const author = allMembers(sandbox).find(({ userId }) => userId === sale?.authorId);
  if (!sale || !author) throw new Error('Nobody has sold anything');
  await open(author.profileId);
  await press('.filter.sold');
  expect(await find(`.activity.${sale.id}`)).toHaveTextContent(/Sold · Exit .*Sold position/);

  const button = await find('.follow');
  fireEvent.click(button);
  fireEvent.click(button);
  await waitFor(() => expect(followedProfileIds(sandbox, person.id)).toContain(author.profileId));
  await waitFor(() => expect(button).toHaveTextContent('Following'));
  const requests = events.mock.calls.filter(([event]) => event === 'social_follow_requested');
  expect(requests).toHaveLength(1);
});

test('one’s own profile has a record, settings and nobody to follow', async () => {
  const { sandbox, person } = await startTestApp();
  givePosition(sandbox, person.id);
  const { profileId, walletAddress } = memberOf(sandbox, person);
  await open(profileId, `?tab=record&recordWallet=0x${'12'.repeat(20)}`);
  expect(await find('.record')).toHaveTextContent(walletAddress);
  expect(screen.queryByTestId('social.profile.record-wallet')).toBeNull();
  expect(screen.queryByTestId('social.profile.follow')).toBeNull();

  fireEvent.click(await screen.findByTestId('social.profileTab.about'));
  expect(await find('.about')).toHaveTextContent(/No bio yet.*X · @ada/);
  await find('.link.telegram');
  await find('.settings');
  await press('.actions');
  expect(await screen.findAllByRole('menuitem')).toHaveLength(1);
});

test('a damaged link asks nothing', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const asked = jest.spyOn(sandbox, 'fetch');
  await open('..%2Fme');
  await find('.missing');
  const addresses = asked.mock.calls.map(([request]) => new Request(request).url);
  expect(addresses.filter((url) => url.includes('/social/'))).toEqual([]);
});
