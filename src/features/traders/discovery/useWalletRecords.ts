import { useQueryClient } from '@tanstack/react-query';
import { useWalletPerformanceBatch, walletPerformanceKeys } from '../performance/useWalletPerformance';

/** The records of the wallets in a list. */
export function useWalletRecords(addresses: readonly string[]) {
  const client = useQueryClient();
  const { dataMap, isLoading } = useWalletPerformanceBatch(addresses);
  return {
    get: (address: string) => dataMap.get(address.toLowerCase()),
    isLoading,
    hasFailed: !isLoading && addresses.length > 0 && dataMap.size === 0,
    refetch: () => client.refetchQueries({ queryKey: walletPerformanceKeys.batch(addresses) }),
  };
}
