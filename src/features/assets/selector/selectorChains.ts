import type { ChainManifest } from '@/core/assets/manifest/chainManifest';
import { uniqueBy } from '@/core/assets/selector/selectorList';
import { type ChainCatalogItem, createChainCatalog } from '@/features/deposit/chainCatalog';

/** The chain filter that lets every offered chain through. */
export const ALL_CHAINS = 'ALL';

/** A chain as its chip shows it. */
export interface ChainPresentation {
  key: string;
  /** "eip155" or "solana". */
  family: string;
  label: string;
  shortLabel: string;
  iconUrl?: string;
  iconFallback: string;
}

export function toChainPresentation(item: ChainCatalogItem): ChainPresentation {
  const { key, descriptor, label, shortLabel, iconUrl, iconFallback } = item;
  return { key, family: descriptor.family, label, shortLabel, iconUrl, iconFallback };
}

/** The chains that a selector offers: the flow's own in its order, else all. The manifest's names and icons win. */
export function resolveTokenSelectorChains({
  manifest,
  chainPresentation,
  allowedChains,
}: {
  manifest: ChainManifest;
  chainPresentation?: readonly ChainPresentation[];
  allowedChains?: readonly string[];
}): ChainPresentation[] {
  const catalog = createChainCatalog(manifest).map(toChainPresentation);
  const offered = chainPresentation?.length
    ? chainPresentation.map((chain) => catalog.find(({ key }) => key === chain.key) ?? chain)
    : catalog;
  const allowed = offered.filter(({ key }) => allowedChains?.includes(key) ?? true);
  return uniqueBy(allowed, ({ key }) => key);
}
