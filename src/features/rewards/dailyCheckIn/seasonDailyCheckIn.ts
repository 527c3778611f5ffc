import { queryClient } from '@/core/query';
import { isRecord } from '@/core/records';
import { gamificationKeys } from '../gamificationQueries';
import type { SeasonXpBalance } from '../season/seasonXp';
import { requestSeasonXp, type SeasonXpSdk } from '../season/seasonXpRequest';
import { toWhole } from '../season/toWhole';
import type { DailyCheckInModalPayload } from './checkInModalStore';
import { getUtcDay } from './utcDay';

export interface DailyCheckInResult {
  /** False when the day had been claimed before. */
  awarded: boolean;
  modal: DailyCheckInModalPayload;
}

/** Claims the day's XP and carries the streak on. */
export async function postSeasonDailyCheckIn(sdk: SeasonXpSdk): Promise<DailyCheckInResult> {
  const answer = await requestSeasonXp(sdk, '/xp/check-in', 'Failed to check in', {});
  const data = isRecord(answer) && answer.success && isRecord(answer.data) ? answer.data : {};
  if (!isRecord(data.modal)) throw new Error('Invalid check-in response');
  return data as unknown as DailyCheckInResult;
}

export const isWorthShowing = ({ awarded, modal }: DailyCheckInResult): boolean =>
  Boolean(awarded || modal.shouldShow);

/** Screens show the day as claimed at once; the balance that is fetched next says the same with the server's figures. */
export function applyDailyCheckInResultToCache(
  { awarded, modal }: DailyCheckInResult,
  userId: string | undefined,
): void {
  if (!awarded) return;
  const now = new Date().toISOString();
  queryClient.setQueryData<SeasonXpBalance>(gamificationKeys.seasonXp(userId), (balance) => {
    if (!balance) return undefined;
    const { xp, weight, tier, nextTier, xpToNextTier, progressToNextTier } = modal.season;
    return {
      ...balance,
      ...{ xp, weight, tier, nextTier, xpToNextTier, progressToNextTier },
      lastEventAt: now,
      dailyCheckIn: {
        ...balance.dailyCheckIn,
        claimedToday: true,
        currentStreak: toWhole(modal.streak?.current),
        lastClaimedAt: now,
        lastClaimedDayKey: getUtcDay(),
      },
    };
  });
}
