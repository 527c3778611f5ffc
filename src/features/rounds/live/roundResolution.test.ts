import { isResolverAlignedPriceUpdate, parseMarketResolvedMessage } from './roundResolution';

const CHAINLINK = 'https://data.chain.link/streams/btc-usd';
const BINANCE = 'https://www.Binance.com/en/trade/BTC_USDT';
const verdict = {
  type: 'MARKET_RESOLVED',
  lifecycle: 'RESOLVED',
  outcome: 'UP',
  slug: 'btc-1',
  asset: 'BTC',
  timeframe: '5m',
  resolutionSource: CHAINLINK,
  timestamp: 2,
  sequence: 7,
  targetPrice: 100,
  finalPrice: 100,
  sourceObservedAtMs: 2,
  resolvedAtMs: 2,
};
const down = { outcome: 'DOWN', finalPrice: 99.99 };
const split = { outcome: 'SPLIT', timeframe: 'daily', resolutionSource: BINANCE };
/** Two averages that are the same as numbers. */
const averaged = {
  resolutionSource: `${CHAINLINK}-TWAP-30s`,
  resolverWindowSeconds: 30,
  targetFullAccuracyValue: '120823432857140000000001',
  finalFullAccuracyValue: '120823432857140000000000',
};

test.each<[string, Record<string, unknown>, boolean]>([
  ['a tie is up', {}, true],
  ['a tie is no split', { outcome: 'SPLIT' }, false],
  ['a lower price is down', down, true],
  ['a lower price is not up', { ...down, outcome: 'UP' }, false],
  ['the daily tie on one exchange is split', split, true],
  ['that tie is not up', { ...split, outcome: 'UP' }, false],
  ['its hourly tie is up', { ...split, outcome: 'UP', timeframe: '1h' }, true],
  ['a daily tie elsewhere is up', { timeframe: 'daily' }, true],
  ['averages are compared to the last digit', { ...averaged, outcome: 'DOWN', finalPrice: 101 }, true],
  ['which their rounded prices do not overrule', averaged, false],
  [
    'leading zeros mean nothing',
    { ...averaged, finalFullAccuracyValue: `00${averaged.targetFullAccuracyValue}` },
    true,
  ],
  ['the feed’s name tells an average, too', { resolverFeed: 'CHAINLINK_TWAP_60S' }, false],
  ['an average of another window', { ...averaged, outcome: 'DOWN', resolverWindowSeconds: 45 }, false],
  ...['1.5', '+1', '000', '', 1, undefined].map((value): [string, Record<string, unknown>, boolean] => [
    `an average of ${JSON.stringify(value)}`,
    { ...averaged, outcome: 'DOWN', finalFullAccuracyValue: value },
    false,
  ]),
  ['seen after it was decided', { sourceObservedAtMs: 3 }, false],
  ['another timeframe', { timeframe: 'weekly' }, false],
  ['no slug', { slug: '' }, false],
  ['a blank source', { resolutionSource: ' ' }, false],
  ['a sequence in words', { sequence: '7' }, false],
])('%s', (_, changes, isAccepted) => {
  const message = { ...verdict, ...changes };
  expect(parseMarketResolvedMessage(message)).toBe(isAccepted ? message : null);
});

test('a price counts for a round only when it comes from its judge', () => {
  expect(isResolverAlignedPriceUpdate('chainlink', CHAINLINK)).toBe(true);
  expect(isResolverAlignedPriceUpdate('binance', CHAINLINK)).toBe(false);
  expect(isResolverAlignedPriceUpdate('binance', BINANCE)).toBe(true);
  expect(isResolverAlignedPriceUpdate(undefined, 'somewhere else')).toBe(false);
});
