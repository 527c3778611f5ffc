import { aMarket, anEvent } from '@/core/markets/market.fixture';
import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';
import { inEnglish } from '@/core/translate';
import { describeEvent, getDetailOutcomes, isPredictionDetailOutcomeUnavailable } from './eventReading';
import {
  buildOrderBookTokens,
  resolvePredictionDetailBuySelection,
  resolvePredictionDetailDefaultOutcome,
} from './selection';

const outcome = (tokenId: string, probability = 0.5) => ({ label: tokenId, probability, price: 2, tokenId });

test.each<[Partial<UnifiedEvent>, Partial<Omit<UnifiedMarket, 'outcomes'>>, object, boolean]>([
  [{}, {}, { conditionId: '0xc1' }, false],
  [{}, {}, { conditionId: '0xc1', marketId: 'other' }, true],
  [{}, {}, { conditionId: '0xc1', tokenId: undefined }, true],
  [{ status: 'closed' }, {}, { conditionId: '0xc1' }, true],
  [{ active: false }, {}, { conditionId: '0xc1' }, true],
  [{}, { status: 'resolved' }, { conditionId: '0xc1' }, true],
  [{}, { tradingActive: false }, { marketId: 'polymarket:m1' }, true],
  [{}, { archived: true }, { marketId: 'polymarket:m1' }, true],
  [{}, { acceptingOrders: false }, { marketId: 'polymarket:m1' }, true],
])('event %j, market %j, outcome %j: unavailable is %p', (event, market, fields, isUnavailable) => {
  const record = anEvent({ ...event, markets: [aMarket(market)] });
  expect(isPredictionDetailOutcomeUnavailable(record, { ...outcome('a'), ...fields })).toBe(isUnavailable);
});

const [YESTERDAY, TOMORROW] = ['2026-02-28T12:00:00Z', '2026-03-02T12:00:00Z'];
test.each([
  ['trades past its planned end', YESTERDAY, {}, [false, false, false]],
  ['trades while a result is proposed', YESTERDAY, { umaResolutionStatus: 'proposed' }, [false, false, true]],
  ['is paused', TOMORROW, { tradingActive: false }, [true, false, false]],
  ['has stopped at its end', YESTERDAY, { tradingActive: false }, [false, true, true]],
  [
    'waits for its verdict',
    TOMORROW,
    { tradingActive: false, umaResolutionStatus: 'proposed' },
    [false, true, true],
  ],
])('a market that %s', (_, endDate, market, expected) => {
  const event = anEvent({ endDate, markets: [aMarket(market)] });
  const said = describeEvent(event, Date.parse('2026-03-01T12:00:00Z'), inEnglish);
  expect([said.isPaused, said.hasEnded, said.showDisputeWarning]).toEqual(expected);
});

test('tokens are listed once, with their side; a market that lacks one is passed over', () => {
  const markets = [
    aMarket({
      groupItemTitle: 'May',
      outcomes: [
        ['', 0.5],
        ['', 0.5],
      ],
    }),
    aMarket({ tokenIds: ['b', 'c'] }),
    aMarket({ tokenIds: ['d', ''] }),
    aMarket({ groupItemTitle: '', outcomes: [['Only', 1]], tokenIds: ['e'] }),
  ];
  expect(buildOrderBookTokens(markets, inEnglish).map(({ id, label, side }) => [id, label, side])).toEqual([
    ['a', 'May · Yes', 'YES'],
    ['b', 'May · No', 'NO'],
    ['c', 'Will it rain? · No', 'NO'],
    ['e', 'Will it rain?', undefined],
  ]);
});

test('the default is what is held, else the first of the likeliest; No needs its token', () => {
  const outcomes = [outcome('a', 0.2), outcome('b', 0.4), outcome('c', 0.4)];
  const pick = (...held: string[]) =>
    resolvePredictionDetailDefaultOutcome({ outcomes, ownedTokenIds: new Set(held) })?.tokenId;
  expect([pick(), pick('c', 'a')]).toEqual(['b', 'a']);
  expect(
    resolvePredictionDetailBuySelection({ outcome: outcome('a'), side: 'NO', hasBinaryYesNo: false }),
  ).toBeUndefined();
});

test('a game shows its three results, or the market that a link names', () => {
  const result = (name: string) =>
    aMarket({
      id: name,
      groupItemTitle: name,
      tokenIds: [name, `not ${name}`],
      sportsData: { marketType: 'moneyline' },
    });
  const total = aMarket({
    outcomes: [
      ['Over', 0.5],
      ['Under', 0.5],
    ],
  });
  const game = anEvent({ markets: [result('Home'), result('Draw'), result('Away'), total] });
  expect(getDetailOutcomes(game).map(({ label }) => label)).toEqual(['Home', 'Draw', 'Away']);
  expect(getDetailOutcomes(game, total).map(({ label }) => label)).toEqual(['Over', 'Under']);
});
