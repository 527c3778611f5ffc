import { isRecord } from '@/core/records';
import { SERVER_URL } from '@/core/sdk/environment';
import { sendToBackend } from '@/core/sdk/sendToBackend';
import type { PredictionSmartSearchScope } from '../searchRoutes';
import type { PredictionSmartSearchContext } from './searchContext';
import {
  type FacetKey,
  NO_FACETS,
  noIntent,
  type PredictionSmartSearchResponse,
  readSearchAnswer,
} from './searchRecords';

/** The chosen facets by their slugs. No list is empty. */
export type SearchFilters = Partial<Record<FacetKey, readonly string[]>>;

export interface PredictionSmartSearchRequest {
  query: string;
  sort?: string | null;
  limit?: number | null;
  offset?: number | null;
  includeCombos?: boolean;
  scope?: PredictionSmartSearchScope;
  filters?: SearchFilters;
  context?: PredictionSmartSearchContext;
}

export const DEFAULT_PREDICTION_SMART_SEARCH_SORT = 'relevance';
export const DEFAULT_PREDICTION_SMART_SEARCH_LIMIT = 40;

export function normalizePredictionSmartSearchRequest<Request extends Partial<PredictionSmartSearchRequest>>(
  request: Request,
) {
  const { sort, limit, offset, includeCombos } = request;
  return {
    ...request,
    sort: sort ?? DEFAULT_PREDICTION_SMART_SEARCH_SORT,
    limit: limit ?? DEFAULT_PREDICTION_SMART_SEARCH_LIMIT,
    offset: offset ?? 0,
    ...(includeCombos !== undefined && { includeCombos: includeCombos === true }),
  };
}

const all = ['prediction-smart-search'] as const;

export const predictionSmartSearchKeys = {
  all,
  search: (request: PredictionSmartSearchRequest) =>
    [...all, 'search', normalizePredictionSmartSearchRequest(request)] as const,
  /** Of all pages together. */
  infinite: (request: PredictionSmartSearchRequest) =>
    [...all, 'infinite', normalizePredictionSmartSearchRequest({ ...request, offset: 0 })] as const,
};

export class PredictionSmartSearchHttpError extends Error {
  override readonly name = 'PredictionSmartSearchHttpError';
  readonly status: number;

  constructor(message: string, status: number) {
    super(message);
    this.status = status;
  }
}

/** One page of answers. The search is open to everybody: no access token is sent. */
export async function fetchPredictionSmartSearch(
  request: PredictionSmartSearchRequest,
  signal?: AbortSignal,
): Promise<PredictionSmartSearchResponse> {
  const asked = normalizePredictionSmartSearchRequest(request);
  const sent = {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(asked),
    signal,
  };
  return await sendToBackend(`${SERVER_URL}/predictions/search`, sent, async (response) => {
    if (response.ok) return readSearchAnswer(await response.json(), asked);
    const body: unknown = await response.json().catch(() => undefined);
    const said = isRecord(body) && typeof body.error === 'string' && body.error.trim() !== '' && body.error;
    throw new PredictionSmartSearchHttpError(said || 'Failed to search prediction markets', response.status);
  });
}

/** An answer with nothing in it. */
export function createEmptyPredictionSmartSearchResponse(
  request: Partial<PredictionSmartSearchRequest>,
): PredictionSmartSearchResponse {
  const { query = '', limit, offset } = normalizePredictionSmartSearchRequest(request);
  return {
    success: true,
    query,
    appliedIntent: noIntent(query),
    suggestions: [],
    facetCounts: NO_FACETS,
    data: [],
    pagination: { total: 0, limit, offset, hasMore: false },
  };
}
