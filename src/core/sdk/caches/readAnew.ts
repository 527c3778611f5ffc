import { onlineManager } from '@tanstack/react-query';
import { queryClient } from '@/core/query/queryClient';
import { clearPortfolioCache } from './portfolioSnapshot';
import { clearPriceCache } from './priceSnapshot';
import { clearReads } from './readCaches';

/** How long to wait for what other parts of the app watch, too. */
const LONGEST_WAIT_MS = 3000;

/**
 * For a part of the app that could not be drawn, maybe because of an answer that was kept: drops all that is only a copy
 * of what the services say, and settles when it may be drawn again. What people have chosen, signed or started stays.
 */
export async function readAnew(): Promise<void> {
  // Nothing could take the place of what is there.
  if (!onlineManager.isOnline()) return;
  clearReads();
  void clearPortfolioCache();
  void clearPriceCache();
  // What nobody watches any more was watched by the part that failed, or would soon have been forgotten by itself.
  queryClient.removeQueries({ type: 'inactive', predicate: ({ options }) => options.queryFn !== undefined });
  // What is on other screens stays there until its new answer has come.
  const reads = queryClient.refetchQueries({ type: 'active' });
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<void>((resolve) => {
    timer = setTimeout(resolve, LONGEST_WAIT_MS);
  });
  await Promise.race([reads, limit]).finally(() => clearTimeout(timer));
}
