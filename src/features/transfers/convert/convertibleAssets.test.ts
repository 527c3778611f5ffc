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
