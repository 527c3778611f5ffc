import type { Sandbox } from '../../sandbox.ts';
import { MINUTE } from '../../world/markets/catalogue/worldModel.ts';
import { chanceAt, hashText } from '../../world/noise.ts';
import type { Room } from './rooms.ts';
import type { Talk } from './talk.ts';

/** Apps say that somebody is looking every 15 seconds. */
const PRESENCE_LASTS_MS = 35_000;

/** How many of the crowd look at a room; it changes by the minute. */
function crowdIn(room: Room, now: number): number {
  const most =
    room.kind === 'global'
      ? 60
      : room.kind === 'market'
        ? Math.max((Math.log10(room.market.event.volume24h + 1) - 3) * 8, 0)
        : 0;
  return Math.round(most * (0.5 + 0.5 * chanceAt(hashText(room.id), Math.floor(now / MINUTE))));
}

export function viewersOf(sandbox: Sandbox, { room, present }: Talk): number {
  const now = sandbox.now();
  for (const [userId, until] of present) if (until < now) present.delete(userId);
  return crowdIn(room, now) + present.size;
}

/** Somebody is looking at the room now. */
export function notePresence(sandbox: Sandbox, talk: Talk, userId: string): void {
  talk.present.set(userId, sandbox.now() + PRESENCE_LASTS_MS);
}
