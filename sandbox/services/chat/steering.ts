import { defineState, type Sandbox } from '../../sandbox.ts';

export const CHAT_MISHAPS = [
  /** The next message sent over a socket is lost on its way. */
  'dropped-publish',
  /** The next one is delivered, but its author's socket hears nothing of it. */
  'dropped-acknowledgement',
  /** The next message is refused, however it was sent. */
  'rejection',
  /** The next socket that comes back is told only the latest of what it missed. */
  'truncated-resume',
] as const;
export type ChatMishap = (typeof CHAT_MISHAPS)[number];

/** What a test or a person at the controls wants of the chat. */
export const chatSteering = defineState(() => ({
  /** Each strikes once. */
  mishaps: [] as ChatMishap[],
  /** User ids. */
  banned: new Set<string>(),
  /** The own ids of rooms in which nobody can write. */
  readOnly: new Set<string>(),
  /** The crowd says nothing new. */
  isCrowdSilent: false,
}));

/** True when this is to go wrong now. */
export function takeMishap(sandbox: Sandbox, mishap: ChatMishap): boolean {
  const { mishaps } = chatSteering(sandbox);
  const index = mishaps.indexOf(mishap);
  if (index >= 0) mishaps.splice(index, 1);
  return index >= 0;
}
