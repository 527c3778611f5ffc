import type { Sandbox } from '../sandbox.ts';
import { endRound, type Round, roundAt } from '../world/markets/roundRecords.ts';

/** For tests: a round that has just begun: its odds are open, and it lasts. */
export function startRound(sandbox: Sandbox): Round {
  const running = roundAt(sandbox, 'BTC', 'daily');
  const round = running && endRound(sandbox, running, 'UP');
  if (!round) throw new Error('The series has no next round');
  return round;
}
