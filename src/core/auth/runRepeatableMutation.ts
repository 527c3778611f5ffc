import { queryClient, repeatableMutation } from '@/core/query';

/** Runs a mutation outside React. It may be sent twice; a failure is reported. */
export function runRepeatableMutation<Result>(mutationFn: () => Promise<Result>): Promise<Result> {
  return queryClient
    .getMutationCache()
    .build<Result, Error, void, unknown>(queryClient, { ...repeatableMutation, mutationFn })
    .execute();
}
