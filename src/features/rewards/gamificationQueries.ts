import { queryClient } from '@/core/query';

/** Whatever shows XP, tasks or the season is fetched again. */
export function invalidateGamificationQueries(): Promise<void> {
  return queryClient.invalidateQueries({ queryKey: ['gamification'] });
}
