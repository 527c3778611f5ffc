import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { useGamificationSeason } from '../GamificationProvider';
import { selectXpForAction } from '../season/seasonXp';

/** The XP that the running season pays for an action of this size, or null. */
export function useSeasonXpForAction(action: string, amountUsd?: number | null): number | null {
  const isOn = useFeatureFlag('seasonXp');
  const season = useGamificationSeason();
  return isOn ? selectXpForAction(season, action, amountUsd) : null;
}
