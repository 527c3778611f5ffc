/*
 * Checks which screen a category, a section, an event card or a held position leads to. The tables
 * call the route builders directly, with a stubbed loader where a position may need its event. The
 * last test runs the whole app with the events out of reach, so it also covers the double-tap
 * lock, the query cache and the router.
 */
import { renderApp } from '@test/renderApp';
import { act, waitFor } from '@testing-library/react';
import { aMarket, anEvent } from '@/core/markets/market.fixture';
import { unifiedEventQueryKey } from '@/core/markets/priceHistory';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { queryClient } from '@/core/query';
import { getEventPressRoute, openEvent, openPositionMarket } from './openMarket';
import { type RoutedPosition, resolvePredictionPositionRoute } from './positionRoutes';
import { getPredictionCategoryRoute, getPredictionDetailRoute } from './predictionRoutes';
import {
  getPredictionSectionRoute,
  getPredictionSmartSearchScope,
  parsePredictionSection,
  resolvePredictionSection,
} from './predictionSections';

/**
 * Put on a market it tests the fallback to the primary market's refs; put on the event itself, the
 * direct read.
 */
const inGame = { platform: 'polymarket', platformId: 'e1', refs: { gameId: '77' } };

// The calls run while the table is built, so each row already holds a result. The first row shows
// that slashes and question marks in a slug can't add path segments or a query.
test.each([
  [getPredictionDetailRoute('a b/../c?d'), '/prediction/a%20b%2F..%2Fc%3Fd'],
  [getPredictionCategoryRoute('Politics', ''), '/prediction/category/Politics'],
  [getPredictionCategoryRoute('politics', 'a&b'), '/prediction/category/politics?subtopic=a%26b'],
  [getPredictionCategoryRoute('esports', 'cs2'), '/sports/esports'],
  [parsePredictionSection(' World-Cup '), 'sports'],
  [parsePredictionSection('constructor'), undefined],
  [resolvePredictionSection('traders'), 'prediction'],
  [getPredictionSectionRoute('updown'), undefined],
  [getPredictionSectionRoute('up-or-down'), '/(tabs)/up-or-down'],
  [getPredictionSmartSearchScope('feed'), 'traders'],
])('route or section %#: %p', (found, expected) => {
  expect(found).toBe(expected);
});

// Each row changes a few fields of the fixture event, whose own slug is "e1". The season of checks
// runs in order: no slug, another venue, a game, an up-or-down round, then the plain market page.
test.each<[Partial<UnifiedEvent>, string | undefined]>([
  [{}, '/prediction/e1'],
  [{ slug: '' }, undefined],
  [{ markets: [aMarket({ platformIds: inGame })] }, '/sports/game/77'],
  [{ title: 'Bitcoin Up or Down - May 5, 3PM ET' }, '/up-or-down/e1'],
  [{ platform: 'hyperliquid', id: 'hyperliquid:9' }, '/hip4/9'],
])('card %# leads to its screen', (fields, route) => {
  expect(getEventPressRoute(anEvent(fields))).toBe(route);
});

const hip4 = { platform: 'hyperliquid' };
// "unread" marks positions that must be routed without loading an event. An outcome id of 2.5 or
// null gives no route although a slug is there, while 0 is valid; a side in lower case is dropped
// from the query. The numeric game id 0 counts too, as it is turned into text before it is tested.
test.each<[RoutedPosition, Partial<UnifiedEvent> | 'unread', string | undefined]>([
  [
    { ...hip4, eventSlug: ' btc-above ', hip4OutcomeId: 7, hip4OutcomeSide: 'NO' },
    'unread',
    '/hip4/btc-above?outcomeId=7&side=NO',
  ],
  [
    { ...hip4, eventSlug: ' ', hip4OutcomeId: 0, hip4OutcomeSide: 'yes' },
    'unread',
    '/hip4/outcome-0?outcomeId=0',
  ],
  [{ ...hip4, slug: 'x', hip4OutcomeId: 2.5 }, 'unread', undefined],
  [{ ...hip4, slug: 'x', hip4OutcomeId: null }, 'unread', undefined],
  [hip4, 'unread', undefined],
  [{ slug: 'x', sportsGameId: '5' }, 'unread', '/sports/game/5'],
  [{ isSportsMarket: true, eventId: '6' }, 'unread', '/sports/game/6'],
  [{ platform: 'kalshi', slug: 'x' }, 'unread', '/prediction/x'],
  [{ eventSlug: '' }, 'unread', undefined],
  [{ eventSlug: '', slug: 'x' }, {}, '/prediction/x'],
  [{ slug: 'x' }, { tags: [' Sports '], variantData: { gameId: 0 } }, '/sports/game/0'],
  [{ slug: 'x' }, { category: 'Sports', platformIds: inGame }, '/sports/game/77'],
  [{ slug: 'x' }, { variant: 'sports' }, '/sports/game/e1'],
  // A question about a whole season.
  [{ slug: 'x' }, { tags: ['Sports'] }, '/prediction/x'],
])('the position %j with the event %j opens %p', async (position, event, route) => {
  const load = jest.fn(async (_key: string) => anEvent(event === 'unread' ? {} : event));
  expect(await resolvePredictionPositionRoute(position, load)).toBe(route);
  // Besides the route this pins the key: the slug "x" is asked for once, as "polymarket:x".
  expect(load.mock.calls).toEqual(event === 'unread' ? [] : [['polymarket:x']]);
});

test('a position does not wait for an event that is slow to come', async () => {
  // This promise never settles, so only the time limit in the resolver can end the wait.
  const never = () => new Promise<UnifiedEvent>(() => undefined);
  expect(await resolvePredictionPositionRoute({ slug: 'x' }, never)).toBe('/prediction/x');
});

test('a market opens drawn from its card, a game its own page, a position whose event is out of reach the market', async () => {
  const app = await renderApp(null, { user: 'guest' });
  // The fault lasts for the whole test, so no event record can come from the backend.
  app.sandbox.faults.add({ kind: 'unreachable', path: '/api/v1/events/', times: Number.POSITIVE_INFINITY });
  const event = anEvent();
  act(() => openEvent(event));
  await waitFor(() => expect(app.pathname()).toBe('/prediction/e1'));
  // With the backend out of reach, the cached record can only be the one that the card lent.
  expect(queryClient.getQueryData(unifiedEventQueryKey('polymarket:e1'))).toEqual(event);

  // Asked until the lock against double taps has opened.
  await waitFor(() => {
    // While the lock is held the call does nothing and reports nothing, so it is repeated until
    // the path changes.
    act(() => openEvent(anEvent({ platformIds: inGame })));
    expect(app.pathname()).toBe('/sports/game/77');
  });
  await waitFor(async () => {
    // The event can't be loaded, so the resolver falls back to the market page. The promise gives
    // true even if the lock swallowed the press, which is why the path is checked.
    await openPositionMarket({ slug: 'x' });
    expect(app.pathname()).toBe('/prediction/x');
  });
});
