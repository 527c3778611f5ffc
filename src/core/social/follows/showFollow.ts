import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { isRecord } from '@/core/records';
import { isReadAccessRevoked } from '@/core/stores/persistedReadCache';
import { showsPeople } from '../refreshSocial';

/** Shows a follow wherever the person stands by now. Until the lists have been read anew, they would offer it again. */
export function showFollow(queryClient: QueryClient, profileId: string, isFollowing: boolean): void {
  function show(data: unknown): unknown {
    if (Array.isArray(data)) return data.map(show);
    if (!isRecord(data)) return data;
    // Search results stand beside the profile that they are about.
    const isTheirs = [data, data.profile].some((one) => isRecord(one) && one.id === profileId);
    return Object.fromEntries(
      Object.entries(data).map(([name, value]) => {
        const isRelation = isTheirs && isRecord(value) && 'isFollowing' in value;
        return [name, isRelation ? { ...value, isFollowing } : show(value)];
      }),
    );
  }
  // What the person may no longer see stays hidden.
  queryClient.setQueriesData(
    { predicate: (query) => showsPeople(query) && !isReadAccessRevoked(query.state.error) },
    show,
  );
}

/** Takes somebody out of the lists of whom the person follows, or adds them: these too may not be readable now. */
export function changeFollowed<Row>(
  queryClient: QueryClient,
  queryKey: QueryKey,
  isTheirs: (row: Row) => boolean,
  added?: Row,
): void {
  queryClient.setQueriesData<Row[]>({ queryKey }, (rows) => {
    const others = rows?.filter((row) => !isTheirs(row));
    return others && added ? [added, ...others] : others;
  });
}
