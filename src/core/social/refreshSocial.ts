import type { Query, QueryClient } from '@tanstack/react-query';

/** Whether a query holds people and their posts. The pages of clans show them too. */
export const showsPeople = ({ queryKey: [family, , part] }: Query): boolean =>
  family === 'social' || (family === 'guilds' && part === 'activity');

/** Reads anew whatever shows people and their posts. */
export function refreshSocial(queryClient: QueryClient): void {
  void queryClient.invalidateQueries({ predicate: showsPeople });
}
