import { FALLBACK_CHAIN_MANIFEST as manifest } from '@/core/assets/manifest/fallbackManifest';
import {
  createChainCatalog,
  getNativeAssetForChain,
  getRelayNetworkId,
  getWalletAddressForChain,
  resolveChainCatalogItem,
} from './chainCatalog';

test('the built-in chains keep their order, and each has an id at the bridge', () => {
  expect(createChainCatalog(manifest).map((one) => [one.key, one.shortLabel, one.relayNetworkId])).toEqual([
    ['solana', 'Solana', 792703809],
    ['bsc', 'BNB Chain', 56],
    ['base', 'Base', 8453],
    ['polygon', 'Polygon', 137],
    ['robinhood', 'Robinhood', 4663],
  ]);
});

test.each([
  ['BSC', 'bsc'],
  [8453, 'base'],
  ['mainnet-beta', 'solana'],
  ['MAINNET-BETA', undefined],
  [' 56', undefined],
  ['', undefined],
  [null, undefined],
])('%p names the chain %p', (chain, key) => {
  expect(resolveChainCatalogItem(manifest, chain)?.key).toBe(key);
});

test.each([
  ['eip155', '56', '0012', 12],
  ['eip155', '56', 0, 56],
  ['eip155', '56', 1.5, 56],
  ['eip155', '56', '12a', 56],
  ['eip155', '0x38', undefined, null],
  ['solana', '101', -5, null],
])('bridge id of a %s chain %p that gives %p: %p', (family, networkId, relayNetworkId, id) => {
  expect(getRelayNetworkId({ family, networkId, relayNetworkId })).toBe(id);
});

test('a chain receives only on the address of its own family', () => {
  const addresses = { eip155: '0xabc', solana: '' };
  const found = ['polygon', 'solana', 'tron'].map((chain) =>
    getWalletAddressForChain(manifest, chain, addresses),
  );
  expect(found).toEqual(['0xabc', null, null]);
  expect(getNativeAssetForChain(manifest, 137)?.symbol).toBe('POL');
  expect(getNativeAssetForChain(manifest, 'tron')).toBeNull();
});
