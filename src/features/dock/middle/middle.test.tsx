import { givePosition } from '@sandbox/testing/givePosition.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import type { ComboLauncherState } from '@/features/combos/draft/comboLauncher';
import { setAppLanguage } from '@/ui/language';
import { getComboTrayModel } from '../combo/comboTrayModel';
import { useDockCombo, useDockLiveGames, useDockRound } from '../dockSources';
import {
  type DockGame,
  findLiveGamePosition,
  findUpDownRoundPosition,
  getDockComboMiddle,
  getDockLiveMiddle,
  getDockRoundMiddle,
} from './dockSelectors';
import { useDockMiddle } from './useDockMiddle';

jest.mock('../dockSources');
afterEach(() => jest.useRealTimers());

const open = { size: 1, tokenId: 't' };
const game: DockGame = {
  gameId: 'g1',
  slug: 'bos-nyk',
  live: true,
  awayTeam: { name: 'Boston', abbreviation: 'BOS' },
  homeTeam: { name: 'New York' },
};

test('of the positions in live games, the first with the largest stake is shown', () => {
  const rows = [
    { ...open, eventSlug: 'bos-nyk', initialValue: 10 },
    { ...open, slug: 'g1', initialValue: 25 },
    { ...open, eventSlug: 'bos-nyk', initialValue: 25 },
    { ...open, eventSlug: 'bos-nyk', initialValue: 99, closed: true },
    { ...open, eventSlug: 'tomorrow', initialValue: 99 },
    { ...open, initialValue: 99 },
  ];
  const games = [
    { ...game, gameId: 'tomorrow', live: false },
    { ...game, gameId: 'g2', slug: undefined },
    game,
  ];
  expect(findLiveGamePosition(rows, games)).toEqual({ position: rows[1], game });
});

test('a live game without a name is found by its markets', () => {
  const position = { ...open, conditionId: '0x1', eventSlug: 'bos-nyk' };
  const unnamed = { ...game, slug: undefined, markets: [{ conditionId: '0x1' }] };
  expect(findLiveGamePosition([position], [unnamed])).toEqual({ position, game: unnamed });
  expect(findLiveGamePosition([{ ...position, conditionId: '0x2' }], [unnamed])).toBeNull();
});

test.each([
  [{}, { avgPrice: 0.42, currentPrice: 0.49 }, ['BOS – New York', null, '49¢', '▲7', 'positive']],
  [
    { score: { away: 54, home: 51 }, period: 'Q3', timeRemaining: '4:12' },
    { avgPrice: 0.5, currentPrice: 0.29 },
    ['BOS 54–51 New York', 'Q3 4:12', '29¢', '▼21', 'negative'],
  ],
  [{ period: 'HT' }, { currentPrice: 0.3 }, ['BOS – New York', 'HT', '30¢', null, 'neutral']],
  [
    { period: '1h', timeRemaining: "2'" },
    { currentPrice: 0.3 },
    ['BOS – New York', "H1 2'", '30¢', null, 'neutral'],
  ],
])('a live game with %j and a position with %j', (state, position, expected) => {
  const { score, clock, price, move, moveTone } = getDockLiveMiddle({
    position,
    game: { ...game, ...state },
  });
  expect([score, clock, price, move, moveTone]).toEqual(expected);
});

const round = { ...open, marketTitle: 'Bitcoin Up or Down - May 5, 3PM ET', slug: 'btc-3pm', outcome: 'Up' };

test('the round that ends first is chosen, up to a day after its end', () => {
  const now = Date.UTC(2026, 4, 5);
  const endsIn = (hours: number) => ({ ...round, endDate: new Date(now + hours * 3_600_000).toISOString() });
  const notARound = { ...endsIn(-24), marketTitle: 'Will it rain?' };
  expect(findUpDownRoundPosition([notARound, round, endsIn(1), endsIn(-24), endsIn(-25)], now)).toEqual(
    endsIn(-24),
  );
  expect(findUpDownRoundPosition([endsIn(-25), round], now)).toBe(round);
});

test('a round is shown only while it runs', () => {
  const position = { ...round, value: 3, initialValue: 4 };
  const running = { position, asset: 'BTC', candleEndTime: 60, isResolved: false, nowMs: 59_999 };
  expect(getDockRoundMiddle(running)).toMatchObject({ title: 'BTC Up', endTimeMs: 60_000, pnl: '-$1.00' });
  for (const over of [{ nowMs: 60_000 }, { isResolved: true }, { candleEndTime: Number.NaN }]) {
    expect(getDockRoundMiddle({ ...running, ...over })).toBeNull();
  }
});

test('a round’s side is named in the person’s language', async () => {
  const running = { asset: 'BTC', candleEndTime: 60, isResolved: false, nowMs: 0 };
  const titles = () =>
    ['Up', 'Down', 'Even', undefined].map(
      (outcome) => getDockRoundMiddle({ ...running, position: { ...round, outcome } })?.title,
    );
  await setAppLanguage('fr');
  expect(titles()).toEqual(['BTC Hausse', 'BTC Baisse', 'BTC Even', 'BTC']);
  await setAppLanguage('en');
});

test.each<[ComboLauncherState, number, unknown[]]>([
  ['continue', 1, ['Combo · 1 pick', '1 pick', 'Add 1 more', 'action']],
  ['review', 3, ['Combo · 3 picks', '3 picks', 'Review', 'action']],
  ['fix', 2, ['Combo · 2 picks', '2 picks', 'Fix picks', 'warning']],
  ['pending', 2, ['Combo pending', 'Combo', 'Pending', 'tertiary']],
  ['pending', 0, []],
  ['hidden', 2, []],
])('a combo in the state "%s" with %d picks', (state, pickCount, expected) => {
  const model = getComboTrayModel({ state, pickCount });
  const middle = getDockComboMiddle(model, pickCount);
  expect(middle ? [model?.label, middle.title, middle.action, middle.tone] : []).toEqual(expected);
});

test('a combo goes before a game, a game before a round, and a round gives way when it has ended', async () => {
  const { sandbox, person } = await startTestApp();
  givePosition(sandbox, person.id);
  const combo = jest.mocked(useDockCombo).mockReturnValue(null);
  const { result, rerender } = await renderAppHook(useDockMiddle, { initialProps: true });
  await waitFor(() => expect(result.current.middle).toMatchObject({ kind: 'positions', count: 1 }));

  jest.useFakeTimers();
  const kind = () => {
    rerender(true);
    return result.current.middle.kind;
  };
  const rows = [round, { ...open, tokenId: 'u', eventSlug: 'bos-nyk' }];
  queryClient.setQueryData(['prediction-positions', 'polymarket', 'v1', person.venue], rows);
  const start = Date.now() / 1000;
  const fetched = { asset: 'BTC', candleStartTime: start, candleEndTime: start + 5, isResolved: false };
  jest.mocked(useDockRound).mockReturnValue({ ...fetched, slug: 'the one before' });
  expect(kind()).toBe('positions');
  jest.mocked(useDockRound).mockReturnValue({ ...fetched, slug: round.slug });
  expect([kind(), result.current.roundStartMs]).toEqual(['round', start * 1000]);

  jest.mocked(useDockLiveGames).mockReturnValue([game]);
  expect([kind(), result.current.roundStartMs]).toEqual(['live', null]);
  const onPress = () => undefined;
  combo.mockReturnValue({
    model: { label: '', action: '', tone: 'action', warning: false },
    pickCount: 2,
    onPress,
  });
  expect([kind(), result.current.onMiddlePress]).toEqual(['combo', onPress]);

  combo.mockReturnValue(null);
  jest.mocked(useDockLiveGames).mockReturnValue([]);
  act(() => jest.advanceTimersByTime(5200));
  expect(kind()).toBe('round');
  act(() => jest.advanceTimersByTime(100));
  expect(kind()).toBe('positions');

  rerender(false);
  expect(result.current).toEqual({ middle: { kind: 'empty' }, onMiddlePress: undefined, roundStartMs: null });
});
