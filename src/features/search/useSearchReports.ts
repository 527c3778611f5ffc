import { useEffect, useRef } from 'react';
import { trackSearchOpened, trackSearchResults } from '@/core/analytics/trackers/search';
import type { SearchBody } from './results/searchBody';
import type { PredictionSmartSearchScope } from './searchRoutes';

export const SURFACE = 'prediction_smart_search';

interface ShownSearch {
  query: string;
  scope: PredictionSmartSearchScope;
  body: SearchBody;
  rowCount: number;
  /** The rows are still those of another search, or more may come at any moment. */
  isUnsettled: boolean;
}

/** Counts the visit, and every search once: when its first answer stands. */
export function useSearchReports({ query, scope, body, rowCount, isUnsettled }: ShownSearch): void {
  const isOpened = useRef(false);
  useEffect(() => {
    if (isOpened.current) return;
    isOpened.current = true;
    void trackSearchOpened(SURFACE, { scope });
  }, [scope]);

  const isAnswered = query !== '' && !isUnsettled && (body === 'rows' || body === 'empty');
  const answered = isAnswered ? `${scope} ${query}` : '';
  const reported = useRef('');
  useEffect(() => {
    if (answered === '' || answered === reported.current) return;
    reported.current = answered;
    void trackSearchResults(SURFACE, query, rowCount, { scope });
  }, [answered, query, scope, rowCount]);
}
