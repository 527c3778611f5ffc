import { noteOwner } from '@/core/session/owner';
import { invalidateGamificationQueries } from '../gamificationQueries';
import { selectCheckedInToday } from '../gamificationSelectors';
import { useGamificationStore } from '../gamificationStore';
import { fetchSeasonXpBalance } from '../season/seasonXp';
import type { SeasonXpSdk } from '../season/seasonXpRequest';
import type { DailyCheckInResult } from './seasonDailyCheckIn';
import { useGamificationPreferencesStore } from './silentCheckInStore';

/**
 * The check-in that somebody has pressed for. It says whether XP was awarded, and throws when nobody knows that the day
 * is claimed: told otherwise, the person would lose their streak.
 */
export async function checkInByHand(sdk: SeasonXpSdk, userId: string): Promise<boolean> {
  if (!userId) throw new Error('Nobody is signed in');
  const owner = noteOwner();
  let result: DailyCheckInResult | undefined;
  await useGamificationStore.getState().checkIn({
    silent: useGamificationPreferencesStore.getState().dailyCheckInSilent,
    userId,
    onResult: (applied) => {
      result = applied;
    },
  });
  owner.assertCurrent();
  if (result) return result.awarded;
  // The answer may have been lost after the work was done. Asked beside the cache, where a newer balance would have the
  // automatic check-in try again, just as the person is told that theirs has failed.
  const balance = await owner.settle(fetchSeasonXpBalance(sdk));
  if (!selectCheckedInToday(balance)) throw new Error('The check-in did not arrive');
  void invalidateGamificationQueries();
  return false;
}
