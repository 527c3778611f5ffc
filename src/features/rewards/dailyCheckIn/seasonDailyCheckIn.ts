import * as v from 'valibot';
import { queryClient } from '@/core/query';
import { Flag } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { gamificationKeys } from '../gamificationQueries';
import type { SeasonXpBalance } from '../season/seasonXp';
import { requestSeasonXp, type SeasonXpSdk } from '../season/seasonXpRequest';
import { toWhole } from '../season/toWhole';
import { DailyCheckInModalPayload } from './checkInModalStore';
import { getUtcDay } from './utcDay';

const DailyCheckInResult = v.object({
  /** False when the day had been claimed before. */
  awarded: Flag,
  modal: DailyCheckInModalPayload,
});
export type DailyCheckInResult = v.InferOutput<typeof DailyCheckInResult>;

const CheckInAnswer = v.object({ success: v.literal(true), data: DailyCheckInResult });

/** Claims the day's XP and carries the streak on. */
export async function postSeasonDailyCheckIn(sdk: SeasonXpSdk): Promise<DailyCheckInResult> {
  const answer = v.safeParse(
    CheckInAnswer,
    await requestSeasonXp(sdk, '/xp/check-in', 'Failed to check in', {}),
  );
  if (!answer.success) throw new Error('Invalid check-in response');
  return answer.output.data;
}

export const isWorthShowing = ({ awarded, modal }: DailyCheckInResult): boolean =>
  Boolean(awarded || modal.shouldShow);

/** Screens show the day as claimed at once; the balance that is fetched next says the same with the server's figures. */
export function applyDailyCheckInResultToCache(
  { awarded, modal }: DailyCheckInResult,
  userId: string | undefined,
): void {
  if (!awarded) return;
  const now = new Date(serverNow()).toISOString();
  const days = modal.streak?.current;
  queryClient.setQueryData<SeasonXpBalance>(gamificationKeys.seasonXp(userId), (balance) => {
    if (!balance) return undefined;
    return {
      ...balance,
      ...modal.season,
      lastEventAt: now,
      dailyCheckIn: {
        ...balance.dailyCheckIn,
        claimedToday: true,
        currentStreak: days === undefined ? undefined : toWhole(days),
        lastClaimedAt: now,
        lastClaimedDayKey: getUtcDay(),
      },
    };
  });
}
