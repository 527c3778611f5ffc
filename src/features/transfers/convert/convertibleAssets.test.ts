import { selectConvertibleAssets, type WalletToken } from './convertibleAssets';

const usdc: WalletToken = {
  chainID: 'BASE',
  address: '0xAb',
  symbol: 'USDC',
  name: 'USD Coin',
  decimals: 6,
  balance: '5000000',
  uiAmount: 5,
  valueUsd: 5,
};

const sol = { chainID: 'solana', decimals: 9, is_native: true, balance: '3000000', uiAmount: 0.003 };

const select = (tokens: WalletToken[], unsupportedReasons = {}) =>
  selectConvertibleAssets({
    tokens,
    unsupportedReasons,
    isPredictionCash: ({ symbol }) => symbol === 'CASH',
  });

test('a wallet token becomes an asset that the bridge can be asked for', () => {
  expect(select([usdc]).ready).toEqual([
    {
      assetKey: 'base:0xab',
      address: '0xAb',
      chainID: 'base',
      chainLabel: 'Base',
      relayChainId: 8453,
      symbol: 'USDC',
      name: 'USD Coin',
      logoURI: undefined,
      decimals: 6,
      quantityRaw: '5000000',
      uiAmount: 5,
      valueUsd: 5,
      isNative: false,
    },
  ]);
});

test.each<[string, Partial<WalletToken>, string | undefined]>([
  ['on a chain that the bridge to cash does not serve', { chainID: 'HYPERLIQUID' }, undefined],
  ['cash already', { symbol: 'CASH' }, undefined],
  ['of which nothing is left', { balance: '0' }, undefined],
  ['too little to show', { uiAmount: 0 }, undefined],
  ['worth 99 cents', { valueUsd: 0.99 }, 'below-minimum'],
  ['worth a dollar', { valueUsd: 1 }, 'ready'],
  [
    'worth a dollar, but for what stays for fees',
    { ...sol, balance: '8000000', uiAmount: 0.008, valueUsd: 1.5 },
    'below-minimum',
  ],
  ['that stays for fees', { ...sol, valueUsd: undefined }, 'below-minimum'],
  ['without a price', { valueUsd: undefined }, 'ready'],
  ['with a broken price', { valueUsd: Number.NaN }, 'ready'],
  ['without a route', { address: '0xNoRoute', valueUsd: 900 }, 'unsupported-route'],
])('a token %s', (_, difference, place) => {
  const { ready, blocked } = select([{ ...usdc, ...difference }], { 'base:0xnoroute': 'unsupported-route' });
  expect(ready.length > 0 ? 'ready' : blocked[0]?.reason).toBe(place);
});

test('the most valuable come first, and the total is rounded once', () => {
  const worth = (valueUsd?: number) => ({ ...usdc, symbol: String(valueUsd), valueUsd });
  const { ready, blocked, readyTotalUsd } = select([undefined, 1.234, 0.2, 2.345, 0.9].map(worth));
  expect(ready.map(({ symbol }) => symbol)).toEqual(['2.345', '1.234', 'undefined']);
  expect(blocked.map(({ asset }) => asset.symbol)).toEqual(['0.9', '0.2']);
  expect(readyTotalUsd).toBe(3.58);
});

test.each<[string, bigint, [string, string | undefined][]]>([
  [
    'a part of it',
    2_000_000n,
    [
      ['3000000', undefined],
      ['2000000', 'cash-out'],
    ],
  ],
  [
    'nearly all',
    4_500_000n,
    [
      ['4500000', 'cash-out'],
      ['500000', 'below-minimum'],
    ],
  ],
  ['more than there is', 9_000_000n, [['5000000', 'cash-out']]],
])('what a cash-out needs is not offered: %s', (_, needed, parts) => {
  const { ready, blocked } = selectConvertibleAssets({
    tokens: [usdc],
    unsupportedReasons: {},
    kept: { 'base:0xab': needed },
    isPredictionCash: () => false,
  });
  const listed = [...ready.map((asset) => ({ asset, reason: undefined })), ...blocked];
  expect(listed.map(({ asset, reason }) => [asset.quantityRaw, reason])).toEqual(parts);
  expect(new Set(listed.map(({ asset }) => asset.assetKey)).size).toBe(parts.length);
  expect(listed.reduce((sum, { asset }) => sum + (asset.valueUsd ?? 0), 0)).toBeCloseTo(5);
});
