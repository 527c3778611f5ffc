import { hashKey, type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';

/** A disabled query asks nothing new, but lets a running fetch go on. This ends it as well. */
export function useCancelWhenOff(queryKey: QueryKey, isOn: boolean): void {
  const queryClient = useQueryClient();
  const key = useRef(queryKey);
  const hash = hashKey(queryKey);
  useEffect(() => {
    key.current = queryKey;
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another key is another fetch
  useEffect(() => {
    if (!isOn) void queryClient.cancelQueries({ queryKey: key.current, exact: true });
  }, [queryClient, hash, isOn]);
}
