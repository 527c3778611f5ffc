import { appVersion } from '@sandbox/services/app/appVersions.ts';
import { renderApp } from '@test/renderApp';
import type { ConnectedSandbox } from '@test/sandbox';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { CrossVenueMarketsRail } from './CrossVenueMarketsRail';
import { crossVenueQueryKeys } from './clusterQueries';
import type { CrossVenueMarketLink } from './clusterRecords';
import { summarizeCluster } from './railRules';

const PATH = '/api/v1/predictions/cross-venue/clusters';
let sandbox: ConnectedSandbox;
let requests: number;
beforeEach(async () => {
  ({ sandbox } = await startTestApp({ user: 'guest', now: () => Date.parse('2026-03-02T12:00:00Z') }));
  requests = 0;
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    if (String(input).includes(PATH)) requests += 1;
    return send(input, init);
  };
});

const answer = (status: number, body: unknown) =>
  sandbox.faults.add({ kind: 'error', path: PATH, status, body, times: Number.POSITIVE_INFINITY });
const loading = () => screen.findByTestId('cross-venue.loading');
const retryCard = () => screen.findByRole('button', { name: 'Retry venue matches' });

test('cards lead to the comparison; a failed refresh takes them away until it is tried again', async () => {
  const app = await renderApp(<CrossVenueMarketsRail />);
  const [card] = await screen.findAllByTestId(/^cross-venue\.card\./);
  expect(card).toHaveAccessibleName(
    /^.+\. (Same|Related) event · .*rules.*\. Compare across Polymarket and Hyperliquid$/,
  );
  const mend = answer(404, { error: { message: 'Gone', code: 'GONE', retryable: false } });
  await act(() => queryClient.refetchQueries({ queryKey: crossVenueQueryKeys.all }));
  const retry = await retryCard();
  // A refusal is not asked again by itself.
  expect([requests, screen.queryByTestId(/^cross-venue\.card\./)]).toEqual([2, null]);
  mend();
  fireEvent.click(retry);
  fireEvent.click((await screen.findAllByTestId(/^cross-venue\.card\./))[0] as HTMLElement);
  expect(requests).toBe(3);
  await waitFor(() => expect(app.pathname()).toMatch(/^\/prediction\/cross-venue\/xv_/));
});

test('it asks for nothing while it is off screen, and shows nothing where there is nothing', async () => {
  const app = await renderApp(<CrossVenueMarketsRail enabled={false} />);
  await loading();
  expect(requests).toBe(0);
  answer(200, {
    version: 'cross-venue-clusters-v1',
    data: [],
    cursor: null,
    hasMore: false,
    meta: {
      matcherVersion: 'deterministic-v1',
      generatedAt: '',
      revision: '',
      cacheState: 'fresh',
      sourceState: 'complete',
    },
  });
  app.rerender(<CrossVenueMarketsRail />);
  await waitFor(() => expect(screen.queryByTestId('cross-venue.rail')).toBeNull());
  expect(requests).toBe(1);
});

test('an answer that it does not understand is asked for twice', async () => {
  answer(200, { data: [] });
  await renderApp(<CrossVenueMarketsRail />);
  await retryCard();
  expect(requests).toBe(2);
});

test('with the feature off it is not there', async () => {
  appVersion(sandbox).features.crossVenuePredictionClusters = false;
  await renderApp(<CrossVenueMarketsRail />);
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  expect([requests, screen.queryByTestId('cross-venue.rail')]).toEqual([0, null]);
});

test.each<[CrossVenueMarketLink['contractRelation'][], string]>([
  [[], 'rules may differ'],
  [['equivalent', 'equivalent'], 'same rules'],
  [['equivalent', 'aligned_different_rules'], 'rules differ'],
  [['equivalent', 'partial_overlap'], 'rules may differ'],
])('links that are %j read "%s"', (relations, rules) => {
  const marketLinks = relations.map((contractRelation) => ({ contractRelation }) as CrossVenueMarketLink);
  expect(summarizeCluster({ relation: 'same_event', marketLinks })).toBe(`Same event · ${rules}`);
  expect(summarizeCluster({ relation: 'related', marketLinks })).toBe(`Related event · ${rules}`);
});
