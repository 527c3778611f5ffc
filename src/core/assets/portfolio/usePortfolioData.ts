import { useCallback, useMemo } from 'react';
import { holdFailure, type Read } from '@/core/query/readState';
import { chainPortfolioV2ToLegacy, type PortfolioSnapshot } from '../sources/chainPortfolio';
import { useChainPortfolioV2 } from '../sources/useChainPortfolioV2';
import { useLegacyPortfolio } from '../sources/useLegacyPortfolio';

/** An answer that lacks something is good for its rows, but not for a word on what is not there. */
const describe = ({ data, isError }: Read<PortfolioSnapshot | undefined>): Read =>
  data?.isPartial ? { data: undefined, isError: true } : { data, isError };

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

  const used = usesPlatform ? platform : legacy;

  return {
    ...legacy,
    data,
    isLoading: data === undefined && used.isLoading,
    isFetching: (usesLegacy && legacy.isFetching) || platform.isFetching,
    error: platform.error ?? legacy.error,
    // Without somebody to ask for, it is not asked, and nothing is known.
    read: { ...describe(holdFailure({ ...used, data })), isEnabled: true },
    refetch,
  };
}
