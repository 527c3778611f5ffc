import { queryClient } from '@/core/query';

/** Runs a write outside any screen, with the manners of the cache: a second try, and a report when that fails. */
export function runMutation<Result>(mutationFn: () => Promise<Result>): Promise<Result> {
  return queryClient
    .getMutationCache()
    .build<Result, Error, void, unknown>(queryClient, { mutationFn })
    .execute();
}
