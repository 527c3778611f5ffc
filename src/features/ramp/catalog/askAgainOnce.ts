import { shouldRetryQuery } from '@/core/query/queryClient';

/** For lists that are read by no query. What may pass is asked for once more, at once. */
export const askAgainOnce = <Answer>(ask: () => Promise<Answer>): Promise<Answer> =>
  ask().catch((error) => {
    if (!shouldRetryQuery(0, error)) throw error;
    return ask();
  });
