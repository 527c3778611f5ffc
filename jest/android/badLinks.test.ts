import { act, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { type EmitterSubscription, Linking } from 'react-native';
import { allowConsole } from '../console';
import { sandbox } from './outside';
import { launch, ROUTES, settle, signIn, until } from './phone';

type Listener = (event: { url: string }) => void;
const listeners = new Set<Listener>();
jest.spyOn(Linking, 'addEventListener').mockImplementation((_type, listener: Listener) => {
  listeners.add(listener);
  return { remove: () => listeners.delete(listener) } as unknown as EmitterSubscription;
});

/** Too long, and cut off in the middle of a letter. */
const NONSENSE = ['x'.repeat(5000), '%E0%A4%A'];

/** What screens read from their address, with one or the other for it. */
const QUERY = (
  'tab section view arena platform venue scope query sport subtopic destination method flow mode chain ' +
  'tokenAddress recipientOverride sourceProxyAddress targetProxyAddress destinationChainId notice ' +
  'accountId reimport add wallets recordTimeframe recordWallet outcomeId side edgeConditionId conditionId ' +
  'contextKind label unifiedMarketId contextToken autoAsk ref returnTo showX preview scenario entry'
)
  .split(' ')
  .map((name, index) => `${name}=${NONSENSE[index % NONSENSE.length]}`)
  .join('&');

/** Links to a route: one without what it needs, where it needs anything, and others with nonsense for it. */
function linksTo(route: string): string[] {
  const path = route.replace(/\([^)]*\)\/|\/?index$/g, '');
  const withValue = (value: string) => `nuvra://${path.replace(/\[[^\]]*\]/g, value)}`;
  const nonsense = path.includes('[') ? NONSENSE : [''];
  return [
    ...(path.includes('[') ? [withValue('')] : []),
    ...nonsense.map((value) => `${withValue(value)}?${QUERY}`),
  ];
}

/** What is sent to read, and what the app sends whether or not there was a link. */
const HARMLESS =
  /^(GET|HEAD|OPTIONS) |\/(rpc\/\w+|info|for-you|guild-badges|search|refresh|assistant\/session|digest\/watches)$/;
const writes: string[] = [];

beforeAll(async () => {
  await signIn();
  const { take } = sandbox.faults;
  jest.spyOn(sandbox.faults, 'take').mockImplementation((method, path, kind) => {
    if (!HARMLESS.test(`${method} ${path}`)) writes.push(`${method} ${path}`);
    return take(method, path, kind);
  });
});

/** The gallery takes nothing, and draws the whole kit. */
const OPENED = ROUTES.filter((route) => route !== 'gallery');
const GROUPS = Array.from({ length: Math.ceil(OPENED.length / 8) }, (_, index) =>
  OPENED.slice(index * 8, index * 8 + 8),
);

test.each(GROUPS)('links to %s and its neighbours that say nonsense end calmly', async (...routes) => {
  // The backend knows none of it, which the app reports.
  allowConsole(/Reported from queryClient/);
  await launch();
  writes.length = 0;
  for (const route of routes) {
    for (const url of linksTo(route)) {
      router.dismissTo('/account');
      await act(async () => {
        for (const listener of [...listeners]) listener({ url });
      });
      await settle();
      await until(
        `something can be read at ${url.slice(0, 80)}`,
        () => screen.queryAllByText(/\S/).length > 0,
      );
    }
  }
  expect(writes).toEqual([]);
});
