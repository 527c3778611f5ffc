/*
 * Gives some crowd members a ready-made conversation with support, so that support rooms need not
 * start empty. Owners and scripts are paired by position in two parallel lists, and a room gets
 * its script through its owner's id. Times are stored as minutes before now and become timestamps
 * when a thread is asked for.
 */
import type { Sandbox } from '../../../sandbox.ts';
import { HOUR, MINUTE } from '../../../world/markets/catalogue/worldModel.ts';
import { crowdMembers } from '../../../world/social/members.ts';
import type { Room } from '../rooms.ts';

/** Who answered for support before anybody signed in as staff. */
export const SUPPORT_DESK = 'support-desk';

interface Thread {
  messages: { authorId: string; body: string; at: number }[];
  resolvedAt?: number;
}

type Line = readonly [who: 'asks' | 'answers', minutesAgo: number, body: string];

const THREADS: readonly (readonly Line[])[] = [
  [
    ['asks', 95, 'Hi, I paid by card an hour ago and my cash has not arrived.'],
    [
      'answers',
      81,
      'Thanks for writing. Your bank is still confirming the payment. That can take up to two hours.',
    ],
    ['asks', 32, 'It is here now. Thank you!'],
  ],
  [['asks', 14, 'The game is over but my position still says open. Do I have to do anything?']],
  [
    ['asks', 380, 'I have a new phone. How do I get my wallet onto it?'],
    ['answers', 352, 'Sign in with the same e-mail address, then choose to restore your wallet.'],
    ['asks', 349, 'And if I no longer have the backup?'],
  ],
];
/**
 * Indexes into THREADS, so a change in the order of the scripts has to be made here too.
 */
const RESOLVED: readonly number[] = [0];

/**
 * One owner for each script: three scripts take the members at 10, 11 and 12, and the first of
 * them owns the first script.
 */
const owners = crowdMembers().slice(10, 10 + THREADS.length);

/** Members of the crowd who have written to support. */
export const supportSeekers = (): string[] => owners.map(({ userId }) => userId);

/** What was written to support before, by those who did. */
export function supportThread(sandbox: Sandbox, room: Room): Thread | undefined {
  if (room.kind !== 'support') return undefined;
  const index = owners.findIndex(({ userId }) => userId === room.ownerId);
  // An owner without a script has index -1, which reads as undefined and ends in the return below.
  const lines = THREADS[index];
  if (!lines) return undefined;
  const now = sandbox.now();
  return {
    messages: lines.map(([who, minutesAgo, body]) => ({
      authorId: who === 'asks' ? room.ownerId : SUPPORT_DESK,
      body,
      at: now - minutesAgo * MINUTE,
    })),
    ...(RESOLVED.includes(index) && { resolvedAt: now - HOUR / 2 }),
  };
}
