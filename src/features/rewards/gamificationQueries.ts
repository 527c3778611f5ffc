import { queryClient } from '@/core/query';

type UserId = string | null | undefined;

/** What is kept for a person carries their id; a guest's keys end before it. */
const keyOf = <Part extends string>(part: Part, userId: UserId) =>
  userId ? (['gamification', part, userId] as const) : (['gamification', part] as const);

export const gamificationKeys = {
  all: ['gamification'],
  season: (userId?: UserId) => keyOf('season', userId),
  campaigns: (userId?: UserId) => keyOf('campaigns', userId),
  seasonXp: (userId?: UserId) => keyOf('seasonXp', userId),
  events: (userId?: UserId) => keyOf('events', userId),
} as const;

/** Whatever shows XP, tasks or the season is fetched again. */
export function invalidateGamificationQueries(): Promise<void> {
  return queryClient.invalidateQueries({ queryKey: gamificationKeys.all });
}
