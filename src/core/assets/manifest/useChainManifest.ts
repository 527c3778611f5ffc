import { queryOptions, useQuery } from '@tanstack/react-query';
import { retryTwice } from '@/core/query/queryClient';
import type { ChainPlatformService } from '@/core/sdk/chainPlatform/ChainPlatformService';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { normalizeChainMetadataManifest } from './chainManifest';
import { FALLBACK_CHAIN_MANIFEST } from './fallbackManifest';

export const chainManifestKeys = { all: ['chain-platform', 'manifest'] } as const;

export const CHAIN_MANIFEST_STALE_TIME_MS = 300_000;
export const CHAIN_MANIFEST_GC_TIME_MS = 1_800_000;

export function chainManifestQueryOptions(
  chainPlatform: Pick<ChainPlatformService, 'getChains'> | undefined,
) {
  return queryOptions({
    queryKey: chainManifestKeys.all,
    async queryFn() {
      if (!chainPlatform) throw new Error('Chain platform is unavailable.');
      return normalizeChainMetadataManifest(await chainPlatform.getChains());
    },
    staleTime: CHAIN_MANIFEST_STALE_TIME_MS,
    gcTime: CHAIN_MANIFEST_GC_TIME_MS,
    retry: retryTwice,
  });
}

/** The chains of the app. `manifest` is always there: the built-in one until the backend's has arrived. */
export function useChainManifest() {
  const chainPlatform = useNuvraSDK().sdk?.chainPlatform;
  const query = useQuery({
    ...chainManifestQueryOptions(chainPlatform),
    enabled: chainPlatform !== undefined,
  });
  return { ...query, manifest: query.data ?? FALLBACK_CHAIN_MANIFEST };
}
