import { BackendHip4SideUnavailableError } from '@/core/hyperliquid/catalog/adaptMarketData';
import { useBackendAwareHip4Orderbook } from '@/core/hyperliquid/catalog/catalogQueries';
import type { Hip4SideName } from '@/core/predictions/discovery/hip4Contract';
import { type Hip4SideBook, toSideBook } from '../bookLevels';

export interface OutcomeBook {
  state: 'loading' | 'unavailable' | 'empty' | 'ready';
  yes: Hip4SideBook;
  no: Hip4SideBook;
  /** The one side that could not be read. */
  missing?: Hip4SideName;
  retry?: () => void;
}

/** Both sides of an outcome's book, which come with one request. */
export function useOutcomeBook(outcomeId: number | null, enabled: boolean): OutcomeBook {
  const yes = useBackendAwareHip4Orderbook({ outcomeId, side: 'YES', enabled });
  const no = useBackendAwareHip4Orderbook({ outcomeId, side: 'NO', enabled });
  const books = { yes: toSideBook(yes.data), no: toSideBook(no.data) };
  const isMissing = ({ error }: typeof yes) => error instanceof BackendHip4SideUnavailableError;
  const missing = isMissing(yes) ? 'YES' : isMissing(no) ? 'NO' : undefined;
  return { ...books, missing, state: getState(), retry: () => void yes.refetch() };

  function getState(): OutcomeBook['state'] {
    // It is asked for again and again. Until it comes, what was said of it stands.
    if (!yes.data && !no.data) return yes.isFetched ? 'unavailable' : 'loading';
    const levels = [books.yes.bids, books.yes.asks, books.no.bids, books.no.asks];
    return levels.every(({ length }) => length === 0) ? 'empty' : 'ready';
  }
}
