import { derivePerpMarkets, extractSwapSegments, findPerpMarketBySymbol } from './perpMarkets';

const marginTiers = [{ lowerBound: '0', maxLeverage: 20 }];
const meta = {
  universe: [
    { name: 'BTC', szDecimals: 5, marginTableId: 7 },
    null,
    { name: 'xyz:GOLD', marginTableId: 0 },
    { name: 'kPEPE' },
  ],
  marginTables: [
    [7, { description: 'old' }],
    'junk',
    [8, null],
    [0, { description: 'zero' }],
    [7, { description: 'new', marginTiers }],
  ],
};
const assetCtxs = [
  { markPx: null, midPx: '2.5', fundingRate: '1e-4', open_interest: '12.5abc' },
  { markPx: '1' },
  { markPx: 'abc', midPx: '3' },
];

test.each([
  ['a pair', [meta, assetCtxs]],
  ['a record', { ...meta, assetCtxs }],
  ['a swap record', { swap: { ...meta, assetCtxs } }],
])('markets keep their positions when the metadata is %s', (_shape, answer) => {
  expect(derivePerpMarkets(extractSwapSegments(answer))).toMatchObject([
    {
      symbol: 'BTC',
      assetId: 0,
      sizeDecimals: 5,
      markPrice: 2.5,
      fundingRate: 0.0001,
      openInterest: 12.5,
      marginTableDescription: 'new',
      marginTiers,
    },
    { symbol: 'MARKET_1', name: 'MARKET_1', markPrice: 1 },
    { symbol: 'xyz:GOLD', assetId: 2, markPrice: undefined, marginTableDescription: undefined },
    { symbol: 'kPEPE', assetId: 3, markPrice: undefined, rawContext: {} },
  ]);
});

test('a market is found in any letter case, and none in what is no metadata', () => {
  const found = [' btc ', 'xyz:gold', 'KPEPE', 'DOGE'].map(
    (symbol) => findPerpMarketBySymbol(symbol, [meta, assetCtxs])?.symbol,
  );
  expect(found).toEqual(['BTC', 'xyz:GOLD', 'kPEPE', undefined]);
  for (const answer of [undefined, null, 'text', [meta]])
    expect(findPerpMarketBySymbol('BTC', answer)).toBeUndefined();
});
