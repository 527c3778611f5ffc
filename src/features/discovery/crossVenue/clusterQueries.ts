import { useQuery } from '@tanstack/react-query';
import {
  CLUSTER_PAGE_SIZE,
  CrossVenueHttpError,
  fetchCrossVenueCluster,
  fetchCrossVenueClusters,
} from './clusterClient';

const all = ['prediction', 'cross-venue', 'clusters', 'v1'] as const;

export const crossVenueQueryKeys = {
  all,
  list: (limit: number) => [...all, 'list', limit] as const,
  detail: (clusterId: string) => [...all, 'detail', clusterId] as const,
};

/** One more try, unless the server has refused without saying that it may help. */
export const retryCrossVenueRead = (failureCount: number, error: Error): boolean =>
  failureCount < 1 && (!(error instanceof CrossVenueHttpError) || error.retryable);

const READ = { staleTime: 30_000, gcTime: 600_000, retry: retryCrossVenueRead };

/** The first page of matches. */
export function useCrossVenueClusters({ enabled = true, limit = CLUSTER_PAGE_SIZE } = {}) {
  return useQuery({
    ...READ,
    queryKey: crossVenueQueryKeys.list(limit),
    queryFn: ({ signal }) => fetchCrossVenueClusters({ limit, signal }),
    enabled,
  });
}

export function useCrossVenueCluster(clusterId: string, { enabled = true } = {}) {
  return useQuery({
    ...READ,
    queryKey: crossVenueQueryKeys.detail(clusterId),
    queryFn: ({ signal }) => fetchCrossVenueCluster(clusterId, signal),
    enabled: enabled && clusterId !== '',
  });
}
