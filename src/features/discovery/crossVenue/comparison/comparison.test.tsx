import { appVersion } from '@sandbox/services/app/appVersions.ts';
import { venueMatches } from '@sandbox/world/markets/venueMatches.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useDevFeatureFlagStore } from '@/core/sdk/featureFlags';
import { CrossVenueClusterRoute } from './CrossVenueClusterRoute';

const PATH = '/api/v1/predictions/cross-venue';

async function prepare(family: string) {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const cluster = venueMatches(sandbox).find((match) => match.family === family);
  if (!cluster) throw new Error(`No match of ${family}`);
  const open = () =>
    renderApp(<CrossVenueClusterRoute />, {
      path: `/prediction/cross-venue/${cluster.id}`,
      route: 'prediction/cross-venue/[clusterId]',
    });
  return { sandbox, cluster, open };
}

afterEach(() => useDevFeatureFlagStore.getState().clearAll());

it('puts what differs first, and leads to the market', async () => {
  const { cluster, open } = await prepare('policy_rate');
  const app = await open();
  const links = (await screen.findAllByTestId('cross-venue.link')).map(({ textContent }) => textContent);
  expect(links).toEqual([
    expect.stringMatching(/^Another decisionPartial overlapOutcome scope.*Polymarket.*Rate hikeHyperliquid/),
    'No changeSame rules',
    '25 bps cutSame rules',
  ]);
  screen.getByText('Verified match');
  screen.getByTestId('cross-venue.warning');
  fireEvent.click(screen.getByTestId('cross-venue.venue.polymarket.open'));
  await waitFor(() => expect(app.pathname()).toBe(`/prediction/${cluster.polymarket.slug}`));
});

it('calls no guess verified, and offers a retry when the match does not load', async () => {
  const { sandbox, open } = await prepare('crypto_price');
  sandbox.faults.add({ kind: 'error', path: PATH, status: 404 });
  await open();
  await screen.findByText('Couldn’t load this match');
  fireEvent.click(screen.getByText('Retry'));
  await screen.findByText('Rules differ');
  screen.getByText('Not stated');
  expect(screen.queryByText('Verified match')).toBeNull();
});

it('asks for nothing while the feature is off', async () => {
  const { sandbox, open } = await prepare('sports_tournament');
  appVersion(sandbox).features.crossVenuePredictionClusters = false;
  const send = jest.spyOn(globalThis, 'fetch');
  await open();
  await screen.findByText('Venue comparison isn’t available');
  expect(send.mock.calls.filter(([url]) => String(url).includes(PATH))).toEqual([]);
  act(() => useDevFeatureFlagStore.getState().setOverride('crossVenuePredictionClusters', true));
  expect(await screen.findAllByText('Rules need checking')).toHaveLength(3);
});
