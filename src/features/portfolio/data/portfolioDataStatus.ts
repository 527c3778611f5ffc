import { getReadState, type Read } from '@/core/query/readState';
import type { PortfolioDataStatus } from '../header/headerRecords';

const UNKNOWN = { loading: 'loading', failed: 'unavailable' } as const;

/** What can be said of a figure that needs all of these. */
export function getPortfolioDataStatus(reads: readonly Read[]): PortfolioDataStatus {
  const state = getReadState(reads);
  if (state !== 'complete') return UNKNOWN[state];
  return reads.some(({ isError, isEnabled = true }) => isEnabled && isError) ? 'stale' : 'ready';
}
