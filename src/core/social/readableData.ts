import { isReadAccessRevoked } from '@/core/stores/persistedReadCache';

/**
 * The data of a query, or nothing once the viewer may no longer see it. A query keeps its data when a refresh fails:
 * what somebody has made private would stay on the screen.
 */
export const readableData = <Data>(query: { data: Data; error: unknown }): Data | undefined =>
  isReadAccessRevoked(query.error) ? undefined : query.data;
