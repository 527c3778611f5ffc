/*
 * Writes made-up comments under the events and markets that one connection follows. Subscribing
 * stores a thread with the current time slot; a tick that finds a later slot draws from seeded
 * noise whether a comment appears, who writes it and what it says. The map of threads belongs to
 * this connection alone.
 */
import { stableId, textsOf } from '../../api.ts';
import { traderAt } from '../../world/markets/crowd.ts';
import { chanceAt, hashText } from '../../world/noise.ts';
import type { LiveFamily } from './liveFamily.ts';

/** A thread gets a comment about this often. */
const COMMENT_SLOT_MS = 9000;

const REMARKS = [
  'This is priced way too low.',
  'Sold half, letting the rest ride.',
  'Anyone else reading the rules differently?',
  'Volume is picking up.',
  'I would not fade this one.',
  'Held since 20 cents, not selling now.',
  'The last poll changed nothing.',
  'Book is thin, use limit orders.',
];

/** What the crowd writes under events and markets. */
export const commentFeed: LiveFamily = (sandbox, { send, onTick }) => {
  /** Followed threads with the last moment that was looked at, by entity type and id. */
  const threads = new Map<string, { entityType: string; entityId: string; slot: number }>();
  const slotNow = () => Math.floor(sandbox.now() / COMMENT_SLOT_MS);

  onTick(() => {
    const slot = slotNow();
    for (const [name, thread] of threads) {
      if (thread.slot === slot) continue;
      // Noted before the draw, so a slot that stays silent is not drawn again at the next tick.
      // Slots that passed between two ticks are not made up for.
      thread.slot = slot;
      // The draws take only the thread's name and the slot as input; adding 1 and 2 to the seed
      // keeps writer and text apart from the decision to speak.
      const seed = hashText(name);
      if (chanceAt(seed, slot) < 0.4) continue;
      const { wallet, displayName, pseudonym, image } = traderAt(chanceAt(seed + 1, slot) * 1e6);
      const payload = {
        id: stableId('comment', name, slot),
        body: REMARKS[Math.floor(chanceAt(seed + 2, slot) * REMARKS.length)],
        parentEntityType: thread.entityType,
        parentEntityID: Number(thread.entityId) || thread.entityId,
        userAddress: wallet,
        createdAt: new Date(sandbox.now()).toISOString(),
        profile: { name: displayName ?? pseudonym, pseudonym, profileImage: image, proxyWallet: wallet },
      };
      send({ type: 'POLYMARKET_COMMENT', data: { type: 'comment_created', payload } });
    }
  });

  return {
    SUBSCRIBE_POLYMARKET_COMMENTS({ entityType, entityIds }) {
      if (entityType !== 'Event' && entityType !== 'Market') return;
      for (const entityId of textsOf(entityIds)) {
        const name = `${entityType}:${entityId}`;
        // Starting at the current slot means no comment comes at once: a thread followed at 10,000
        // ms is in slot 1 and gets its first draw at 18,000 ms. Subscribing again keeps the slot
        // already noted.
        if (!threads.has(name)) threads.set(name, { entityType, entityId, slot: slotNow() });
      }
    },
    UNSUBSCRIBE_POLYMARKET_COMMENTS({ entityType, entityIds }) {
      for (const entityId of textsOf(entityIds)) threads.delete(`${entityType}:${entityId}`);
    },
  };
};
