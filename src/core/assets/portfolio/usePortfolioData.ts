import { useCallback, useMemo } from 'react';
import { chainPortfolioV2ToLegacy } from '../sources/chainPortfolio';
import { useChainPortfolioV2 } from '../sources/useChainPortfolioV2';
import { useLegacyPortfolio } from '../sources/useLegacyPortfolio';

/** The backend's portfolio: from the chain platform whenever that can be asked, else from the legacy endpoint. */
export function usePortfolioData({ enabled = true }: { enabled?: boolean } = {}) {
  const platform = useChainPortfolioV2({ enabled });
  const { runtimeEnabled: usesPlatform, data: answer, refetch: refetchPlatform } = platform;
  const { query: legacy, isEnabled: usesLegacy } = useLegacyPortfolio({ enabled: enabled && !usesPlatform });
  const { refetch: refetchLegacy } = legacy;

  const mapped = useMemo(() => answer && chainPortfolioV2ToLegacy(answer), [answer]);
  const data = usesPlatform ? mapped : (mapped ?? legacy.data);

  const refetch = useCallback(async (): Promise<void> => {
    await Promise.all([usesLegacy && refetchLegacy(), usesPlatform && refetchPlatform()]);
  }, [usesLegacy, refetchLegacy, usesPlatform, refetchPlatform]);

  return {
    ...legacy,
    data,
    isLoading: data === undefined && (usesPlatform ? platform : legacy).isLoading,
    isFetching: (usesLegacy && legacy.isFetching) || platform.isFetching,
    error: platform.error ?? legacy.error,
    refetch,
  };
}
