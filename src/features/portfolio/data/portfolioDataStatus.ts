import type { PortfolioDataStatus } from '../header/headerRecords';

/** One of the reads that a figure is made of. */
export interface PortfolioDataSource {
  /** It has data, perhaps old. */
  loaded: boolean;
  loading?: boolean;
  /** Its last read failed. */
  error: boolean;
}

/** What can be said of a figure that needs all of these. */
export function getPortfolioDataStatus(sources: readonly PortfolioDataSource[]): PortfolioDataStatus {
  if (sources.every(({ loaded }) => loaded)) {
    return sources.some(({ error }) => error) ? 'stale' : 'ready';
  }
  return sources.some(({ loaded, error }) => !loaded && error) ? 'unavailable' : 'loading';
}
