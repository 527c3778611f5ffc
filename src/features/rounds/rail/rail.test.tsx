import { renderApp } from '@test/renderApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import type { UpOrDownMarket } from '@/core/rounds/round';
import { groupOf, roundOf, seriesOf } from '@/core/rounds/round.fixture';
import { useUpOrDownStore } from '@/core/rounds/roundStore';
import { MarketRoundNavigator } from './MarketRoundNavigator';
import {
  findOpenRoundAfterResolution,
  getHistoricalRoundOutcome,
  getLatestPastRounds,
  getRoundPresentation,
  getRoundRailMarkets,
  shouldAutoAdvanceAfterResolution,
} from './roundPresentation';
import {
  describePastRound,
  describeRailRound,
  formatRoundTime,
  formatShortAssetPrice,
  getRailStatus,
  nameRoundTime,
} from './roundTexts';

test.each<[Partial<UpOrDownMarket>, string, number | null]>([
  [{ lifecycle: 'CANCELLED', isResolved: true }, 'Cancelled', null],
  [{ isResolved: true }, 'Resolved', null],
  [{ lifecycle: 'AWAITING_RESOLUTION' }, 'Awaiting resolution', null],
  [{ candleEndTime: 1100 }, 'Closed', null],
  [{ candleStartTime: 1190 }, 'Upcoming', 90],
  [{ lifecycle: 'UPCOMING' }, 'Upcoming', 0],
  [{ lifecycle: 'LOCKED' }, 'Locked', null],
  [{ tradable: false, tradableReason: 'STALE_QUOTES' }, 'Live', 200],
  [{ tradable: false, tradableReason: 'PAUSED' }, 'Unavailable', 200],
  [{}, 'Live', 200],
])('at 1100, the round %j is "%s"', (fields, label, countdown) =>
  expect(getRoundPresentation(roundOf('a', fields), 1100)).toEqual({ label, countdown }),
);

const at = (start: number, lifecycle = 'UPCOMING') =>
  roundOf(String(start), { candleStartTime: start, lifecycle });

test('the rail holds three rounds on each side of the current one, each once', () => {
  const past = [3, 1, 5, 2, 4].map((start) => at(start, 'RESOLVED'));
  const upcoming = [7, 8, 9, 10].map((start) => at(start));
  const starts = (rounds: UpOrDownMarket[]) => rounds.map(({ candleStartTime }) => candleStartTime);
  const series = seriesOf({ past, current: at(6, 'OPEN'), upcoming });
  expect(starts(getRoundRailMarkets(series))).toEqual([3, 4, 5, 6, 7, 8, 9]);
  const newer = { ...at(6, 'RESOLVED'), upPrice: 1 };
  expect(getRoundRailMarkets(seriesOf({ current: at(6), upcoming: [newer] }))).toEqual([newer]);
  expect(starts(getLatestPastRounds(series))).toEqual([2, 3, 4, 5]);
  expect(getLatestPastRounds(series, 0)).toEqual([]);
});

test('after a verdict, the series goes on with its open round', () => {
  const series = { asset: 'BTC', timeframe: '5m' };
  const next = (rounds: Parameters<typeof seriesOf>[0], slug: string) =>
    findOpenRoundAfterResolution({ data: [groupOf('BTC', { '5m': seriesOf(rounds) })] }, slug, series)?.slug;
  expect(next({ past: [at(1)], current: at(2, 'OPEN') }, '1')).toBe('2');
  expect(next({ current: at(1, 'RESOLVED'), upcoming: [at(2), at(3, 'OPEN')] }, '1')).toBe('3');
  expect(next({ current: at(1, 'OPEN'), upcoming: [at(2)] }, '1')).toBeUndefined();
  expect(next({ current: at(2, 'OPEN') }, 'forgotten')).toBe('2');
  expect(findOpenRoundAfterResolution(undefined, '1', series)).toBeNull();
  expect(shouldAutoAdvanceAfterResolution({ hasPosition: true, hasReleasedSettlement: false })).toBe(false);
});

test('rounds are named by New York time', () => {
  const start = Date.UTC(2026, 6, 2, 3, 5) / 1000;
  const round = roundOf('a', { candleStartTime: start, lifecycle: 'AWAITING_RESOLUTION' });
  expect(formatRoundTime(round)).toBe('23:05');
  expect(formatRoundTime({ ...round, candleInterval: 'daily' })).toBe('Jul 1');
  expect([nameRoundTime(round), nameRoundTime({ ...round, candleInterval: 'daily' })]).toEqual([
    '23:05 ET',
    'Jul 1',
  ]);
  expect(getRailStatus(round, false)).toBe(' · Awaiting resolution');
  expect(describeRailRound(round, false)).toBe('23:05 Eastern Time, awaiting resolution');
  expect(describeRailRound(round, true)).toBe('23:05 Eastern Time, Live');
  expect(describePastRound(round, getHistoricalRoundOutcome({ ...round, settlementOutcome: 'SPLIT' }))).toBe(
    '23:05 Eastern Time: SPLIT',
  );
  expect(describePastRound(round, undefined)).toBe('23:05 Eastern Time: awaiting resolution');
});

test.each([
  [64250.5, '$64.3K'],
  [2500, '$2.50K'],
  [196.5, '$196.5'],
  [0.1234, '$0.1234'],
  [undefined, '—'],
])('%d reads %s', (price, text) => expect(formatShortAssetPrice(price)).toBe(text));

test('leads to other coins and to neighbouring rounds, and follows what happens', async () => {
  const onSelectMarket = jest.fn();
  const shown = roundOf('btc', { asset: 'BTC', candleInterval: '5m' });
  await renderApp(<MarketRoundNavigator market={shown} onSelectMarket={onSelectMarket} />, {
    user: 'guest',
  });
  const eth = await screen.findByTestId('upOrDown.asset.ETH');
  expect(eth).toHaveAccessibleName(/^ETH \$[\d,.]+$/);
  expect(screen.getByTestId('upOrDown.assetIndicator.BTC')).toBeVisible();
  fireEvent.click(eth);
  expect(onSelectMarket).toHaveBeenLastCalledWith(
    expect.objectContaining({ asset: 'ETH', candleInterval: '5m' }),
  );

  const [past] = screen.getAllByTestId(/^upOrDown\.past\./);
  const live = screen.getByText(/ · Live$/);
  const slugOf = (element: Element | null | undefined) =>
    element?.getAttribute('data-testid')?.split('.')[2] ?? '';
  fireEvent.click(past as Element);
  expect(onSelectMarket).toHaveBeenLastCalledWith(expect.objectContaining({ slug: slugOf(past) }));
  const ended = { slug: slugOf(live.closest('[data-testid]')), lifecycle: 'RESOLVED', isResolved: true };
  act(() => useUpOrDownStore.getState().updateMarkets([ended]));
  await waitFor(() => expect(live).not.toHaveTextContent('Live'));
});
