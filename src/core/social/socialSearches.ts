/*
 * Searches for people and wallets while somebody types, and suggests people to follow. The hooks
 * trim the text, hold the request back until it is long enough and the viewer may ask, and then
 * fetch a token and call `socialApi`. The trimmed text and the limit are part of the search keys,
 * so each search has its own entry.
 */
import { useQuery } from '@tanstack/react-query';
import { retryOnce } from '@/core/query/queryClient';
import { useCancelWhenOff } from '@/core/query/useCancelWhenOff';
import { getSocialAccessToken, isSocialReader, socialApi, useSocialToken } from './socialClient';
import { socialQueryKeys } from './socialQueryKeys';

export type { OnchainTraderResult, SocialProfileResult, SocialTraderSearch } from './records/searchRecords';

interface SearchOptions {
  enabled?: boolean;
  limit?: number;
}

const SHORTEST_QUERY = 2;

/** People of the app and public wallets, by name, "@name" or address. */
export function useSocialTraderSearch(text: string, { enabled = true, limit = 20 }: SearchOptions = {}) {
  const viewer = useSocialToken();
  const query = text.trim();
  const queryKey = socialQueryKeys.traderSearch(query, limit, viewer.viewerKey);
  const isOn = enabled && query.replace(/^@/, '').length >= SHORTEST_QUERY && isSocialReader(viewer);
  // Takes the same `isOn` as `enabled` below, so both agree on when the search is off.
  useCancelWhenOff(queryKey, isOn);
  return useQuery({
    queryKey,
    queryFn: async ({ signal }) =>
      socialApi.searchTraders(await getSocialAccessToken(), { query, limit }, signal),
    enabled: isOn,
    staleTime: 15_000,
    gcTime: 300_000,
    retry: retryOnce,
  });
}

/** People of the app only. */
export function useSocialProfileSearch(text: string, { enabled = true, limit = 20 }: SearchOptions = {}) {
  // Waits for the SDK for guests too, unlike the trader search, where a guest may ask without it.
  const { sdkReady } = useSocialToken();
  const q = text.trim();
  return useQuery({
    queryKey: socialQueryKeys.profileSearch(q, limit),
    // The signal lets the library abort a search that nobody is waiting for any more, such as one
    // for a shorter text.
    queryFn: async ({ signal }) =>
      socialApi.searchProfiles(await getSocialAccessToken(), { q, limit }, signal),
    enabled: enabled && sdkReady && q.length >= SHORTEST_QUERY,
    staleTime: 15_000,
  });
}

/** People whom the viewer may want to follow. */
export function useSocialProfileSuggestions({ enabled = true, limit = 20 }: SearchOptions = {}) {
  // With no text to wait for, the SDK and `enabled` alone decide when this runs.
  const { sdkReady } = useSocialToken();
  return useQuery({
    queryKey: socialQueryKeys.profileSuggestions(limit),
    queryFn: async ({ signal }) =>
      socialApi.getSuggestedProfiles(await getSocialAccessToken(), { limit }, signal),
    enabled: enabled && sdkReady,
    staleTime: 30_000,
  });
}
