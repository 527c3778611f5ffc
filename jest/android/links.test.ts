import { crowdMembers } from '@sandbox/world/social/members.ts';
import { signOut } from '@/core/session';
import { DEFERRED_DEEP_LINK_KEY, parseDeferrablePath } from '@/features/onboarding/deferredLink';
import { fastStore } from '@/platform/storage';
import { launch, settle, shown, signIn, until } from './phone';

const mockListeners = new Set<(link: string) => void>();
jest.mock('@/platform/links', () => ({
  ...jest.requireActual('@/platform/links'),
  getInitialLink: async () => 'nuvra://portfolio',
  subscribeToLinks(listener: (link: string) => void) {
    mockListeners.add(listener);
    return () => mockListeners.delete(listener);
  },
}));

const stored = () => fastStore.getString(DEFERRED_DEEP_LINK_KEY);
const arrive = (link: string) => {
  for (const listener of mockListeners) listener(link);
};

// Here, because the phone has a URL class of its own.
test.each([
  ['nuvra://market/abc?ref=x#top', '/market/abc?ref=x'],
  ['https://any.example/sports/game/123/', '/sports/game/123'],
  ['nuvra://markets', '/markets'],
  ['nuvra:///prediction/xyz', '/prediction/xyz'],
  ['market?x=1', '/market?x=1'],
  ['nuvra://hip4/question-21?outcomeId=203', '/hip4/question-21?outcomeId=203'],
  ['https://any.example/news/port-halden-picks-a-mayor', '/news/port-halden-picks-a-mayor'],
  ['nuvra://chat/market:polymarket:0xa', '/chat/market:polymarket:0xa'],
  ['nuvra://airdrop', '/airdrop'],
  ['nuvra://marketplace', null],
  ['nuvra:///(tabs)/home', null],
  ['https://any.example/market/../settings', null],
  ['/', null],
])('%s is kept as %s', (link, path) => {
  expect(parseDeferrablePath(link)).toBe(path);
});

test('the launch link opens for the first who signs in, and the last later link for the next', async () => {
  await launch();
  await until('the link is stored', () => stored() === '/portfolio');
  await signIn('ada@example.com');
  await shown('tab.portfolio');
  await settle();
  arrive('nuvra://up-or-down');
  expect(stored()).toBeUndefined();

  await signOut();
  await shown('onboarding');
  await settle();
  expect(stored()).toBeUndefined();
  for (const link of ['nuvra://up-or-down', 'nuvra://sports', 'nuvra://settings']) arrive(link);
  await signIn('ben@example.com');
  await shown('tab.sports');
  await settle();

  await signOut();
  await shown('onboarding');
  arrive(`nuvra://social/profile/${crowdMembers()[0]?.profileId}`);
  await signIn('cleo@example.com');
  await shown('route:social/[...page]');
  await settle();
});
