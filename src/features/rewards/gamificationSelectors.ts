import type { SeasonXpCampaign } from './season/campaigns';
import type { SeasonXpBalance } from './season/seasonXp';
import { toWhole } from './season/toWhole';

type Balance = SeasonXpBalance | null | undefined;
type Campaigns = readonly SeasonXpCampaign[] | null | undefined;

export const selectCheckedInToday = (balance: Balance): boolean =>
  balance?.dailyCheckIn.claimedToday === true;

/** Nobody can tell before the balance is loaded. */
export const selectNeedCheckIn = (isLoaded: boolean, balance: Balance): boolean =>
  isLoaded && !selectCheckedInToday(balance);

/** Days in a row. */
export const selectCurrentStreak = (balance: Balance): number => toWhole(balance?.dailyCheckIn.currentStreak);

/** A balance that tells no streak must not read as if there were none. */
export const selectIsStreakKnown = (balance: Balance): boolean =>
  !balance || balance.dailyCheckIn.currentStreak !== undefined;

/** What is left to do: missions, those under review among them, and today's check-in. */
export const selectOpenGamificationCount = (campaigns: Campaigns, needsCheckIn: boolean): number =>
  (campaigns ?? []).filter(({ userState }) => !userState.completed).length + (needsCheckIn ? 1 : 0);

const REVIEWS = ['review_ios', 'review_android', 'review'];

/** Whether somebody has reviewed the app in a store already. */
export const selectHasCompletedReviewCampaign = (campaigns: Campaigns): boolean =>
  (campaigns ?? []).some(({ actionRequirement, task, userState }) => {
    const action = actionRequirement?.actionType ?? task.actionType ?? task.type;
    return userState.completed && REVIEWS.includes(action ?? '');
  });
