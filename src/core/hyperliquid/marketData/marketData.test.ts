import { QueryClient } from '@tanstack/react-query';
import { hyperliquidKeys } from '../queryKeys';
import { toRealtimeAssetContext, toSpotAssetContext } from './assetContexts';
import { buildAllDexsAssetSymbolIndex } from './marketLists';
import type { Candle, MarketTrade } from './marketRecords';
import { resolvePerpRealtimePrice, selectPerpRealtimeAssetContext, useHyperliquidStore } from './marketStore';
import { mergeCandle, mergeTrades } from './merges';
import { toPredictedFundingMap } from './predictedFunding';

test('a live price is found in any spelling: the mark, else the mid, else the feed', () => {
  const store = useHyperliquidStore.getState;
  store().setAssetContexts({ 'xyz:GOLD': { markPx: 0, midPx: 101.5 }, BTC: { markPx: 5, midPx: 6 } });
  const gold = selectPerpRealtimeAssetContext(store().assetContexts, ' xyz:gold');
  store().setAssetContext('xyz:GOLD', { markPx: 0, midPx: 101.5 });
  store().setMidPrices({ kPEPE: 99, BTC: 7 });

  const prices = ['xyz:GOLD', 'btc', 'kPEPE', 'ETH', ''].map((symbol) =>
    resolvePerpRealtimePrice({ ...store(), symbol }),
  );
  expect(prices).toEqual([101.5, 5, 99, undefined, undefined]);
  expect(store().assetContexts['XYZ:GOLD']).toBe(gold);
});

test('what a context does not have is absent, not 0', () => {
  expect(toRealtimeAssetContext({ markPx: '2', midPx: null, funding: 0, premium: 'x' })).toEqual({
    markPx: 2,
    funding: 0,
  });
  expect(toSpotAssetContext({ markPx: '0', midPx: '0', prevDayPx: '3' })).toEqual({ midPx: 0, prevDayPx: 3 });
  expect(toSpotAssetContext({ midPx: null })).toEqual({});
});

test('a symbol stands at its position in the universe, whatever other lists are cached', () => {
  const queryClient = new QueryClient();
  const list = (...names: (string | undefined)[]) => [{ universe: names.map((name) => ({ name })) }, []];
  queryClient.setQueryData(hyperliquidKeys.allMarkets([]), {
    data: [{ symbol: 'kPEPE' }, { symbol: 'new:B', assetId: 1 }, { symbol: 'btc' }],
  });
  queryClient.setQueryData(hyperliquidKeys.allMarkets(['xyz', 'abc']), [
    list('BTC', undefined, 'kPEPE'),
    list('OIL'),
    list('xyz:GOLD'),
  ]);

  expect(Object.fromEntries(buildAllDexsAssetSymbolIndex(queryClient))).toEqual({
    '': ['BTC', undefined, 'KPEPE'],
    abc: ['abc:OIL'],
    xyz: ['xyz:GOLD'],
    new: [undefined, 'new:B'],
  });
  queryClient.clear();
});

test('a repeated trade replaces the known one in its place, and the newest 200 are kept', () => {
  const trade = (tid: number | undefined, time: number, px = '1') => ({ tid, time, px }) as MarketTrade;
  expect(
    mergeTrades([trade(1, 5), trade(2, 5)], [trade(undefined, 9), trade(1, 5, '2'), trade(3, 6)]),
  ).toEqual([trade(3, 6), trade(1, 5, '2'), trade(2, 5)]);
  const many = mergeTrades(
    undefined,
    Array.from({ length: 201 }, (_, tid) => trade(tid, tid)),
  );
  expect([many.length, many.at(-1)?.tid]).toEqual([200, 1]);
});

test('candles stay in order of time, and the oldest makes room', () => {
  const candle = (t: number, c = '1') => ({ t, c }) as Candle;
  expect(mergeCandle([candle(1), candle(3)], candle(1, '2'), 2)).toEqual([candle(1, '2'), candle(3)]);
  expect(mergeCandle([candle(1), candle(3)], candle(2), 2)).toEqual([candle(2), candle(3)]);
});

test('predicted funding is that of the first venue, else of Hyperliquid', () => {
  const rate = (fundingRate: string) => ({ fundingRate, nextFundingTime: 0 });
  const answer = [
    [
      'kPEPE',
      [
        ['Other', rate('0.1')],
        ['Hyperliquid', rate('0.2')],
      ],
    ],
    [
      'ETH',
      [
        ['Other', null],
        ['Hyperliquid', rate('0')],
      ],
    ],
    ['SOL', [['Other', rate('')]]],
    ['BTC', []],
    ['SOL', null],
    null,
  ];
  expect([...toPredictedFundingMap(answer)]).toEqual([
    ['KPEPE', 0.1],
    ['ETH', 0],
  ]);
});
