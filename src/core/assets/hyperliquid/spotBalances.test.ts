/*
 * Feeds small spot accounts and a hand-made market list through the derivation and checks the
 * rows, the quote balances, the settled shares and the dollar total. The amounts are kept small
 * enough to work out by hand. The picture URLs of coins are checked at the end.
 */
import { COIN_IMAGES_URL } from '@/core/hyperliquid/endpoints';
import type { SpotClearinghouseState } from '@/core/hyperliquid/userState/spotState';
import { getHyperliquidPerpCoinLogoURL, getHyperliquidSpotCoinLogoURL } from './coinLogos';
import { deriveHyperliquidSpotBalances } from './spotBalances';
import type { SpotMarkets } from './spotMarketIndex';

/**
 * HYPE trades against USDT in pair 0 and against USDC in pair 2, PURR only against USDT, and LONE
 * nowhere. The rows below expect HYPE to take pair 2, though pair 0 comes first.
 */
const markets = [
  {
    tokens: ['USDC', 'USDT', 'HYPE', 'PURR', 'LONE'].map((name, index) => ({
      name,
      index,
      weiDecimals: 8,
      fullName: `${name} in full`,
    })),
    // Pair 1 is delisted: a pair's place in the list is not its index.
    universe: [
      { index: 0, tokens: [2, 1] },
      { index: 2, tokens: [2, 0] },
      { index: 3, tokens: [3, 1] },
    ],
  },
  [
    { coin: '@0', markPx: '19' },
    { coin: '@1', markPx: '777' },
    { coin: '@2', markPx: '20', prevDayPx: '16' },
    { coin: '@3', midPx: '0.5' },
    { coin: '#4520', markPx: '0.55', prevDayPx: '0' },
  ],
] as unknown as SpotMarkets;

const holding = (...balances: [coin: string, total: string, hold?: string, entryNtl?: string][]) =>
  ({
    balances: balances.map(([coin, total, hold = '0', entryNtl = '0']) => ({ coin, total, hold, entryNtl })),
  }) as SpotClearinghouseState;

// Without a market price the cost decides: 12 for 30 units is 0.4 each, as for LONE and "+4521".
// HYPE rose from 16 to 20, which is 25%. A price of 0 a day ago gives a change of 0.
test.each([
  ['USDC', { address: 'hl:USDC', name: 'Hyperliquid USDC', priceUsd: 1, valueUsd: 30, decimals: 8 }],
  ['HYPE', { address: '@2', name: 'HYPE', priceUsd: 20, valueUsd: 600, priceChange24hPercent: 25 }],
  ['purr', { address: '@3', name: 'PURR in full', symbol: 'PURR', priceUsd: 0.5 }],
  ['LONE', { address: 'hl:LONE', priceUsd: 0.4, priceChange24hPercent: 0 }],
  ['NEW', { address: 'hl:NEW', name: 'NEW', decimals: 0, verified: false }],
  [
    '+4520',
    {
      priceUsd: 0.55,
      priceChange24hPercent: 0,
      hip4OutcomeSide: 'YES',
      hip4Coin: '#4520',
      hip4EntryPrice: 0.4,
    },
  ],
  [
    '+4521',
    {
      priceUsd: 0.4,
      valueUsd: 12,
      decimals: 0,
      hip4OutcomeId: 452,
      hip4OutcomeSide: 'NO',
      hip4EntryValue: 12,
    },
  ],
])('30 %s that cost 12 make their row', (coin, row) => {
  const { hyperliquidSpotTokens } = deriveHyperliquidSpotBalances(
    holding([coin, '30.0', '5', '12']),
    markets,
  );
  // Compares only the fields that a row names; the others may hold anything.
  expect(hyperliquidSpotTokens).toMatchObject([
    { chainID: 'HYPERLIQUID', balance: '30.0', uiAmount: 30, ...row },
  ]);
});

// The total is 100 USDC, 1 USDT and 2 HYPE at $20, so 141. The 30 USDC on hold stay in it but
// leave 70 available. USDT holds more than it has, which gives 0 available, not -1. An unreadable
// hold does not cost HYPE its row, while an unreadable total makes none for LONE.
test('held money counts in the total but is not free; settled shares and empty balances make no rows', () => {
  const account = holding(
    ['USDC', '100', '30'],
    ['USDT', '1', '2'],
    ['HYPE', '2', 'abc'],
    ['o42', '3', '1', '2'],
    ['PURR', '0'],
    ['LONE', 'abc'],
  );
  expect(deriveHyperliquidSpotBalances(account, markets)).toEqual({
    hyperliquidSpotTokens: ['USDC', 'USDT', 'HYPE'].map((symbol) => expect.objectContaining({ symbol })),
    hyperliquidSpotBalances: { 'hl:usdc': 100, 'hl:usdt': 1, '@2': 2 },
    hyperliquidQuoteBalances: {
      USDC: { symbol: 'USDC', total: 100, hold: 30, available: 70, valueUsd: 70 },
      USDT: { symbol: 'USDT', total: 1, hold: 2, available: 0, valueUsd: 0 },
    },
    hyperliquidSpotUsdValue: 141,
    hyperliquidSettledOutcomeBalances: {
      42: { outcomeId: 42, coin: 'o42', total: 3, hold: 1, available: 2, entryNtl: 2 },
    },
  });
});

// The last case is a list with the markets but without their prices. Its extra brackets are needed
// because `test.each` spreads each row into arguments.
test.each([[undefined], [{}], [[markets[0]]]])('markets that cannot be read give no rows', (unread) => {
  expect(
    deriveHyperliquidSpotBalances(holding(['USDC', '1']), unread as SpotMarkets).hyperliquidSpotTokens,
  ).toEqual([]);
});

// The slash in "../x" must come out as "%2F", so that the name stays a single part of the path.
test('a coin’s picture lies in the folder of pictures, whatever the coin is called', () => {
  const urls = [
    ...[' usdc ', 'hype', '../x', ' '].map(getHyperliquidSpotCoinLogoURL),
    getHyperliquidPerpCoinLogoURL('btc'),
  ];
  expect(urls.map((url) => url?.replace(COIN_IMAGES_URL, ''))).toEqual([
    '/USDC.svg',
    '/HYPE_spot.svg',
    '/..%2FX_spot.svg',
    undefined,
    '/BTC.svg',
  ]);
});
