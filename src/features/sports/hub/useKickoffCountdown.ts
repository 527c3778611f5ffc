import { usePredictionClock } from '@/core/markets/usePredictionClock';
import { formatKickoffCountdown } from '../gameDates';

/** "2h 15m" until a game starts, counting down; empty while it is not wanted. */
export function useKickoffCountdown(gameTime: string, enabled: boolean): string {
  const now = usePredictionClock(enabled);
  return enabled ? formatKickoffCountdown(gameTime, new Date(now)) : '';
}
