/** What is looked at of a query. */
export interface Read<Data = unknown> {
  data: Data;
  isError: boolean;
  /** False where there is nowhere to ask: then there is nothing, and that is known. */
  isEnabled?: boolean;
}

/**
 * A read that repeats itself. Its failure stands until there is an answer: a query that is tried again says that it is
 * loading, so a notice would come and go with every try.
 */
export const holdFailure = <Data>({
  data,
  isError,
  isEnabled,
  isFetched,
}: Read<Data> & { isFetched: boolean }): Read<Data> => ({
  data,
  isError: isError || (data === undefined && isFetched),
  isEnabled,
});

const isMissing = ({ data, isEnabled = true }: Read): boolean => isEnabled && data === undefined;

/**
 * How the reads behind a figure or a list stand together. An old answer counts, whatever became of a later read.
 * "failed" is drawn by `LoadFailure` or `RetryNotice`, which know by themselves when the phone is offline.
 */
export function getReadState(reads: readonly Read[]): 'loading' | 'failed' | 'complete' {
  const missing = reads.filter(isMissing);
  if (missing.length === 0) return 'complete';
  return missing.some(({ isError }) => isError) ? 'failed' : 'loading';
}

/**
 * What a list has to show. Rows that are there stay, also while others are missing. Without any, it waits for every
 * source before it says that one failed. "nothing" is said only of an answer that is the last word: what came since the
 * one before a failure is not known.
 */
export function getListState(
  rowCount: number,
  reads: readonly Read[],
): 'loading' | 'failed' | 'nothing' | 'rows' {
  if (rowCount > 0) return 'rows';
  const hasFailed = ({ isError, isEnabled = true }: Read): boolean => isEnabled && isError;
  if (reads.some((read) => isMissing(read) && !hasFailed(read))) return 'loading';
  return reads.some(hasFailed) ? 'failed' : 'nothing';
}

/** What is looked at of a list that is read page by page. */
interface PagedRead {
  hasNextPage: boolean;
  isFetchingNextPage: boolean;
  isFetchNextPageError: boolean;
}

/** What stands under the rows: more is on its way, more could not be read, or nothing. */
export function getListEnd({
  hasNextPage,
  isFetchingNextPage,
  isFetchNextPageError,
}: PagedRead): 'loading' | 'failed' | undefined {
  if (isFetchingNextPage) return 'loading';
  return hasNextPage && isFetchNextPageError ? 'failed' : undefined;
}
