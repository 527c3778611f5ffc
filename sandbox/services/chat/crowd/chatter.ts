/*
 * Keeps the crowd talking in rooms that have followers. Every second it goes through the known
 * talks and compares the time set for the next remark with the clock. A talk that just gained a
 * follower gets a time but no remark yet; once that time has come, the next one is set and a line
 * is spoken, stored and told to the room.
 */
import type { Sandbox } from '../../../sandbox.ts';
import { countReply } from '../../../world/social/posts.ts';
import { isFollowed, tellMessage } from '../listeners.ts';
import { chatSteering } from '../steering.ts';
import { addUtterance, knownTalks, type Talk } from '../talk.ts';
import { speak } from './history.ts';

/** Between two remarks, in seconds. */
const PAUSE = [20, 75] as const;

function speakIn(sandbox: Sandbox, talk: Talk): void {
  const utterance = speak(talk.scene, sandbox.now(), talk.messages.length > 0);
  if (!utterance) return;
  // Keeps the reply count of the post in step with the discussion, and only when something is
  // really said.
  if (talk.room.kind === 'post') countReply(sandbox, talk.room.post.id);
  tellMessage(sandbox, addUtterance(sandbox, talk, utterance));
}

/** The crowd goes on talking where somebody listens, after leaving them some time to read. */
export function chatter(sandbox: Sandbox): void {
  sandbox.onTick(1000, () => {
    const now = sandbox.now();
    for (const talk of knownTalks(sandbox)) {
      const { room, speaksAt, scene } = talk;
      const isQuiet = chatSteering(sandbox).isCrowdSilent || chatSteering(sandbox).readOnly.has(room.id);
      if (room.kind === 'support' || isQuiet || !isFollowed(sandbox, room)) {
        // Forgetting the time means that a room which is followed or opened again starts with a
        // fresh pause, not with an overdue remark.
        talk.speaksAt = undefined;
        continue;
      }
      if (speaksAt !== undefined && speaksAt > now) continue;
      // At second 100 with a pause of 30, the next remark is due at second 130. It is set before
      // speaking, so a crowd with nothing to say also waits.
      talk.speaksAt = now + scene.chance.between(...PAUSE) * 1000;
      if (speaksAt !== undefined) speakIn(sandbox, talk);
    }
  });
}
