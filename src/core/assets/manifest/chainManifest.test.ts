import { findCosts } from '@test/altered';
import { buildExplorerUrl, normalizeChainMetadataManifest } from './chainManifest';
import { FALLBACK_CHAIN_MANIFEST } from './fallbackManifest';

const [solana, bsc] = FALLBACK_CHAIN_MANIFEST.chains;

test.each([
  [null, 'The chain metadata response is invalid.'],
  [{ schemaVersion: 3, chains: {} }, 'The chain metadata response is invalid.'],
  [{ schemaVersion: 1, chains: [] }, 'The chain metadata schema is unsupported.'],
  [{ schemaVersion: 2.5, chains: [] }, 'The chain metadata schema is unsupported.'],
  [{ chains: [] }, 'The chain metadata schema is unsupported.'],
])('the manifest %j is refused', (body, message) => {
  expect(() => normalizeChainMetadataManifest(body)).toThrow(message);
});

test('malformed chains, unknown fields and unusable bridge ids are dropped', () => {
  const chains = [
    { ...solana, extra: true },
    { ...bsc, networkId: 56 },
    { ...bsc, networkId: null },
    { ...bsc, nativeAsset: null },
    null,
    ...[0, -5, 'none'].map((relayNetworkId) => ({ ...bsc, relayNetworkId })),
  ];
  expect(normalizeChainMetadataManifest({ schemaVersion: '2', chains })).toStrictEqual({
    schemaVersion: 2,
    chains: [solana, bsc, bsc, bsc, bsc],
  });
});

test.each([
  ['solana', 'address', 'a/b?c', 'https://solscan.io/account/a%2Fb%3Fc'],
  ['bsc', 'transaction', '0x1', 'https://bscscan.com/tx/0x1'],
  ['base', 'token', '0x1', 'https://basescan.org/token/0x1'],
  ['Solana', 'address', 'a', null],
  ['bsc', 'address', '', null],
  ['bsc', 'address', '\ud800', null],
] as const)('the explorer of %s links the %s %j as %s', (chain, kind, value, url) => {
  expect(buildExplorerUrl(FALLBACK_CHAIN_MANIFEST, chain, kind, value)).toBe(url);
});

test('a chain does without its pictures and its explorer, but not without its name or its coin', async () => {
  const answer = { schemaVersion: 3, chains: [solana, bsc] };
  const draw = ({ chains }: ReturnType<typeof normalizeChainMetadataManifest>) =>
    chains.map(({ name, shortName, icon, nativeAsset }) => [
      name.trim() + shortName.trim() + icon.url.trim() + icon.fallback.trim(),
      nativeAsset.symbol.toUpperCase() + nativeAsset.decimals.toFixed() + nativeAsset.icon.url.trim(),
    ]);
  const { all, record } = await findCosts(answer, normalizeChainMetadataManifest, draw);
  expect(all).toEqual(['schemaVersion', 'chains']);
  expect(record).toEqual(
    [
      ...['key', 'family', 'networkId', 'name', 'shortName'],
      ...['nativeAsset.symbol', 'nativeAsset.decimals'],
    ].map((field) => `chains[0].${field}`),
  );
});

test('a template that is missing or has no placeholder gives no link', () => {
  const explorer = { addressTemplate: 'https://example.com/' };
  const manifest = normalizeChainMetadataManifest({ schemaVersion: 3, chains: [{ ...bsc, explorer }] });
  expect(buildExplorerUrl(manifest, 'bsc', 'address', 'a')).toBeNull();
  expect(buildExplorerUrl(manifest, 'bsc', 'token', 'a')).toBeNull();
});
