import type { Sandbox } from '../../sandbox.ts';
import type { GamePlan, WorldEvent } from './catalogue/worldModel.ts';
import { allEvents } from './world.ts';

/** Games that begin, score and end when somebody wants it. Odds and verdicts follow. */

/** Every event of a game has a plan of its own. */
function ofGame(sandbox: Sandbox, gameId: string): { event: WorldEvent; plan: GamePlan }[] {
  return allEvents(sandbox).flatMap((event) =>
    event.odds.kind === 'game' && event.odds.game.gameId === gameId ? [{ event, plan: event.odds.game }] : [],
  );
}

export function startGame(sandbox: Sandbox, gameId: string): void {
  for (const { event, plan } of ofGame(sandbox, gameId)) {
    const length = event.endsAt - event.startsAt;
    event.startsAt = sandbox.now();
    event.endsAt = event.startsAt + length;
    plan.isPostponed = false;
  }
}

export function scorePoints(sandbox: Sandbox, gameId: string, side: 'home' | 'away', points: number): void {
  for (const { event, plan } of ofGame(sandbox, gameId)) {
    const after = (sandbox.now() - event.startsAt) / (event.endsAt - event.startsAt);
    plan.extraPoints = [...(plan.extraPoints ?? []), { side, points, after }];
  }
}

/** Points stay as they stand. A match in sets or maps is played out at once: it needs a winner. */
export function endGame(sandbox: Sandbox, gameId: string): void {
  const now = sandbox.now();
  for (const { event, plan } of ofGame(sandbox, gameId)) {
    plan.endedAfter = (now - event.startsAt) / (event.endsAt - event.startsAt);
    event.endsAt = now;
  }
}
