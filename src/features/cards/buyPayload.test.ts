import { aHip4Event } from '@/core/hyperliquid/catalog/hip4Event.fixture';
import { hip4EventToUnifiedEvent } from '@/core/hyperliquid/catalog/hip4UnifiedEvent';
import { aMarket, anEvent } from '@/core/markets/market.fixture';
import { extractEventOutcomes } from '@/core/markets/outcomes/eventOutcomes';
import type { ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { openHip4BuyInputAction } from '@/features/trade/hip4Buy';
import { openPredictionBuyInputAction } from '@/features/trade/predictionBuy';
import { openEvent } from '@/frame/routes/openMarket';
import { buildPredictionBuySheetPayload, onOutcomePress } from './buyPayload';

jest.mock('@/features/trade/predictionBuy', () => ({
  openPredictionBuyInputAction: jest.fn(),
  asksToSignIn: () => false,
}));
jest.mock('@/features/trade/hip4Buy', () => ({ openHip4BuyInputAction: jest.fn() }));
jest.mock('@/frame/routes/openMarket', () => ({ openEvent: jest.fn() }));

const press = (event: ReturnType<typeof anEvent>, outcome: ParsedOutcome) =>
  buildPredictionBuySheetPayload(event, outcome, 'Prediction');
const outcome = (fields: Partial<ParsedOutcome>): ParsedOutcome => ({
  label: 'A',
  probability: 0.3,
  price: 0,
  ...fields,
});

test('pressing an outcome buys that very outcome, in whatever order the card shows them', () => {
  const pairs = [
    [
      ['Yes', 0.2],
      ['No', 0.8],
    ],
    [
      ['Up', 0.2],
      ['Down', 0.8],
    ],
  ] as const;
  for (const outcomes of pairs) {
    const event = anEvent({ markets: [aMarket({ outcomes })] });
    const bought = extractEventOutcomes(event).map((row) => {
      const { side, tokenId, outcome } = press(event, row);
      return [row.label, side, tokenId, outcome.outcomeIndex, outcome.price];
    });
    const expected = [
      [outcomes[0][0], 'YES', 'a', 0, 5],
      [outcomes[1][0], 'YES', 'b', 1, 1.25],
    ];
    expect(bought.sort()).toEqual(expected.sort());
  }
});

test('title, picture and risk come from the market that the outcome belongs to', () => {
  const event = anEvent({
    title: '',
    slug: '',
    markets: [
      aMarket({ id: 'first', volume24h: 9 }),
      aMarket({ id: 'second', conditionId: '0xc2', question: 'Second?', imageUrl: '2.png', isNegRisk: true }),
    ],
  });
  const payload = press(event, outcome({ conditionId: '0xc2' }));
  expect(payload).toMatchObject({
    eventTitle: 'Second?',
    eventImageUrl: '2.png',
    negRisk: true,
    tokenId: '',
  });
  expect(payload.outcome).toMatchObject({ price: 3.33, conditionId: '0xc2' });
  expect(payload).not.toHaveProperty('comboSourceId');
  expect(payload.outcome).not.toHaveProperty('comboPositionId');
  expect(press(anEvent({ markets: [], title: '' }), outcome({ probability: 0 }))).toMatchObject({
    eventTitle: 'Prediction',
    negRisk: false,
    comboSourceId: 'e1',
    outcome: { price: 0 },
  });
});

beforeEach(() => jest.useFakeTimers());
afterEach(() => {
  // Ends the moment in which a second press counts for nothing.
  jest.runAllTimers();
  jest.useRealTimers();
});

test('a HIP-4 outcome is traded on its own venue, on the side that was pressed', () => {
  const event = hip4EventToUnifiedEvent(aHip4Event());
  const no = extractEventOutcomes(event).find(({ label }) => label === 'No');
  onOutcomePress(event, no ?? outcome({}));
  expect(jest.mocked(openHip4BuyInputAction).mock.calls).toMatchObject([
    [{ outcomeId: 5, side: 'NO', action: 'buy', noPrice: 0.4, noCoin: '#51' }],
  ]);
  // A saved card no longer knows what its outcomes trade as.
  const saved = anEvent({ platform: 'hyperliquid' });
  onOutcomePress(saved, outcome({}));
  expect(openEvent).toHaveBeenCalledWith(saved);
  expect(openPredictionBuyInputAction).not.toHaveBeenCalled();
});

test('a double tap buys once', () => {
  onOutcomePress(anEvent(), outcome({}));
  onOutcomePress(anEvent(), outcome({}));
  expect(openPredictionBuyInputAction).toHaveBeenCalledTimes(1);
});
