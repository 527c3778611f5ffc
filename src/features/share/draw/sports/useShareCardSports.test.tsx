/*
 * Checks how a card's game is found and how many reads that takes: the event first when only that
 * is known, then the game by the id found in it. Both reads of the shared discovery client are
 * replaced before the hook renders; the tests then compare the returned state and the calls made.
 * The spies are restored after each test, so no answer leaks into the next.
 */
import { renderAppHook } from '@test/renderAppHook';
import { waitFor } from '@testing-library/react';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { hubGame } from '@/core/sports/hubGame.fixture';
import { getShareCardSports } from './shareCardSports';
import { useShareCardSports } from './useShareCardSports';

const guest = { user: 'guest' } as const;
const position = { kind: 'prediction-position', predictionEventId: 'lakers-celtics' } as const;

function answerWith(event: Promise<unknown>, game: Promise<unknown>) {
  return {
    getEvent: jest.spyOn(discoveryClient, 'getEvent').mockReturnValue(event as Promise<UnifiedEvent>),
    getGame: jest.spyOn(discoveryClient, 'getSportsGame').mockReturnValue(game),
  };
}
afterEach(() => jest.restoreAllMocks());

test('a position finds its game by the event of its market', async () => {
  const event = { variant: 'sports', variantData: { gameId: '7' } };
  const { getEvent } = answerWith(Promise.resolve(event), Promise.resolve(hubGame()));
  const { result, firstResult } = await renderAppHook(() => useShareCardSports(position), guest);
  // The event is still being read, so isLoading is true before there is a game id.
  expect(firstResult).toEqual({ sports: undefined, isLoading: true });
  await waitFor(() => expect(result.current.sports?.homeTeam.name).toBe('Los Angeles Lakers'));
  expect(result.current.isLoading).toBe(false);
  expect(getEvent).toHaveBeenCalledWith('polymarket:lakers-celtics', { includeCombos: false });
});

// The last column counts the calls of getEvent and getGame. Without a game id the event is asked,
// and its failure leaves no id to ask a game by: [1, 0]. With the id '8' the event is skipped: [0,
// 1].
test.each([
  ['the event', position, [1, 0]],
  ['the game', { kind: 'market-signal', sportsGameId: '8' } as const, [0, 1]],
])('a card does without %s that cannot be read, and tries only once', async (_, card, asked) => {
  const lost = Promise.reject(new TypeError('Failed to fetch'));
  // `lost` rejects before the hook has attached a handler. This empty one keeps it from being
  // reported as unhandled, while the spies still return the rejecting promise.
  lost.catch(() => undefined);
  const { getEvent, getGame } = answerWith(lost, lost);
  const { result } = await renderAppHook(() => useShareCardSports(card), guest);
  await waitFor(() => expect(result.current).toEqual({ sports: undefined, isLoading: false }));
  expect([getEvent, getGame].map((read) => read.mock.calls.length)).toEqual(asked);
});

test('a card that has its game asks for nothing', async () => {
  const { getEvent, getGame } = answerWith(Promise.resolve({}), Promise.resolve({}));
  const sports = getShareCardSports(hubGame());
  // An id and an event are given as well, to show that `sports` goes before both.
  const { result } = await renderAppHook(
    () => useShareCardSports({ ...position, sportsGameId: '7', sports }),
    guest,
  );
  expect(result.current).toEqual({ sports, isLoading: false });
  expect([getEvent, getGame].some((read) => read.mock.calls.length > 0)).toBe(false);
});
