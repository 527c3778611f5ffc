/*
 * These tests drive the catalogue hooks through a rendered app and check what reaches the screen,
 * the metadata store and the device storage. The first two read whatever backend the test app
 * brings; the paging tests replace the client's event call with a counter that makes up pages. The
 * last test works on the metadata store alone, with a mocked time. Because that store lives
 * outside the rendered app, its names are cleared after each test.
 */
import { lostBooks } from '@sandbox/world/hyperliquid/lostBooks.ts';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import type { Hip4Page } from '@/core/predictions/discovery/hip4Contract';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { asyncStorage } from '@/platform/asyncStorage';
import {
  useBackendAwareHip4History,
  useBackendAwareHip4Markets,
  useBackendAwareHip4Orderbook,
} from './catalogQueries';
import { aHip4Event, aHip4Record } from './hip4Event.fixture';
import { useHip4MetadataStore } from './metadataStore';

const metadata = useHip4MetadataStore.getState;

afterEach(() => {
  jest.restoreAllMocks();
  metadata().clear();
});

test('the catalogue, one outcome’s book and its candles come from the backend', async () => {
  const { result } = await renderAppHook(() => {
    const { data: events } = useBackendAwareHip4Markets();
    // Null until the catalogue has arrived, which keeps the book and candle queries disabled. Once
    // it is there, the second market of the question is outcome 202, and its NO side is the coin
    // "#2021": the outcome's number followed by side index 1.
    const outcomeId = events?.find(({ id }) => id === 'question-21')?.markets[1]?.outcomeId ?? null;
    const no = { outcomeId, side: 'NO' as const };
    const book = useBackendAwareHip4Orderbook(no).data;
    const candles = useBackendAwareHip4History({ ...no, interval: '1h', lookbackMs: 86_400_000 }).data;
    return { events, book, candles };
  });
  await waitFor(() => expect([result.current.book, result.current.candles]).not.toContain(undefined));
  const { events, book, candles } = result.current;
  expect(book?.coin).toBe('#2021');
  expect(candles?.at(-1)).toMatchObject({ s: '#2021', i: '1h' });
  expect(metadata().outcomes[202]).toMatchObject({ eventId: 'question-21', marketTitle: 'Base' });
  expect(await asyncStorage.getItem('hip4-metadata-cache')).toContain('question-21');
  // Both decided; the one that is gone from the catalogue is 93.
  const listed = events
    ?.flatMap(({ markets }) => markets)
    .filter(({ outcomeId }) => [91, 92, 93].includes(outcomeId));
  expect(listed?.map(({ backendSettlement }) => backendSettlement?.fraction)).toEqual(['1', '0.5']);
});

test('a side without a book does not show the other side’s', async () => {
  const { sandbox } = await startTestApp();
  lostBooks(sandbox).add('#3011');
  const hook = ({ side }: { side: 'YES' | 'NO' }) => useBackendAwareHip4Orderbook({ outcomeId: 301, side });
  const { result, rerender } = await renderAppHook(hook, { initialProps: { side: 'YES' } });
  await waitFor(() => expect(result.current.data?.coin).toBe('#3010'));
  // Both sides share one query key, which leaves out the side, so the change is checked without
  // waiting: the selection runs again on the cached response and fails for NO.
  rerender({ side: 'NO' });
  expect(result.current).toMatchObject({
    data: undefined,
    error: { name: 'BackendHip4SideUnavailableError' },
  });
  rerender({ side: 'YES' });
  expect(result.current).toMatchObject({ data: { coin: '#3010' }, error: null });
});

describe('a catalogue of several pages', () => {
  const serve = (pageAt: (number: number) => Partial<Hip4Page>) => {
    let pages = 0;
    return jest.spyOn(discoveryClient, 'getHip4Events').mockImplementation(async () => {
      const data = [aHip4Record({ providerEventId: `outcome-${pages}` })];
      // The record above is built before the counter goes up, so page 1 carries "outcome-0" and no
      // two pages share an event. What pageAt returns replaces the endless defaults.
      const page = { data, cursor: 'more', hasMore: true, ...pageAt(++pages) } as Hip4Page;
      return { ...page, isPartial: false };
    });
  };

  test('is read to its end', async () => {
    // Twenty pages are just what the reader allows: pages 1 to 19 hand on a cursor, and page 20
    // ends the list before the limit is hit.
    const asked = serve((page) => ({ hasMore: page < 20, cursor: page < 20 ? `after ${page}` : null }));
    const { result } = await renderAppHook(() => useBackendAwareHip4Markets().data);
    await waitFor(() => expect(result.current).toHaveLength(20));
    expect(asked.mock.calls.map(([options]) => options?.cursor).slice(0, 3)).toEqual([
      undefined,
      'after 1',
      'after 2',
    ]);
  });

  test.each([
    ['without an end', {}, 'exceeded the bounded page limit', 3 * 20],
    ['without a cursor', { cursor: null }, 'stopped without a cursor', 3],
  ])('%s fails whole', async (_, page, message, requests) => {
    startFastClock();
    await startTestApp();
    const asked = serve(() => page);
    const { result } = await renderAppHook(() => useBackendAwareHip4Markets().error);
    await waitFor(() => expect(String(result.current)).toContain(message));
    // One attempt and two retries. The endless catalogue costs 20 requests each time, 60 in all;
    // the one without a cursor stops after its first page, so 3.
    expect(asked).toHaveBeenCalledTimes(requests);
    // Names are cached only after the whole catalogue was read, so pages from a failed attempt
    // leave nothing behind.
    expect(metadata().outcomes).toEqual({});
  });
});

test('the names of 750 outcomes are kept: the newest, then the lowest', () => {
  const cache = (from: number, count: number) => {
    const markets = Array.from({ length: count }, (_, index) => ({ outcomeId: from + index }));
    metadata().cacheEvents([aHip4Event({ markets })]);
  };
  const now = jest.spyOn(Date, 'now').mockReturnValue(1000);
  cache(1, 800);
  expect(Object.keys(metadata().outcomes)).toHaveLength(750);
  expect(metadata().outcomes[750]).toBeDefined();
  now.mockReturnValue(2000);
  // Ten newer names join the 750, and 760 is ten too many. The new ones stay, and of the older
  // ones the 740 with the lowest ids, so 741 to 750 go.
  cache(901, 10);
  // An empty catalogue must not wipe the names.
  metadata().cacheEvents([]);
  const kept = Object.keys(metadata().outcomes).map(Number);
  expect([kept.length, kept.includes(740), kept.includes(741), kept.includes(910)]).toEqual([
    750,
    true,
    false,
    true,
  ]);
});
