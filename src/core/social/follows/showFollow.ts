import { matchQuery, type Query, type QueryClient, type QueryKey } from '@tanstack/react-query';
import { LiveUpdates } from '@/core/query/liveUpdates';
import { HEARD_WITHIN_MS } from '@/core/query/OwnedQueryClient';
import { isRecord } from '@/core/records';
import { isReadAccessRevoked } from '@/core/stores/persistedReadCache';
import { showsPeople } from '../refreshSocial';

type Change = (data: unknown, query: Query) => unknown;

/** What is read right after a change may come from a copy that has not heard of it, and would offer it again. */
const changes = new LiveUpdates<Change>('follows', { lagMs: HEARD_WITHIN_MS });

function keepShowing(queryClient: QueryClient, name: string, change: Change): void {
  changes.tell(name, change);
  changes.layOverAnswers(queryClient, 'social', (data, told, query) =>
    told.reduce((known, one) => one(known, query), data),
  );
}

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
  keepShowing(queryClient, profileId, show);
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
  /** Of the profile or the wallet. */
  id: string,
  isTheirs: (row: Row) => boolean,
  added?: Row,
): void {
  function change(rows: Row[]): Row[] {
    if (!added) return rows.filter((row) => !isTheirs(row));
    return rows.some(isTheirs) ? rows : [added, ...rows];
  }
  keepShowing(queryClient, JSON.stringify([queryKey, id]), (data, query) =>
    Array.isArray(data) && matchQuery({ queryKey }, query) ? change(data) : data,
  );
  queryClient.setQueriesData<Row[]>({ queryKey }, (rows) => rows && change(rows));
}
