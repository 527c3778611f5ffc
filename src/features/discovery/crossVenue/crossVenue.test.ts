import { findEvent, findMarket, settleMarket } from '@sandbox/world/markets/world.ts';
import { type ConnectedSandbox, connectSandbox } from '@test/sandbox';
import { CrossVenueHttpError, fetchCrossVenueCluster, fetchCrossVenueClusters } from './clusterClient';
import { retryCrossVenueRead } from './clusterQueries';
import {
  getCrossVenueClusterRoute,
  getCrossVenueHyperliquidRoute,
  getCrossVenuePolymarketRoute,
} from './clusterRoutes';

const PATH = '/api/v1/predictions/cross-venue/clusters';
let sandbox: ConnectedSandbox;
beforeEach(() => {
  sandbox = connectSandbox({ now: () => Date.parse('2026-03-02T12:00:00Z') });
});

const answerWith = (status: number, body: unknown) =>
  sandbox.faults.add({ kind: 'error', path: PATH, status, body });

test('pages lead through matches whose markets exist, until one of their events is decided', async () => {
  const first = await fetchCrossVenueClusters({ limit: 2 });
  const rest = await fetchCrossVenueClusters({ cursor: first.cursor });
  expect([first.hasMore, rest.hasMore, rest.cursor]).toEqual([true, false, null]);
  const clusters = [...first.data, ...rest.data];
  expect(clusters.map(({ family }) => family).sort()).toEqual([
    'crypto_price',
    'crypto_price',
    'policy_rate',
    'sports_tournament',
  ]);
  for (const cluster of clusters) {
    expect((await fetchCrossVenueCluster(cluster.id)).data).toEqual(cluster);
    const sides = [cluster.hyperliquid.eventId, cluster.polymarket.slug ?? ''];
    const [own, other] = sides.map((name) => findEvent(sandbox, name));
    expect([own?.platform, other?.platform]).toEqual(['hyperliquid', 'polymarket']);
    for (const { hyperliquidMarketId, polymarketConditionId } of cluster.marketLinks) {
      expect(findMarket(sandbox, hyperliquidMarketId)?.event).toBe(own);
      if (polymarketConditionId) expect(findMarket(sandbox, polymarketConditionId)?.event).toBe(other);
    }
    for (const market of own?.markets ?? []) settleMarket(sandbox, market, 1);
    await expect(fetchCrossVenueCluster(cluster.id)).rejects.toMatchObject({ status: 404, retryable: false });
  }
  expect(await fetchCrossVenueClusters()).toMatchObject({ data: [], cursor: null, hasMore: false });
});

test('requests keep their limit in bounds, encode what they are given and carry no token', async () => {
  const send = jest.spyOn(globalThis, 'fetch');
  await Promise.allSettled([
    fetchCrossVenueClusters(),
    fetchCrossVenueClusters({ limit: 0, cursor: '' }),
    fetchCrossVenueClusters({ limit: 101 }),
    fetchCrossVenueClusters({ limit: 2.7, cursor: 'a b&c' }),
    fetchCrossVenueCluster('a/b'),
  ]);
  expect(send.mock.calls.map(([url]) => String(url).split(PATH)[1])).toEqual([
    '?limit=6',
    '?limit=1',
    '?limit=100',
    '?limit=2&cursor=a+b%26c',
    '/a%2Fb',
  ]);
  for (const [, init] of send.mock.calls) {
    expect(Object.fromEntries(new Headers(init?.headers))).toEqual({ accept: 'application/json' });
  }
  send.mockRestore();
});

test.each<[path: string, value: unknown, lost: number | 'all']>([
  ['data.0.polymarket.slug', null, 0],
  ['data.0.marketLinks.0.polymarketConditionId', null, 0],
  ['data.0.addedLater', 1, 0],
  ['version', 'cross-venue-clusters-v2', 'all'],
  ['meta.sourceState', 'partial', 'all'],
  ['data.1.id', `xv_${'A'.repeat(24)}`, 1],
  ['data.0.id', `xv_${'a'.repeat(25)}`, 1],
  ['data.0.reviewRevision', 'first', 1],
  ['data.0.reviewRevision', 0.5, 1],
  ['data.0.hyperliquid.marketIds.0', 'hip4-1', 1],
  ['data.0.polymarket.eventId', '', 1],
  ['data.0.marketLinks.0.polymarketConditionId', undefined, 1],
  [
    'data.0.marketLinks.0.differences',
    [{ field: 'mood', state: 'unknown', hyperliquid: null, polymarket: null }],
    1,
  ],
])('a page whose %s is %j loses %s', async (path, value, lost) => {
  const page = await fetchCrossVenueClusters();
  const { length } = page.data;
  const steps = path.split('.');
  const field = steps.pop() ?? '';
  Reflect.set(
    steps.reduce<object>((part, step) => Reflect.get(part, step), page),
    field,
    value,
  );
  answerWith(200, page);
  const read = fetchCrossVenueClusters();
  if (lost === 'all') await expect(read).rejects.toThrow('Invalid cross-venue cluster response');
  else expect((await read).data).toHaveLength(length - lost);
});

test('a refusal keeps what the server said, which decides whether it is tried once more', async () => {
  answerWith(429, { error: { message: 'Slow down.', code: 'BUSY', retryable: 1 } });
  const busy = await fetchCrossVenueClusters().catch((error) => error);
  expect(busy).toBeInstanceOf(CrossVenueHttpError);
  expect(busy).toMatchObject({ message: 'Slow down.', status: 429, code: 'BUSY', retryable: true });

  jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response('<html>', { status: 500 }));
  const broken = await fetchCrossVenueClusters().catch((error) => error);
  expect(broken).toMatchObject({ message: 'Cross-venue markets are temporarily unavailable.', status: 500 });

  expect([busy, broken, new Error('offline')].map((error) => retryCrossVenueRead(0, error))).toEqual([
    true,
    false,
    true,
  ]);
  expect(retryCrossVenueRead(1, busy)).toBe(false);
});

test('routes encode their ids, and a side that nothing names has none', () => {
  expect(getCrossVenueClusterRoute('a/b')).toBe('/prediction/cross-venue/a%2Fb');
  expect(['a b', '', null].map((slug) => getCrossVenuePolymarketRoute({ slug }))).toEqual([
    '/prediction/a%20b',
    null,
    null,
  ]);
  const ids = ['hyperliquid:q/1', 'hyperliquid:', 'polymarket:1'];
  expect(ids.map((eventId) => getCrossVenueHyperliquidRoute({ eventId }))).toEqual([
    '/hip4/q%2F1',
    null,
    null,
  ]);
});
