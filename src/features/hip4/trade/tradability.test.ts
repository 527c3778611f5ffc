import { aHip4Event } from '@/core/hyperliquid/catalog/hip4Event.fixture';
import { deriveHip4Tradability, type Hip4TradabilityInputs, isHip4HaltError } from './tradability';

const event = aHip4Event();
const END = Date.parse('2030-01-01');
const both = {
  levels: [
    [{ px: '0.58', sz: '20' }],
    [
      { px: '0.62', sz: '0' },
      { px: '0.63', sz: '7' },
    ],
  ],
};
const onlyBids = { bids: [{ price: 0.5, size: 3 }] };
const onlyAsks = { asks: [{ price: 0.5, size: 3 }] };
const buy: Hip4TradabilityInputs = {
  event,
  outcome: event.markets[0],
  side: 'YES',
  action: 'buy',
  orderType: 'market',
  spotContext: { coin: '#50', markPx: '0.6' },
  orderBook: both,
  nowMs: END - 1,
};
const settled = { ...event, settledOutcomeIds: [5] };
const sell = { action: 'sell', availableShares: 3 } as const;

test.each<[Partial<Hip4TradabilityInputs>, string | undefined, string]>([
  [{}, undefined, 'Ready'],
  [{ event: null, outcome: null }, 'missing_event', 'Market unavailable'],
  [{ outcome: undefined }, 'missing_outcome', 'Outcome unavailable'],
  [{ event: settled, nowMs: END }, 'settled', 'Market settled'],
  [{ nowMs: END, haltedByExchange: true }, 'expired', 'Market closed'],
  [{ event: { ...event, endDate: 'soon' }, nowMs: END }, undefined, 'Ready'],
  [{ haltedByExchange: true, spotContext: null }, 'halted_by_exchange', 'Trading halted'],
  [{ side: 'NO' }, 'missing_spot_context', 'Trading unavailable'],
  [{ side: 'NO', spotContext: { coin: '#51', midPx: 0.4 } }, undefined, 'Ready'],
  [{ spotContext: { coin: '#50', markPx: 1 } }, 'quote_unavailable', 'Price unavailable'],
  [{ orderBook: { bids: [{ px: '0.5', sz: '0' }] } }, 'no_book', 'Order book unavailable'],
  [{ orderBook: onlyBids }, 'no_ask', 'No asks available'],
  [{ orderBook: onlyBids, orderType: 'limit' }, undefined, 'Ready'],
  [{ ...sell, orderBook: onlyAsks }, 'no_bid', 'No bids available'],
  [{ ...sell, availableShares: 0, orderType: 'limit' }, 'no_balance', 'No shares available'],
  [sell, undefined, 'Ready'],
])('with %j the reason is %s', (changes, reason, message) => {
  const verdict = deriveHip4Tradability({ ...buy, ...changes });
  const can = reason === undefined;
  expect(verdict).toEqual({
    canOpen: can,
    canBuy: can,
    canSell: can && changes.availableShares === 3,
    canPlaceMarket: can,
    canPlaceLimit: can,
    ...(reason && { reason }),
    message,
  });
});

test('an error that says the market has stopped, as whole words', () => {
  const texts = [new Error('Trading is HALTED.'), 'not trading', 'Market closed', 'It is settled.'];
  expect(texts.map(isHip4HaltError)).toEqual([true, true, true, true]);
  expect(['unsettled weather', undefined, new Error('No.')].map(isHip4HaltError)).toEqual([
    false,
    false,
    false,
  ]);
});
