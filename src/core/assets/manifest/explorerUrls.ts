import { getWalletOnlyEvmChainConfig } from '@/core/chains/walletOnlyChains';
import { buildExplorerUrl, type ChainManifest } from './chainManifest';
import { FALLBACK_CHAIN_MANIFEST } from './fallbackManifest';

/** Links to a chain's block explorer; empty when there is none. */

const explorerLink =
  (kind: 'transaction' | 'address', path: string) =>
  (value: string, chain: string, manifest: ChainManifest = FALLBACK_CHAIN_MANIFEST): string => {
    const listed = buildExplorerUrl(manifest, chain, kind, value);
    if (listed) return listed;
    const explorer = getWalletOnlyEvmChainConfig(chain)?.explorerUrl;
    return value && explorer ? `${explorer}/${path}/${encodeURIComponent(value)}` : '';
  };

export const getExplorerTxUrl = explorerLink('transaction', 'tx');
export const getExplorerAddressUrl = explorerLink('address', 'address');
