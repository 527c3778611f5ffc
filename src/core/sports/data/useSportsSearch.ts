/*
 * Searches games on the server by text, without the device copy that the sports lists use. A
 * failed response becomes an error with a fixed code and the HTTP status.
 */
import { useQuery } from '@tanstack/react-query';
import { buildAddress } from '@/core/predictions/transport/address';
import { SERVER_URL } from '@/core/sdk/environment';
import { NuvraError } from '@/core/sdk/NuvraError';
import { sendToBackend } from '@/core/sdk/sendToBackend';
import { readSports } from './readSports';
import { SportsGameList } from './sportsViews';

const SHORTEST_SEARCH = 2;

async function search(q: string, limit: number, signal: AbortSignal) {
  const address = buildAddress(`${SERVER_URL}/sports/search`, { q, limit, includeCombos: true });
  return await sendToBackend(address, { signal }, async (response) => {
    if (response.ok) return readSports(SportsGameList, await response.json());
    const message = `Sports search failed: ${response.status}`;
    throw new NuvraError(message, 'SPORTS_SEARCH_FAILED', response.status);
  });
}

/** The games that match a text of at least two characters. */
export function useSportsSearch(query: string, { limit = 20, enabled = true } = {}) {
  // Key, request and length check all use the trimmed text: " a " counts as one character and
  // sends nothing.
  const text = query.trim();
  return useQuery({
    queryKey: ['sports', 'search', text, { limit, includeCombos: true }],
    // Passing the signal on lets a request be aborted when the text changes and nothing else waits
    // for its answer.
    queryFn: ({ signal }) => search(text, limit, signal),
    enabled: enabled && text.length >= SHORTEST_SEARCH,
    staleTime: 60_000,
  });
}
