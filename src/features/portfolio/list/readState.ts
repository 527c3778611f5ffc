import type { PortfolioDataSource } from '../data/portfolioDataStatus';

/** What is looked at of a query. */
interface Read {
  data: unknown;
  isEnabled: boolean;
  isFetched: boolean;
  isError: boolean;
}

/** Its first answer is still to come. A source that failed, or that has nowhere to ask, is not waited for. */
export const isAwaited = ({ data, isEnabled, isFetched }: Read): boolean =>
  isEnabled && data === undefined && !isFetched;

/** A source that has nowhere to ask is complete: there is nothing. */
export const toDataSource = ({ data, isEnabled, isFetched, isError }: Read): PortfolioDataSource => ({
  loaded: !isEnabled || data !== undefined,
  // While a failed one is tried again, its query says that it is loading.
  error: isEnabled && (isError || (data === undefined && isFetched)),
});
