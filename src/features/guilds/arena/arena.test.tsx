import { allClans, foundClan, joinClan, suspendClan } from '@sandbox/world/social/clans.ts';
import { setOnline } from '@test/network';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { openGuilds } from '@/frame/routes/guildRoutes';
import { GuildArena } from './GuildArena';
import { GuildDiscoveryStrip } from './GuildDiscoveryStrip';

jest.mock('@/frame/routes/guildRoutes', () => ({
  openGuild: jest.fn(),
  openGuilds: jest.fn(),
  openGuildCreation: jest.fn(),
}));

const cards = () => screen.getAllByRole('button', { name: /^Open .* clan$/ });

test('the strip begins with the viewer’s own clan, though it ranks low', async () => {
  const { sandbox, person } = await startTestApp();
  foundClan(sandbox, person.id, { name: 'Night Shift', tag: 'NIGHT', icon: 'wolf', color: 'blue' });
  await renderApp(<GuildDiscoveryStrip />);
  expect(await screen.findByText('Your clan')).toBeInTheDocument();
  await waitFor(() => expect(cards()).toHaveLength(5));
  expect(cards()[0]).toHaveAccessibleName('Open Night Shift clan');
  expect(cards()[0]).toHaveTextContent('Performance pending');
});

test('the strip says what is the matter when it has no clans', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  sandbox.faults.add({
    kind: 'error',
    path: '/api/v1/social/public/guilds',
    status: 503,
    body: { success: false, error: 'GUILDS_DISABLED' },
  });
  await renderApp(<GuildDiscoveryStrip />);
  fireEvent.click(await screen.findByRole('button', { name: /Explore clans/ }));
  expect(openGuilds).toHaveBeenCalled();
});

test('without a network nobody is told that there are no clans', async () => {
  const { rerender } = await renderApp(null, { user: 'guest' });
  setOnline(false);
  rerender(<GuildArena />);
  expect(await screen.findByText('You’re offline')).toBeInTheDocument();
  act(() => setOnline(true));
  await waitFor(() => expect(cards()).not.toHaveLength(0));
});

test('the arena leads from a suspended clan to the membership', async () => {
  const { sandbox, person } = await startTestApp();
  const [clan] = allClans(sandbox);
  if (!clan) throw new Error('There are no clans');
  joinClan(sandbox, clan, person.id);
  suspendClan(sandbox, clan, true);
  await renderApp(<GuildArena />);
  expect(await screen.findByText(/This clan is unavailable/)).toBeInTheDocument();
  jest.mocked(openGuilds).mockClear();
  fireEvent.click(screen.getByRole('button', { name: 'Manage clan membership' }));
  expect(openGuilds).toHaveBeenCalled();
});
