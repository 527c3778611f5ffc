import type {
  ChainManifest,
  ChainMetadataDescriptor,
  ChainNativeAsset,
} from '@/core/assets/manifest/chainManifest';

/** A chain as pickers and receive views show it. */
export interface ChainCatalogItem {
  key: string;
  descriptor: ChainMetadataDescriptor;
  label: string;
  shortLabel: string;
  iconUrl: string;
  iconFallback: string;
  nativeAsset: ChainNativeAsset;
  walletNamespace: string;
  relayNetworkId: number | null;
}

/** A chain's key, in any letter case, or its network id. */
export type ChainReference = string | number | null | undefined;

/** Which of the person's addresses belongs to the chain: "solana", or "eip155" for all EVM chains. */
export const getWalletNamespace = (descriptor: ChainMetadataDescriptor): string => descriptor.family;

/** The chain's id at the Relay bridge. Without one of its own, an EVM chain goes by its chain id there. */
export function getRelayNetworkId(descriptor: {
  family: string;
  networkId: string;
  relayNetworkId?: number | string;
}): number | null {
  const own = readId(descriptor.relayNetworkId);
  return own ?? (descriptor.family === 'eip155' ? readId(descriptor.networkId) : null);
}

function readId(value: unknown): number | null {
  const id = typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : value;
  return typeof id === 'number' && Number.isSafeInteger(id) && id > 0 ? id : null;
}

export function createChainCatalogItem(descriptor: ChainMetadataDescriptor): ChainCatalogItem {
  return {
    key: descriptor.key,
    descriptor,
    label: descriptor.name,
    shortLabel: descriptor.shortName,
    iconUrl: descriptor.icon.url,
    iconFallback: descriptor.icon.fallback,
    nativeAsset: descriptor.nativeAsset,
    walletNamespace: getWalletNamespace(descriptor),
    relayNetworkId: getRelayNetworkId(descriptor),
  };
}

export function createChainCatalog(manifest: ChainManifest): ChainCatalogItem[] {
  return manifest.chains.map(createChainCatalogItem);
}

/** The same list under its second name. */
export const listCatalogChains = createChainCatalog;

export function resolveChainCatalogItem(
  manifest: ChainManifest,
  chain: ChainReference,
): ChainCatalogItem | undefined {
  if (chain === undefined || chain === null) return undefined;
  const text = String(chain);
  const descriptor = manifest.chains.find(
    ({ key, networkId }) => key.toLowerCase() === text.toLowerCase() || networkId === text,
  );
  return descriptor && createChainCatalogItem(descriptor);
}

/** The address that receives on a chain, out of the person's addresses by wallet namespace. */
export function getWalletAddressForChain(
  manifest: ChainManifest,
  chain: ChainReference,
  addresses: Readonly<Record<string, string | null | undefined>>,
): string | null {
  const item = resolveChainCatalogItem(manifest, chain);
  const address = item && addresses[item.walletNamespace];
  return typeof address === 'string' && address !== '' ? address : null;
}

export function getNativeAssetForChain(
  manifest: ChainManifest,
  chain: ChainReference,
): ChainNativeAsset | null {
  return resolveChainCatalogItem(manifest, chain)?.nativeAsset ?? null;
}
