import { isReadAccessRevoked } from '@/core/stores/persistedReadCache';

interface Query<Data> {
  data: Data | undefined;
  error: unknown;
  isLoading: boolean;
  isError: boolean;
  refetch: () => unknown;
}

/** A query as the sections of a record take it. What nobody may see, or does not exist, is no failure to try again. */
export const readQuery = <Data>({ data, error, isLoading, isError, refetch }: Query<Data>) => ({
  data,
  isLoading,
  isError: isError && !isReadAccessRevoked(error),
  onRetry: () => void refetch(),
});
