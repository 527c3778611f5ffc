import { aMarket, anEvent } from '@/core/markets/market.fixture';
import { mergePatch, selectLiveMarketResolution, selectLiveOddsProbability } from './liveOdds';
import { useLiveOddsStore } from './liveOddsStore';
import { getEventsLiveOddsTokenIds, getOutcomeLiveOddsTokenIds } from './liveOddsTokens';

const NOW = Date.UTC(2026, 2, 2, 12);
beforeEach(() => {
  jest.spyOn(Date, 'now').mockReturnValue(NOW);
  useLiveOddsStore.getState().clear();
});
afterEach(() => jest.restoreAllMocks());

const entry = (fields: object, ageMs = 0) => ({ tokenId: '1', updatedAt: NOW - ageMs, ...fields });

test('a patch changes what it can read and nothing else', () => {
  const before = entry({ bestBid: 0.4, bestAsk: 0.5, lastTradeSide: 'BUY' }, 5000);
  const patch = { tokenId: '1', bestBid: '0.45', bestAsk: ' ', lastTradePrice: 'much', tickSize: Infinity };
  expect(mergePatch(before, { ...patch, lastTradeSide: '' })).toEqual(
    entry({ bestBid: 0.45, bestAsk: 0.5, lastTradeSide: 'BUY' }),
  );
  // The feed's time is taken even when it goes back.
  expect(mergePatch(before, { tokenId: '1', updatedAt: 7 }).updatedAt).toBe(7);
});

test.each([
  ['mid of both sides', { bestBid: 0.4, bestAsk: 0.44 }, 'mid', 0.42],
  ['mid without a book', { lastTradePrice: 0.3, bestBid: 0.1 }, 'mid', 0.3],
  ['buy', { bestBid: 0.4, bestAsk: 0.44, lastTradePrice: 0.3 }, 'buy', 0.44],
  ['buy with only a bid', { bestBid: 0.4 }, 'buy', 0.4],
  ['sell', { bestBid: 0.4, bestAsk: 0.44, lastTradePrice: 0.3 }, 'sell', 0.4],
  ['last without a trade', { bestBid: 0.4, bestAsk: 0.44 }, 'last', 0.44],
  ['nothing known', {}, 'mid', 0.55],
  ['percentages', { bestBid: 40, bestAsk: 44 }, 'mid', 0.42],
] as const)('%s', (_, fields, mode, expected) => {
  expect(selectLiveOddsProbability(entry(fields), 55, mode)).toBeCloseTo(expected, 10);
});

test('an old price counts only while the feed vouches for it', () => {
  const old = entry({ lastTradePrice: 0.3 }, 40_000);
  expect(selectLiveOddsProbability(old, 0.6)).toBe(0.6);
  expect(selectLiveOddsProbability(old, 0.6, 'mid', 40_000)).toBe(0.3);
  expect(selectLiveOddsProbability(old, 0.6, 'mid', 30_000, true)).toBe(0.3);
  const fallbacks = [150, -0.2, '0.5', undefined].map((value) => selectLiveOddsProbability(undefined, value));
  expect(fallbacks).toEqual([1, 0, undefined, undefined]);
});

test('the store changes once for a batch, and not at all for old news', () => {
  const { updatePrices } = useLiveOddsStore.getState();
  const changes = jest.fn();
  const end = useLiveOddsStore.subscribe(changes);
  const update = (bestBid: string, updatedAt: number) =>
    updatePrices(new Map(['1', '2'].map((tokenId) => [tokenId, { tokenId, bestBid, updatedAt }])));
  update('0.4', 1000);
  const { prices } = useLiveOddsStore.getState();
  update('0.40', 1000);
  expect(useLiveOddsStore.getState().prices).toBe(prices);
  expect(changes).toHaveBeenCalledTimes(1);
  update('0.4', 2000);
  expect(changes).toHaveBeenCalledTimes(2);
  expect(prices.get('1')?.updatedAt).toBe(1000);
  end();
});

test('a verdict is replaced by a later or another one only', () => {
  const { resolveMarket } = useLiveOddsStore.getState();
  const verdict = (winningAssetId: string, updatedAt: number) => ({
    market: '0x1',
    assetIds: ['1', '2'],
    winningAssetId,
    winningOutcome: 'Yes',
    updatedAt,
  });
  const known = () => selectLiveMarketResolution(useLiveOddsStore.getState().resolutions, ['', '9', '2']);
  const [first, older, later, other] = [
    verdict('1', 20),
    verdict('1', 10),
    verdict('1', 30),
    verdict('2', 5),
  ];
  for (const [next, expected] of [
    [first, first],
    [older, first],
    [later, later],
    [other, other],
  ] as const) {
    resolveMarket(next);
    expect(known()).toBe(expected);
  }
});

test('the tokens of a list of events: both sides, each once, in one order, of the one venue that has them', () => {
  expect(getOutcomeLiveOddsTokenIds([{ tokenId: ' 7', noTokenId: '12' }, { tokenId: '7' }])).toEqual([
    '12',
    '7',
  ]);
  const event = (platform: string, ...tokenIds: string[]) =>
    anEvent({ platform, markets: [aMarket({ tokenIds })] });
  const events = [
    event('polymarket', '5', '3'),
    event('hyperliquid', '1', '2'),
    event('polymarket', '4', '10'),
    null,
  ];
  expect(getEventsLiveOddsTokenIds(events)).toEqual(['10', '3', '4', '5']);
  expect(getEventsLiveOddsTokenIds(events.toReversed(), 3)).toEqual(['10', '3', '4']);
  // Old records name no platform; they are the same venue's.
  expect(getEventsLiveOddsTokenIds([anEvent({ platform: undefined })])).toEqual(['a', 'b']);
});
