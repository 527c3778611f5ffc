type StreakDay = 'plain' | 'filled' | 'current';

const DAYS = 7;

/** The days of the running week of a streak, which begins anew after the seventh. Today is current until it is claimed. */
export function getStreakRail(streak: number, isCheckedIn: boolean): StreakDay[] {
  const claimed = isCheckedIn && streak > 0 ? ((streak - 1) % DAYS) + 1 : streak % DAYS;
  return Array.from({ length: DAYS }, (_, index) => {
    if (index < claimed) return 'filled';
    return index === claimed && !isCheckedIn ? 'current' : 'plain';
  });
}
