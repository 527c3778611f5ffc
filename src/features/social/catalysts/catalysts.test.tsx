import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import * as analytics from '@/core/analytics/trackers/social';
import { getSocialCatalystPreferenceScope, useSocialCatalystPreferencesStore } from './catalystPreferences';
import { SocialCatalystModule } from './SocialCatalystModule';

const store = () => useSocialCatalystPreferencesStore.getState();

afterEach(() => {
  jest.restoreAllMocks();
  for (const scope of Object.keys(store().preferences)) store().resetPreference(scope);
});

test.each([
  [' 7 ', 'user:7'],
  [7, 'user:7'],
  ['  ', 'guest'],
  [undefined, 'guest'],
])('the preference of %p belongs to "%s"', (userId, scope) => {
  expect(getSocialCatalystPreferenceScope(userId)).toBe(scope);
});

test('the last fifty catalysts stay hidden, each once', () => {
  for (let index = 0; index < 51; index++) store().hideCatalyst('guest', ` c${index} `);
  store().hideCatalyst('guest', 'c50');
  store().hideCatalyst('guest', '  ');
  const { hiddenIds } = store().getPreference('guest');
  expect(hiddenIds).toHaveLength(50);
  expect([hiddenIds[0], hiddenIds.at(-1)]).toEqual(['c1', 'c50']);
  store().setEnabled('guest', false);
  expect(store().getPreference('guest')).toEqual({ enabled: false, hiddenIds });
  expect(store().getPreference('user:7')).toEqual({ enabled: true, hiddenIds: [] });
  store().resetPreference('guest');
  expect(store().getPreference('guest')).toEqual({ enabled: true, hiddenIds: [] });
});

const CATALYSTS = '/api/v1/social/public/catalysts';
const headline = () => screen.getByTestId('social.catalyst.market').textContent;

async function choose(name: string) {
  fireEvent.click(screen.getByTestId('social.catalyst.options'));
  fireEvent.click(await screen.findByRole('menuitem', { name }));
}

test('a failed catalyst can be tried again; a hidden one makes room for the next, until all are off', async () => {
  const report = jest.spyOn(analytics, 'trackSocialCatalystViewed');
  const { sandbox } = await startTestApp({ user: 'guest' });
  sandbox.faults.add({ kind: 'error', path: CATALYSTS, status: 400 });
  await renderApp(<SocialCatalystModule isActive />);
  fireEvent.click(await screen.findByTestId('social.catalyst.retry', {}, { timeout: 5000 }));
  await screen.findByTestId('social.catalyst.market');
  const first = headline();

  await choose('Hide this one');
  await waitFor(() => expect(headline()).not.toBe(first));
  await choose('Don’t show these');
  await waitFor(() => expect(screen.queryByTestId('social.catalyst.module')).toBeNull());
  expect(store().getPreference('guest')).toMatchObject({ enabled: false, hiddenIds: [expect.any(String)] });
  expect(report.mock.calls.map(([{ state }]) => state)).toEqual(['error', 'ready', 'ready']);
});

test('a guest is asked to sign in before a discussion or a counter-signal opens', async () => {
  const { pathname } = await renderApp(<SocialCatalystModule isActive />, { user: 'guest' });
  fireEvent.click(await screen.findByTestId('social.catalyst.discussion'));
  expect((await screen.findAllByText(/join the market discussion/i)).length).toBeGreaterThan(0);
  expect(pathname()).toBe('/');
});
