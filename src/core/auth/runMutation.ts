import { queryClient } from '@/core/query';

/** Runs a mutation outside React, with the query client's defaults: one retry, and a report when that fails. */
export function runMutation<Result>(mutationFn: () => Promise<Result>): Promise<Result> {
  return queryClient
    .getMutationCache()
    .build<Result, Error, void, unknown>(queryClient, { mutationFn })
    .execute();
}
