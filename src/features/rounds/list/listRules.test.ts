import type { UpOrDownMarket } from '@/core/rounds/round';
import { groupOf, roundOf, seriesOf } from '@/core/rounds/round.fixture';
import { drawRoundLine, thinOut } from './roundLine';
import { getShownRound, listRoundSeries, SAVED_ROUNDS, selectSeries } from './roundSeries';

/** Rounds of 300 seconds, from second 1000 on. */
const [past, running, next] = [1000, 1300, 1600].map((start) =>
  roundOf(String(start), { candleStartTime: start, candleEndTime: start + 300 }),
) as [UpOrDownMarket, UpOrDownMarket, UpOrDownMarket];

test.each<[string, UpOrDownMarket[], number, string | undefined]>([
  ['the one that runs', [past, running, next], 1400, '1300'],
  ['the next one, from the very second the last one ends', [running, next], 1600, '1600'],
  [
    'the next one, when the running one was decided early',
    [{ ...running, isResolved: true }, next],
    1400,
    '1600',
  ],
  ['the next one, while none runs', [next], 1400, '1600'],
  ['the last one, when the catalogue is old', [past, running], 9000, '1300'],
])('a card shows %s', (_, rounds, now, slug) => expect(getShownRound(rounds, now)?.slug).toBe(slug));

test('the list shows one length of every coin, one coin in every length, or what is saved', () => {
  const all = listRoundSeries([
    groupOf('BTC', { '5m': seriesOf({ current: past }), '1h': seriesOf({ upcoming: [next] }) }),
    groupOf('ETH', { '5m': seriesOf({ current: running }), '1h': seriesOf({}) }),
  ]);
  const shown = (view: string) => selectSeries(all, view, ({ asset }) => asset === 'ETH').map(({ id }) => id);
  expect(shown('5m')).toEqual(['BTC:5m', 'ETH:5m']);
  expect(shown('BTC')).toEqual(['BTC:5m', 'BTC:1h']);
  expect(shown(SAVED_ROUNDS)).toEqual(['ETH:5m']);
  expect(shown('4h')).toEqual([]);
});

test('a round’s line reaches as far as its time, around the price to beat', () => {
  const size = { width: 100, height: 40 };
  const at = (second: number, price: number) => ({ timestamp: second * 1000, price });
  const draw = (...points: ReturnType<typeof at>[]) => drawRoundLine(points, past, 100, size);
  expect(draw(at(1000, 100), at(1075, 110), at(1150, 90))).toEqual({
    path: 'M0.0 20.0 L25.0 0.0 L50.0 40.0',
    targetY: 20,
    end: { x: 50, y: 40 },
  });
  // A hundredth of a percent is no leap.
  const { targetY = 0, end } = draw(at(1000, 100), at(1001, 100.001)) ?? {};
  expect(targetY - (end?.y ?? 0)).toBeCloseTo(1.33, 1);
  expect(draw(at(1000, 100))).toBeNull();

  const everySecond = Array.from({ length: 301 }, (_, second) => at(1000 + second, 100));
  const kept = thinOut(everySecond, past);
  expect(kept.length).toBeLessThan(60);
  expect([kept[0], kept.at(-1)]).toEqual([everySecond[0], everySecond.at(-1)]);
});
